import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";

/**
 * A browser whose tab can go out of sight, with all that a browser then does to it. Under the
 * eyes of Playwright a tab always counts as seen, so they are closed for that time.
 */
export class HidingBrowser {
  private watched: Browser | null = null;
  private tabId = "";

  private constructor(
    private readonly program: ChildProcess,
    private readonly profile: string,
    private readonly address: string,
  ) {}

  static async open(path: string): Promise<HidingBrowser> {
    const profile = await mkdtemp(join(tmpdir(), "quellmark-browser-"));
    const program = spawn(
      path,
      [
        "--headless=new",
        "--no-sandbox",
        "--no-first-run",
        "--mute-audio",
        "--remote-debugging-port=0",
        // Once this line to the tests is closed, the browser ends.
        "--remote-debugging-pipe",
        `--user-data-dir=${profile}`,
        "about:blank",
      ],
      { stdio: ["ignore", "ignore", "pipe", "pipe", "pipe"] },
    );
    let said = "";
    const port = await new Promise<string>((resolve, reject) => {
      program.once("exit", () => reject(new Error(`the browser does not start: ${said}`)));
      program.stderr?.on("data", (text) => {
        said += text;
        const [, found] = /DevTools listening on ws:\/\/[^:]+:(\d+)/.exec(said) ?? [];
        if (found) resolve(found);
      });
    });
    return new HidingBrowser(program, profile, `http://127.0.0.1:${port}`);
  }

  /** The tab, which is in front again. */
  async show(): Promise<Page> {
    if (this.tabId) await fetch(`${this.address}/json/activate/${this.tabId}`);
    this.watched = await chromium.connectOverCDP(this.address);
    const pages = this.watched.contexts()[0].pages();
    return pages.find((page) => page.url() !== "about:blank") ?? pages[0];
  }

  /** Another tab covers it. */
  async hide(): Promise<void> {
    await this.watched?.close();
    const tabs: { id: string; type: string }[] = await (await fetch(`${this.address}/json`)).json();
    this.tabId = tabs.find(({ type }) => type === "page")?.id ?? "";
    await fetch(`${this.address}/json/new?about:blank`, { method: "PUT" });
  }

  async close(): Promise<void> {
    await this.watched?.close();
    const hasEnded = once(this.program, "exit");
    this.program.kill("SIGKILL");
    await hasEnded;
    // The processes that belong to it take a moment longer.
    await rm(this.profile, { recursive: true, maxRetries: 10 });
  }
}
