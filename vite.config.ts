import { resolve } from "node:path";
import { gzipSync } from "node:zlib";
import tailwindcss from "@tailwindcss/vite";
import { defineConfig, normalizePath, type Plugin, type Rolldown } from "vite";

/**
 * The first paint would wait for style sheets in the head. The page hides its body until it has
 * started, and needs none of them to show its logo.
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

/** The server sends these copies, since packing a script for each player would take too long. */
const packedCopies: Plugin = {
  name: "packed-copies",
  apply: "build",
  generateBundle: {
    // Vite itself still changes the scripts in this step.
    order: "post",
    handler(_options, bundle) {
      for (const { fileName, ...file } of Object.values(bundle)) {
        if (!/\.(js|css)$/.test(fileName)) continue;
        const source = gzipSync(file.type === "chunk" ? file.code : file.source);
        this.emitFile({ type: "asset", fileName: `${fileName}.gz`, source });
      }
    },
  },
};

const homeEntry = normalizePath(resolve("src/client/app/main.ts"));
/** All modules that the page needs before it can show the home screen, without the entry itself. */
const homeModules = new Set<string>();

/** As a hundred small files, these modules would arrive a second later on a slow connection. */
function nameOfChunk(id: string, modules: Rolldown.ChunkingContext): string | null {
  const addImports = (module: string) => {
    for (const imported of modules.getModuleInfo(module)?.importedIds ?? []) {
      if (homeModules.has(imported)) continue;
      homeModules.add(imported);
      addImports(imported);
    }
  };
  if (homeModules.size === 0) addImports(homeEntry);
  return homeModules.has(id) ? "home" : null;
}

export default defineConfig({
  plugins: [tailwindcss(), styleSheetsInBody, packedCopies],
  worker: { format: "es" },
  build: {
    // The oldest browsers that the game is for. tsconfig.page.json names what they lack.
    target: ["safari16.4", "chrome111", "edge111", "firefox121"],
    // The server reads public files from their own folder: the maps alone are hundreds of megabytes.
    copyPublicDir: false,
    // In kB. The largest chunks are the home screen and the voice chat.
    chunkSizeWarningLimit: 700,
    // The licences of the libraries must be published with the code that is built from them.
    license: { fileName: "code-licenses.txt" },
    rolldownOptions: {
      input: ["index.html", "showcase.html"],
      output: { codeSplitting: { groups: [{ name: nameOfChunk, debugName: "home" }] } },
    },
  },
});
