/*
 * Plays the clients of the load test in a forked process that its parent controls by messages. The
 * first message brings the task, and "ready" goes back once all lobbies are filled. The second
 * starts the matches, and after the given seconds the report is sent and the process exits. All
 * sockets share one report object, to which their handlers add delays and closed connections.
 */
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { setTimeout as wait } from "node:timers/promises";
import { WebSocket } from "ws";
import { CLIENT_CAPABILITIES } from "../../src/protocol/connection/connection";
import { generateID } from "../../src/protocol/generateID";

export interface BenchTask {
  origin: string;
  helper: number;
  matches: number;
  /** Per match. */
  players: number;
  seconds: number;
}

export interface BenchReport {
  /** The delay of every turn that a player has received. */
  lateMs: number[];
  dropped: number;
}

/**
 * The expected time between two turns. If the server were slower than this, the computed begins
 * would drift and count as lateness.
 */
const turnMs = 100;
/** Not measured, since all matches start at the same moment here. */
const warmUpTurns = 50;
const comparedTurns = 50;

process.once("message", async (task: BenchTask) => {
  const report: BenchReport = { lateMs: [], dropped: 0 };
  const matches = await Promise.all(
    Array.from({ length: task.matches }, (_, match) => fillLobby(task, match, report)),
  );
  process.send?.("ready");
  await once(process, "message");
  keepBusy();
  await Promise.all(matches.map((start) => start()));
  await wait(task.seconds * 1000);
  // Exits only in the callback, when the report has been sent. Without the exit, `keepBusy` would
  // keep the process alive.
  process.send?.(report, () => process.exit());
});

/**
 * Otherwise the server would spend time on waking this process. Players over a network cost it
 * none.
 */
function keepBusy(): void {
  // Runs once per pass of the event loop, which therefore never sleeps but still handles timers
  // and sockets.
  setImmediate(keepBusy);
}

/** Fills a lobby. Returns a function that starts its match. */
async function fillLobby(
  { origin, helper, players }: BenchTask,
  match: number,
  report: BenchReport,
): Promise<() => Promise<unknown>> {
  const gameID = generateID();
  // The numbers wrap at 250 to fit into one byte, so matches 0 and 250 of the same helper share
  // their addresses.
  const addressHeaders = (player: number) => ({
    "x-forwarded-for": `10.${helper}.${match % 250}.${player % 250}`,
  });
  const post = (path: string, player: number, body: object, token = "") =>
    fetch(origin + path, {
      method: "POST",
      headers: { authorization: `Bearer ${token}`, ...addressHeaders(player) },
      body: JSON.stringify(body),
    });
  let creator = "";
  // Players join one after another, because player 0 has to create the match before anyone can
  // join it.
  for (let player = 0; player < players; player++) {
    const reply = await post("/auth/guest/token", player, { persistentId: randomUUID() });
    const { jwt } = await reply.json();
    if (player === 0) {
      creator = jwt;
      await post(`/w0/api/create_game/${gameID}`, 0, {}, jwt);
    }
    const socket = new WebSocket(`${origin.replace("http", "ws")}/w0`, {
      headers: addressHeaders(player),
    });
    await join(socket, gameID, jwt, player, report);
  }
  return () => post(`/w0/api/start_game/${gameID}`, 0, {}, creator);
}

async function join(
  socket: WebSocket,
  gameID: string,
  token: string,
  player: number,
  report: BenchReport,
): Promise<void> {
  // Registered before the first `await`, so that a connection that closes early is counted, too.
  socket.on("close", () => report.dropped++);
  // Node throws an "error" event that has no listener, which would end the process with all its
  // players.
  socket.on("error", () => {});
  await once(socket, "open");
  const send = (message: object) => socket.send(JSON.stringify(message));
  send({
    type: "join",
    gameID,
    username: `Player ${player}`,
    turnstileToken: null,
    token,
    capabilities: CLIENT_CAPABILITIES,
    protocolVersion: "1",
    clientVersion: "DEV",
    platform: "web",
    flavor: "web",
    connectionAttemptId: randomUUID(),
  });

  /** The time of turn 0 as computed from each of the last turns. The earliest counts as exact. */
  const begins: number[] = [];
  let turns = 0;
  socket.on("message", (data: Buffer) => {
    // Compares only the first 14 bytes, which spares parsing each message and so keeps the
    // measurement cheap.
    if (data.toString("latin1", 0, 14) !== '{"type":"turn"') return;
    // If turn 60 arrives at 7030 ms, its begin is 1030. With 1000 as the earliest in the window,
    // it is 30 ms late.
    const begin = performance.now() - turns * turnMs;
    // Works as a ring: turn 50 overwrites the entry of turn 0, so a slow drift of the clocks
    // doesn't add up.
    begins[turns % comparedTurns] = begin;
    if (turns > warmUpTurns) report.lateMs.push(begin - Math.min(...begins));
    turns++;
    if (turns % 10 === 0) send({ type: "hash", turnNumber: turns, hash: turns });
    // Spreads the pings over time: player 7 sends one after 7, 57 and 107 turns. Players from 50
    // on send none.
    if (turns % 50 === player) send({ type: "ping" });
    if (turns % 20 === player % 20)
      send({ type: "intent", intent: { type: "spawn", tile: turns } });
  });
}
