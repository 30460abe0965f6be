import { randomUuid } from "../../foundation/platform/randomUuid";
import { localStore } from "../../foundation/storage";
import { currentToken } from "./authState";
import { decodeClaims } from "./jwt";

/** All tabs share this store, as they share the session of an account. */
const key = "player_persistent_id";

/** As whom this page plays. */
let ownId: string | null = null;

/** The id by which the services know this player. */
export function getPersistentId(): string {
  const token = currentToken();
  return (token && decodeClaims(token)?.sub) || getStoredPersistentId();
}

/** Guests get their tokens for this id, and so stay themselves. */
export function getStoredPersistentId(): string {
  ownId ??= localStore.get(key) || null;
  return ownId ?? storeId(randomUuid());
}

export function storePersistentIdFromJwt(jwt: string): void {
  const id = decodeClaims(jwt)?.sub;
  if (id) storeId(id);
}

function storeId(id: string): string {
  ownId = id;
  localStore.set(key, id);
  return id;
}

export function forgetPersistentId(): void {
  ownId = null;
  localStore.remove(key);
}

/**
 * Whether somebody has signed in or out in another tab. The browser's session is no longer that
 * of this page's player then, who lives on what the page still holds until it loads anew.
 */
export function hasPlayerChanged(): boolean {
  return ownId !== null && localStore.get(key) !== ownId;
}
