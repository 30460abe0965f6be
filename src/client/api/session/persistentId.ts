import { randomUuid } from "../../foundation/platform/randomUuid";
import { localStore } from "../../foundation/storage";
import { currentToken } from "./authState";
import { decodeClaims } from "./jwt";

/** All tabs share the stored id, as they share the session of an account. */
const key = "player_persistent_id";

/** The id of this page's player, which another tab can't change. */
let ownId: string | null = null;

/** The id under which the services know this player. */
export function getPersistentId(): string {
  const token = currentToken();
  return (token && decodeClaims(token)?.sub) || getStoredPersistentId();
}

/** Every token of a guest is issued for this id, so that the guest stays the same player. */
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
 * Whether another tab has signed in or out. The browser's session then belongs to another player.
 * This page keeps its player and token until it is reloaded.
 */
export function hasPlayerChanged(): boolean {
  return ownId !== null && localStore.get(key) !== ownId;
}
