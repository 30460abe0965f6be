import tailwindcss from "@tailwindcss/vite";
import { type Connect, defineConfig, type Plugin } from "vite";

// Where the site is, for those who link to it. A page can do without.
process.env.VITE_SITE_URL ??= "";

/** The game names some pictures by the address that they have on its content host. */
const contentHostPictures: Connect.NextHandleFunction = (request, _response, next) => {
  request.url = request.url?.replace(/^\/resources\/images\//, "/images/");
  next();
};

const contentHost: Plugin = {
  name: "content-host",
  configureServer: ({ middlewares }) => void middlewares.use(contentHostPictures),
  configurePreviewServer: ({ middlewares }) => void middlewares.use(contentHostPictures),
};

export default defineConfig({
  plugins: [tailwindcss(), contentHost],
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
