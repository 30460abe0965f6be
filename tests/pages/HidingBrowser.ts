import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";

/**
 * A browser whose tab can be hidden, so that the browser slows the page down as usual. While
 * Playwright is connected, a tab always counts as visible. So `hide` ends that connection.
 */
export class HidingBrowser {
  private connection: Browser | null = null;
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
        // The browser ends when this pipe closes, even if the test process crashes.
        "--remote-debugging-pipe",
        `--user-data-dir=${profile}`,
        "about:blank",
      ],
      { stdio: ["ignore", "ignore", "pipe", "pipe", "pipe"] },
    );
    let output = "";
    const port = await new Promise<string>((resolve, reject) => {
      program.once("exit", () => reject(new Error(`the browser does not start: ${output}`)));
      program.stderr?.on("data", (text) => {
        output += text;
        const [, found] = /DevTools listening on ws:\/\/[^:]+:(\d+)/.exec(output) ?? [];
        if (found) resolve(found);
      });
    });
    return new HidingBrowser(program, profile, `http://127.0.0.1:${port}`);
  }

  /** Brings the tab to the front, and connects Playwright to it. */
  async show(): Promise<Page> {
    if (this.tabId) await fetch(`${this.address}/json/activate/${this.tabId}`);
    this.connection = await chromium.connectOverCDP(this.address);
    const pages = this.connection.contexts()[0].pages();
    return pages.find((page) => page.url() !== "about:blank") ?? pages[0];
  }

  /** Hides the tab behind a new one. */
  async hide(): Promise<void> {
    await this.connection?.close();
    const tabs: { id: string; type: string }[] = await (await fetch(`${this.address}/json`)).json();
    this.tabId = tabs.find(({ type }) => type === "page")?.id ?? "";
    await fetch(`${this.address}/json/new?about:blank`, { method: "PUT" });
  }

  async close(): Promise<void> {
    await this.connection?.close();
    const hasEnded = once(this.program, "exit");
    this.program.kill("SIGKILL");
    await hasEnded;
    // The child processes of the browser may write to the profile for a moment longer.
    await rm(this.profile, { recursive: true, maxRetries: 10 });
  }
}
