import { z } from "zod";
import { type DeploymentSlot, DeploymentSlotSchema } from "../../../protocol/site/serverEnv";
import {
  runtimeActiveDeploymentSlot,
  runtimeDeploymentSlot,
} from "../../foundation/page/runtimeConfig";
import { localStore, tabStore } from "../../foundation/storage";

const key = "duskward_active_game_sessions";
const droppedKey = "duskward_dropped_game_sessions";
const maxIdleMs = 3 * 60 * 60 * 1000;

/** As whom a player sits in a game. Only the same person can come back to it. */
const PlaySessionIdentitySchema = z.object({
  persistentId: z.string(),
  authLevel: z.enum(["guest", "verified"]),
});
export type PlaySessionIdentity = z.infer<typeof PlaySessionIdentitySchema>;

/** Brings a player back to the same game, on the same server, as the same person. */
const GameSessionPinSchema = z
  .object({
    gameID: z.string(),
    /** Without a `persistentId` as long as the player has not been let in. */
    identity: PlaySessionIdentitySchema,
    deploymentSlot: DeploymentSlotSchema.nullable().catch(null),
    /** Times are in milliseconds since the epoch. */
    pinnedAt: z.number(),
    lastProgressAt: z.number().optional(),
    /** Notes where a game lives that the player has not joined. */
    assignmentOnly: z.boolean().optional(),
    workerId: z.number().optional(),
    workerCountAtPin: z.number().optional(),
    lastTurn: z.number().optional(),
    /** How the player came to the game. */
    source: z.string().optional(),
  })
  .transform((pin) => ({ ...pin, lastProgressAt: pin.lastProgressAt ?? pin.pinnedAt }));
export type GameSessionPin = z.infer<typeof GameSessionPinSchema>;
export type GameSessionPins = Map<string, GameSessionPin>;

const sources = new Map<string, string>();
let cleared = false;

/** Other tabs may have moved on in the same game: the latest progress counts. */
export function readGameSessionPins(): GameSessionPins {
  const pins = parsePins(tabStore.get(key));
  for (const [gameID, pin] of parsePins(localStore.get(key))) {
    const own = pins.get(gameID);
    if (!own || pin.lastProgressAt > own.lastProgressAt) pins.set(gameID, pin);
  }
  const oldest = Date.now() - maxIdleMs;
  for (const [gameID, pin] of pins) {
    if (pin.lastProgressAt < oldest) pins.delete(gameID);
  }
  return pins;
}

function parsePins(text: string | null): GameSessionPins {
  const pins: GameSessionPins = new Map();
  for (const stored of storedPins(text)) {
    const pin = GameSessionPinSchema.safeParse(stored);
    if (pin.success) pins.set(pin.data.gameID, pin.data);
  }
  return pins;
}

function storedPins(text: string | null): unknown[] {
  try {
    return Object.values(JSON.parse(text ?? "{}") ?? {});
  } catch {
    return [];
  }
}

export function writeGameSessionPins(pins: GameSessionPins): void {
  tabStore.set(key, JSON.stringify(Object.fromEntries(pins)));
  const full = [...pins].filter(([, pin]) => isFullPin(pin));
  localStore.set(key, JSON.stringify(Object.fromEntries(full)));
}

/** Only a game that the player is in can be taken up again. */
function isFullPin(pin: GameSessionPin): boolean {
  return !pin.assignmentOnly && pin.identity.persistentId !== "";
}

function changePins(change: (pins: GameSessionPins) => void): void {
  const pins = readGameSessionPins();
  change(pins);
  writeGameSessionPins(pins);
}

/** The pin of a game, or a new one that knows only where it may be. */
function pinOf(pins: GameSessionPins, gameID: string): GameSessionPin {
  const now = Date.now();
  return (
    pins.get(gameID) ?? {
      gameID,
      identity: { persistentId: "", authLevel: "verified" },
      deploymentSlot: null,
      pinnedAt: now,
      lastProgressAt: now,
      source: sources.get(gameID),
    }
  );
}

/** The player is in. One game at a time can be taken up again. */
export function pinGameSession(
  gameID: string,
  identity: PlaySessionIdentity,
  slot: DeploymentSlot | null = null,
): void {
  changePins((pins) => {
    const pin = pinOf(pins, gameID);
    for (const other of pins.values()) {
      if (isFullPin(other)) pins.delete(other.gameID);
    }
    pins.set(gameID, {
      ...pin,
      identity,
      deploymentSlot:
        pin.deploymentSlot ?? slot ?? runtimeActiveDeploymentSlot() ?? runtimeDeploymentSlot(),
      lastProgressAt: Date.now(),
      assignmentOnly: undefined,
    });
  });
}

