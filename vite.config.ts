import tailwindcss from "@tailwindcss/vite";
import { defineConfig } from "vite";

export default defineConfig({
  plugins: [tailwindcss()],
  worker: { format: "es" },
  build: {
    // The oldest browsers that the game is for. tsconfig.page.json names what they lack.
    target: ["safari16.4", "chrome111", "edge111", "firefox121"],
    // The server answers public files where they are: the maps alone are hundreds of megabytes.
    copyPublicDir: false,
    // In kB. The largest chunk is the voice library, for those who speak.
    chunkSizeWarningLimit: 600,
    // The libraries ask to be named with what is built of them.
    license: { fileName: "code-licenses.txt" },
    rolldownOptions: { input: ["index.html", "showcase.html"] },
  },
});
