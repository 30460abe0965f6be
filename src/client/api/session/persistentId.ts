import { randomUuid } from "../../foundation/platform/randomUuid";
import { localStore } from "../../foundation/storage";
import { currentToken } from "./authState";
import { decodeClaims } from "./jwt";

const key = "player_persistent_id";

/** The id by which the services know this player. */
export function getPersistentId(): string {
  const token = currentToken();
  return (token && decodeClaims(token)?.sub) || getStoredPersistentId();
}

/** Guests get their tokens for this id, and so stay themselves. */
export function getStoredPersistentId(): string {
  const stored = localStore.get(key);
  if (stored) return stored;
  const id = randomUuid();
  localStore.set(key, id);
  return id;
}

export function storePersistentIdFromJwt(jwt: string): void {
  const id = decodeClaims(jwt)?.sub;
  if (id) localStore.set(key, id);
}

export function forgetPersistentId(): void {
  localStore.remove(key);
}