export function pinGameSessionSlot(
  gameID: string,
  slot: DeploymentSlot,
  assignmentOnly?: boolean,
): void {
  changePins((pins) => {
    const pin = pinOf(pins, gameID);
    pins.set(gameID, {
      ...pin,
      deploymentSlot: slot,
      lastProgressAt: Date.now(),
      assignmentOnly: assignmentOnly ?? pin.assignmentOnly,
    });
  });
}

/** Building the address of a game is no reason to hold the page to it. */
export function pinGameSessionWorker(gameID: string, workerId: number, workerCount: number): void {
  changePins((pins) => {
    const pin = pins.get(gameID) ?? {
      ...pinOf(pins, gameID),
      deploymentSlot: runtimeDeploymentSlot(),
      assignmentOnly: true,
    };
    pins.set(gameID, { ...pin, workerId, workerCountAtPin: workerCount });
  });
}

export function clearGameSessionWorkerPin(gameID: string): void {
  changePins((pins) => {
    const pin = pins.get(gameID);
    if (pin) pins.set(gameID, { ...pin, workerId: undefined, workerCountAtPin: undefined });
  });
}

/** Remembered also for a game that is pinned later. */
export function setGameSessionSource(gameID: string, source: string): void {
  if (!source) return;
  sources.set(gameID, source);
  changePins((pins) => {
    const pin = pins.get(gameID);
    if (pin) pins.set(gameID, { ...pin, source, lastProgressAt: Date.now() });
  });
}

export function recordGameSessionTurn(gameID: string, turn: number): void {
  changePins((pins) => {
    const pin = pins.get(gameID);
    if (!pin || pin.assignmentOnly) return;
    const lastTurn = Math.max(pin.lastTurn ?? 0, turn);
    pins.set(gameID, { ...pin, lastTurn, lastProgressAt: Date.now() });
  });
}

export function dropAssignmentOnlyPin(gameID: string): void {
  changePins((pins) => {
    if (pins.get(gameID)?.assignmentOnly) pins.delete(gameID);
  });
}

export function unpinGameSession(gameID: string): void {
  sources.delete(gameID);
  changePins((pins) => pins.delete(gameID));
  tabStore.set(droppedKey, gameID);
}

export function unpinAllGameSessions(): void {
  cleared = true;
  sources.clear();
  const gameIDs = [...readGameSessionPins().keys()];
  if (gameIDs.length > 0) tabStore.set(droppedKey, gameIDs.join());
  writeGameSessionPins(new Map());
}

/** Whether this tab has last let go of the game. Then nobody is led back to it unasked. */
export function wasGameSessionDropped(gameID: string): boolean {
  return tabStore.get(droppedKey)?.split(",").includes(gameID) ?? false;
}

/** Whether the player has left all games since the page was opened. */
export function wereGameSessionsCleared(): boolean {
  return cleared;
}

export function getGameSessionLastTurn(gameID: string): number {
  return readGameSessionPins().get(gameID)?.lastTurn ?? 0;
}

export function getGameSessionSlot(gameID: string): DeploymentSlot | null {
  return readGameSessionPins().get(gameID)?.deploymentSlot ?? null;
}

export function getGameSessionIdentity(gameID: string): PlaySessionIdentity | null {
  const identity = readGameSessionPins().get(gameID)?.identity;
  return identity?.persistentId ? identity : null;
}

export function getGameSessionWorkerPin(
  gameID: string,
): { workerId: number; workerCountAtPin: number } | null {
  const { workerId, workerCountAtPin } = readGameSessionPins().get(gameID) ?? {};
  if (workerId === undefined || workerCountAtPin === undefined) return null;
  return { workerId, workerCountAtPin };
}

export function hasActiveGameSessionPin(): boolean {
  return [...readGameSessionPins().values()].some((pin) => !pin.assignmentOnly);
}

export interface ResumeSituation {
  alreadyJoining: boolean;
  pathname: string;
  /** Asks the browser when it is left out. */
  isReload?: boolean;
}

/** The game to take up again after a reload. The address of a game speaks for itself. */
export function resumableGameSession(situation: ResumeSituation): GameSessionPin | null {
  const { alreadyJoining, pathname, isReload = isPageReload() } = situation;
  if (alreadyJoining || !isReload || /^(\/w\d+)?\/game\/./.test(pathname)) return null;
  let latest: GameSessionPin | null = null;
  for (const pin of readGameSessionPins().values()) {
    if (!isFullPin(pin)) continue;
    if (!latest || pin.lastProgressAt > latest.lastProgressAt) latest = pin;
  }
  return latest;
}

export function isPageReload(): boolean {
  const [navigation] = performance.getEntriesByType("navigation");
  return navigation !== undefined && "type" in navigation && navigation.type === "reload";
}
