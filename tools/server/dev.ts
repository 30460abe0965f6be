import { readFile } from "node:fs/promises";
import { createLogger, createServer, type Logger } from "vite";
import { runProgram } from "../commandLine";
import { runServer, settingsFrom } from "./runServer";

/** Hides the errors of connections that end when a page is closed. */
function quietLogger(): Logger {
  const logger = createLogger();
  const logError = logger.error;
  logger.error = (message, options) => {
    const { error } = options ?? {};
    if (!error || !("code" in error) || error.code !== "ECONNRESET") logError(message, options);
  };
  return logger;
}

await runProgram(async () => {
  // Another port and folder than `npm start`, so that both can run at the same time.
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
      // The data folder must stay out: its keys allow signing in as any player.
      fs: { allow: ["src", "public", "node_modules", "showcase.html"] },
      // A separate path, which the proxy does not forward to the services.
      ws: { path: "@changes" },
      proxy: {
        // All paths except the page's sources.
        "^/(?!@|src/|public/|node_modules/|showcase\\.html)": {
          target: `http://127.0.0.1:${port}`,
          ws: true,
          // Changed pictures have to appear at once.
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
