import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";

export interface ServerProcess {
  process: ChildProcess;
  origin: string;
}

/** Starts a server that a test can kill. `folder` is for its data. */
export async function startProcess(folder: string, env: NodeJS.ProcessEnv): Promise<ServerProcess> {
  const program = fileURLToPath(new URL("./runServer.ts", import.meta.url));
  const process = spawn(globalThis.process.execPath, ["--import", "tsx", program], {
    env: { ...globalThis.process.env, DATA_FOLDER: folder, HOST: "127.0.0.1", ...env },
    stdio: ["ignore", "pipe", "inherit"],
  });
  for await (const line of createInterface({ input: process.stdout })) {
    const [, port] = /^port (\d+)$/.exec(line) ?? [];
    if (port) return { process, origin: `http://127.0.0.1:${port}` };
  }
  throw new Error("The server has not started.");
}

/** Ends the process like a crash: the server cannot save anything. */
export async function kill({ process }: ServerProcess): Promise<void> {
  process.kill("SIGKILL");
  await once(process, "exit");
}
