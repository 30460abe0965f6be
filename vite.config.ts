import tailwindcss from "@tailwindcss/vite";
import { defineConfig, type Plugin } from "vite";

/**
 * The first paint would wait for style sheets in the head. The page hides its body until it has
 * started, and needs none of them to show its mark.
 */
const styleSheetsInBody: Plugin = {
  name: "style-sheets-in-body",
  transformIndexHtml: {
    order: "post",
    handler(html) {
      const link = /\s*<link rel="stylesheet"[^>]*>/g;
      const links = html.match(link) ?? [];
      return html.replace(link, "").replace("<body>", `<body>${links.join("")}`);
    },
  },
};

export default defineConfig({
  plugins: [tailwindcss(), styleSheetsInBody],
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
