import type { SimulationCheckpoint } from "../../../protocol/connection/connection";
import { readGameSessionPins } from "../../api/routing/gameSessionPins";
import { localStore } from "../../foundation/storage";

const keyPrefix = "dw_ckpt:";

interface StoredCheckpoint extends SimulationCheckpoint {
  gameID: string;
  /** In milliseconds since the epoch. */
  createdAt: number;
}

/** A value from the browser's storage, which may be damaged. */
type UncheckedCheckpoint = Partial<StoredCheckpoint>;

/** All checkpoints that this page has saved, even if the browser's storage has lost them. */
const checkpointCache = new Map<string, UncheckedCheckpoint[]>();

/** Stores a checkpoint from the server. The client sends the latest one back when it rejoins. */
export function saveReconnectCheckpoint(gameID: string, checkpoint: SimulationCheckpoint): void {
  const { simulationVersion, nextTurn, sha256 } = checkpoint;
  const record = { simulationVersion, gameID, nextTurn, sha256, createdAt: Date.now() };
  if (!gameID || !isValidCheckpoint(record)) return;
  const others = loadCheckpoints(gameID).filter((other) => other?.nextTurn !== nextTurn);
  const newest = newestCheckpoints([...others, record]);
  checkpointCache.set(gameID, newest);
  saveCheckpoints(gameID, newest);
}

export function latestReconnectCheckpoint(gameID: string): SimulationCheckpoint | undefined {
  const [latest] = newestCheckpoints(loadCheckpoints(gameID));
  if (!latest || !isValidCheckpoint(latest)) return undefined;
  const { simulationVersion, nextTurn, sha256 } = latest;
  return { simulationVersion, nextTurn, sha256 };
}

export function isValidCheckpoint(
  record: UncheckedCheckpoint,
  version = 1,
): record is SimulationCheckpoint {
  const { simulationVersion, nextTurn = -1, sha256 } = record;
  return (
    simulationVersion === version &&
    Number.isInteger(nextTurn) &&
    nextTurn >= 0 &&
    typeof sha256 === "string" &&
    sha256.length === 64
  );
}

export function newestCheckpoints(
  list: readonly (UncheckedCheckpoint | null)[],
  keep = 2,
): UncheckedCheckpoint[] {
  return list
    .filter((record) => record !== null && typeof record === "object")
    .sort((a, b) => (b.nextTurn ?? -1) - (a.nextTurn ?? -1))
    .slice(0, keep);
}

export function loadCheckpoints(gameID: string): (UncheckedCheckpoint | null)[] {
  const saved = checkpointCache.get(gameID);
  if (saved) return saved;
  try {
    const stored: unknown = JSON.parse(localStore.get(keyPrefix + gameID) ?? "[]");
    return Array.isArray(stored) ? stored : [];
  } catch {
    return [];
  }
}

/** Also removes the checkpoints of games that the player can't rejoin. */
export function saveCheckpoints(gameID: string, list: readonly UncheckedCheckpoint[]): void {
  const pins = readGameSessionPins();
  for (const key of localStore.keys()) {
    if (key.startsWith(keyPrefix) && !pins.has(key.slice(keyPrefix.length))) localStore.remove(key);
  }
  localStore.set(keyPrefix + gameID, JSON.stringify(list));
}
