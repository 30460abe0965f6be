import { readFile } from "node:fs/promises";
import { createLogger, createServer, type Logger } from "vite";
import { runProgram } from "../commandLine";
import { runServer, settingsFrom } from "./runServer";

/** Without the errors that every page leaves behind whose line ends as it is closed. */
function quietLogger(): Logger {
  const logger = createLogger();
  const tell = logger.error;
  logger.error = (message, options) => {
    const { error } = options ?? {};
    if (!error || !("code" in error) || error.code !== "ECONNRESET") tell(message, options);
  };
  return logger;
}

await runProgram(async () => {
  // Another port and another folder, so that `npm start` can run beside it.
  const settings = settingsFrom({ PORT: "5173", DATA_FOLDER: "data/dev", ...process.env });
  const { port } = await runServer(
    { ...settings, host: "127.0.0.1", port: 0, siteFolders: ["public"] },
    {
      readPage: async () =>
        vite.transformIndexHtml("/index.html", await readFile("index.html", "utf8")),
    },
  );
  const vite = await createServer({
    publicDir: false,
    customLogger: quietLogger(),
    server: {
      host: settings.host,
      port: settings.port,
      // Whoever reads the data can sign in as anybody.
      fs: { allow: ["src", "public", "node_modules", "showcase.html"] },
      // What the page hears of changes must not go to the services either.
      ws: { path: "@changes" },
      proxy: {
        // All that is no source of the page.
        "^/(?!@|src/|public/|node_modules/|showcase\\.html)": {
          target: `http://127.0.0.1:${port}`,
          ws: true,
          // Pictures change, too.
          configure: (proxy) =>
            proxy.on("proxyRes", ({ headers }) => {
              headers["cache-control"] = "no-cache";
            }),
        },
      },
    },
  });
  await vite.listen();
  const { local, network } = vite.resolvedUrls ?? { local: [], network: [] };
  console.log(`Quellmark runs at ${[...local, ...network].join(" and ")}`);
});
if (process.exitCode) process.exit();
