/*
 * Drives a WebKit browser through the HTTP commands of WebDriver. Opening starts a display, then a
 * driver on a free port, then a session, whose address is the prefix of the later commands. A
 * shared helper posts these commands and returns the `value` of the reply, or throws the error it
 * describes. The caller must close the browser, which ends the session before both programs.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { setTimeout } from "node:timers/promises";
import { findProgram, programs } from "../programs";
import { MAX_WAIT_MS } from "./Player";

const driverPath = findProgram(programs.webKit);
const displayPath = findProgram(programs.display);

/**
 * Must be true before `open` is called, because that starts both programs.
 */
export const hasWebKit = driverPath !== null && displayPath !== null;

/** A WebKit browser with one window. Safari and all browsers on iPhones use the same engine. */
export class WebKit {
  private session = "";

  private constructor(private readonly programs: readonly ChildProcess[]) {}

  static async open(): Promise<WebKit> {
    // This browser does not run without a display.
    const display = spawn(displayPath ?? "", ["-displayfd", "1", "-nolisten", "tcp"], {
      stdio: ["ignore", "pipe", "ignore"],
    });
    // The display picks its own number and prints it when it is ready, so this wait also keeps the
    // driver from starting too early. The output "5" with a line break becomes `DISPLAY=:5`.
    const [number] = await once(display.stdout, "data");
    const port = await findFreePort();
    const driver = spawn(driverPath ?? "", [`--port=${port}`], {
      env: { ...process.env, DISPLAY: `:${String(number).trim()}` },
      stdio: "ignore",
    });
    const webKit = new WebKit([driver, display]);
    try {
      await webKit.start(`http://127.0.0.1:${port}`);
      return webKit;
    } catch (error) {
      await webKit.close();
      throw error;
    }
  }

  private async start(driver: string): Promise<void> {
    // A new driver needs a moment before it listens. It gets 200 pauses of 50 ms, so at least 10
    // seconds.
    for (let tries = 0; !(await isReady(driver)); tries++) {
      if (tries === 200) throw new Error("the driver of WebKit does not answer");
      await setTimeout(50);
    }
    const timeouts = { implicit: MAX_WAIT_MS, pageLoad: MAX_WAIT_MS, script: MAX_WAIT_MS };
    const { sessionId } = await send<{ sessionId: string }>(`${driver}/session`, {
      capabilities: { alwaysMatch: { timeouts } },
    });
    this.session = `${driver}/session/${sessionId}`;
  }

  async goto(url: string): Promise<void> {
    await send(`${this.session}/url`, { url });
  }

  /**
   * The function travels as source text, so it can't use variables from around it. What it needs
   * must come through `args`, as JSON.
   */
  evaluate<Args extends unknown[], Result>(
    run: (...args: Args) => Result,
    ...args: Args
  ): Promise<Result> {
    const script = `return (${run})(...arguments)`;
    return send(`${this.session}/execute/sync`, { script, args });
  }

  async press(name: string): Promise<void> {
    const found = await send<Record<string, string>>(`${this.session}/element`, {
      using: "xpath",
      value: `//button[normalize-space()="${name}"]`,
    });
    // The reply is an object with the element's id as its value, so the id is taken without naming
    // the key.
    const [element] = Object.values(found);
    await send(`${this.session}/element/${element}/click`, {});
  }

  async click(x: number, y: number): Promise<void> {
    const actions = [
      { type: "pointerMove", x, y },
      { type: "pointerDown", button: 0 },
      { type: "pointerUp", button: 0 },
    ];
    await send(`${this.session}/actions`, { actions: [{ type: "pointer", id: "mouse", actions }] });
  }

  async close(): Promise<void> {
    // A failure here is ignored, so that the programs are still ended.
    if (this.session) await fetch(this.session, { method: "DELETE" }).catch(() => {});
    for (const program of this.programs) program.kill();
  }
}

async function send<Answer>(url: string, message: object): Promise<Answer> {
  const reply = await fetch(url, { method: "POST", body: JSON.stringify(message) });
  const { value } = await reply.json();
  if (!reply.ok) throw new Error(`${value.error}: ${value.message}`);
  return value;
}

async function isReady(origin: string): Promise<boolean> {
  const reply = await fetch(`${origin}/status`).catch(() => null);
  return reply?.ok ?? false;
}

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  server.close();
  await once(server, "close");
  return port;
}
