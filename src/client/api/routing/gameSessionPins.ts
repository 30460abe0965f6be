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

/** The player's identity in a game. Only the same identity can rejoin. */
const PlaySessionIdentitySchema = z.object({
  persistentId: z.string(),
  authLevel: z.enum(["guest", "verified"]),
});
export type PlaySessionIdentity = z.infer<typeof PlaySessionIdentitySchema>;

/** The data with which a player rejoins a game: on the same server, with the same identity. */
const GameSessionPinSchema = z
  .object({
    gameID: z.string(),
    /** `persistentId` is empty until the player has joined. */
    identity: PlaySessionIdentitySchema,
    deploymentSlot: DeploymentSlotSchema.nullable().catch(null),
    /** Times are in milliseconds since the epoch. */
    pinnedAt: z.number(),
    lastProgressAt: z.number().optional(),
    /** The pin only stores which server has the game. The player has not joined it. */
    assignmentOnly: z.boolean().optional(),
    workerId: z.number().optional(),
    workerCountAtPin: z.number().optional(),
    lastTurn: z.number().optional(),
    /** How the player joined the game, for example "challenge-duel". */
    source: z.string().optional(),
  })
  .transform((pin) => ({ ...pin, lastProgressAt: pin.lastProgressAt ?? pin.pinnedAt }));
export type GameSessionPin = z.infer<typeof GameSessionPinSchema>;
export type GameSessionPins = Map<string, GameSessionPin>;

const sources = new Map<string, string>();
let cleared = false;

/** Returns the latest pin of each game, because another tab may have progressed further. */
export function readGameSessionPins(): GameSessionPins {
  const pins = parsePins(tabStore.get(key));
  for (const [gameID, pin] of parsePins(localStore.get(key))) {
    const tabPin = pins.get(gameID);
    if (!tabPin || pin.lastProgressAt > tabPin.lastProgressAt) pins.set(gameID, pin);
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
  const resumable = [...pins].filter(([, pin]) => isResumable(pin));
  localStore.set(key, JSON.stringify(Object.fromEntries(resumable)));
}

/** Only a game that the player has joined can be resumed. */
function isResumable(pin: GameSessionPin): boolean {
  return !pin.assignmentOnly && pin.identity.persistentId !== "";
}

function changePins(change: (pins: GameSessionPins) => void): void {
  const pins = readGameSessionPins();
  change(pins);
  writeGameSessionPins(pins);
}

/** The game's pin, or a new one without an identity and a server. */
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

/** Called when the player has joined. Only one game can be resumed, so older pins are removed. */
export function pinGameSession(
  gameID: string,
  identity: PlaySessionIdentity,
  slot: DeploymentSlot | null = null,
): void {
  changePins((pins) => {
    const pin = pinOf(pins, gameID);
    for (const other of pins.values()) {
      if (isResumable(other)) pins.delete(other.gameID);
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

/** Called for every URL of a game, so a new pin doesn't mean that the player has joined. */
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

/** The source also applies to a pin that is created later. */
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

/** Whether this tab has just left the game, and must not return to it automatically. */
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
  /** By default, the browser's own information is used. */
  isReload?: boolean;
}

/** The game to resume after a reload. Null if the page's address already names a game. */
export function resumableGameSession(situation: ResumeSituation): GameSessionPin | null {
  const { alreadyJoining, pathname, isReload = isPageReload() } = situation;
  if (alreadyJoining || !isReload || /^(\/w\d+)?\/game\/./.test(pathname)) return null;
  let latest: GameSessionPin | null = null;
  for (const pin of readGameSessionPins().values()) {
    if (!isResumable(pin)) continue;
    if (!latest || pin.lastProgressAt > latest.lastProgressAt) latest = pin;
  }
  return latest;
}

export function isPageReload(): boolean {
  const [navigation] = performance.getEntriesByType("navigation");
  return navigation !== undefined && "type" in navigation && navigation.type === "reload";
}
