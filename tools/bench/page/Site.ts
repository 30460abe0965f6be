/*
 * Builds the page into a temporary folder and serves it on this machine for the benchmarks. `open`
 * builds once and starts the first server. `restart` replaces the server but keeps the port and
 * the data folder, so an open page can return to the same address. `close` must come last, since
 * it deletes the folder.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build } from "vite";
import { defaultMatchTimes, type MatchTimes } from "../../../src/server/matches/MatchTimes";
import { readSettings } from "../../../src/server/settings";
import { type RunningServer, startServer } from "../../../src/server/startServer";
import { MapsOnDemand } from "../../server/MapsOnDemand";

const root = fileURLToPath(new URL("../../..", import.meta.url));

/** The built page on a temporary server, which deletes all its files at the end. */
export class Site {
  private server?: RunningServer;
  /**
   * 0 until the first server runs. After that it is the server's real port, which every restart
   * asks for again.
   */
  private port = 0;

  private constructor(private readonly folder: string) {}

  static async open(): Promise<Site> {
    const site = new Site(mkdtempSync(join(tmpdir(), "quellmark-bench-")));
    await build({
      root,
      logLevel: "error",
      build: { outDir: join(site.folder, "page"), emptyOutDir: true },
    });
    await site.restart();
    return site;
  }

  get origin(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** Its matches continue, with other times if these are given. */
  async restart(times: Partial<MatchTimes> = {}): Promise<void> {
    // The old server must be gone first, because the new one uses the same port and data folder.
    await this.server?.close();
    const maps = new MapsOnDemand();
    const settings = {
      ...readSettings({ PORT: String(this.port), HOST: "127.0.0.1" }),
      dataFolder: join(this.folder, "data"),
      siteFolders: [join(this.folder, "page"), join(root, "public")],
      matchTimes: { ...defaultMatchTimes, ...times },
    };
    this.server = await startServer(settings, {
      prepareMap: (directory, file) => maps.prepare(directory, file),
      writeLog: () => {},
    });
    this.port = this.server.port;
  }

  /** 0 for a match that this server doesn't have. */
  countTurns(gameID: string): number {
    return this.server?.backend.matches.find(gameID)?.play?.turns.length ?? 0;
  }

  async close(): Promise<void> {
    // Stops the server before its files are deleted.
    await this.server?.close();
    rmSync(this.folder, { recursive: true, force: true });
  }
}
