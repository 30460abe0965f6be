import { type PhoneStore, phonePlugin } from "../../foundation/page/phoneBridge";
import { isAppMode } from "../../foundation/page/runtimeConfig";

/**
 * The keys under which the phone app stores the session. Browsers keep the refresh token in a
 * cookie, so the functions of this file do nothing there.
 */
const refreshKey = "duskward_refresh_token";
/** Holds a new refresh token until it has replaced the old one, which is already invalid. */
const nextRefreshKey = `${refreshKey}_next`;
const guestKey = "duskward_guest_jwt";
const kindKey = "duskward_session_kind";

export async function readStoredRefreshToken(): Promise<string | null> {
  const next = await credentials(null, (store) => store.get(nextRefreshKey));
  if (!next) return credentials(null, (store) => store.get(refreshKey));
  await storeRefreshToken(next);
  return next;
}

export async function storeRefreshToken(refreshToken: string): Promise<void> {
  await credentials(undefined, async (store) => {
    await store.set(nextRefreshKey, refreshToken);
    await store.set(refreshKey, refreshToken);
    await store.remove(guestKey);
    await storeSessionKind("verified");
    await store.remove(nextRefreshKey);
  });
}

export function readStoredGuestToken(): Promise<string | null> {
  return credentials(null, (store) => store.get(guestKey));
}

/**
 * Stores nothing if there is a refresh token: its account can't be reached at the moment, but must
 * not be replaced by a guest.
 */
export async function storeGuestToken(guestToken: string): Promise<void> {
  if (await readStoredRefreshToken()) return;
  await credentials(undefined, async (store) => {
    await store.set(guestKey, guestToken);
    await storeSessionKind("guest");
  });
}

export async function clearStoredTokens(): Promise<void> {
  for (const key of [refreshKey, nextRefreshKey, guestKey]) {
    await credentials(undefined, (store) => store.remove(key));
  }
  await preferences(undefined, (store) => store.remove(kindKey));
}

/** Earlier versions of the app stored the tokens without encryption. */
export async function moveTokensOutOfPreferences(): Promise<void> {
  await preferences(undefined, async (plain) => {
    for (const key of [refreshKey, guestKey]) {
      const token = await plain.get(key);
      if (!token) continue;
      const moved = await credentials(false, async (store) => {
        if (!(await store.get(key))) await store.set(key, token);
        return true;
      });
      if (moved) await plain.remove(key);
    }
  });
}

function storeSessionKind(kind: "verified" | "guest"): Promise<void> {
  return preferences(undefined, (store) => store.set(kindKey, kind));
}

function credentials<T>(failure: T, use: (store: PhoneStore) => Promise<T>): Promise<T> {
  return withStore("Credentials", failure, use);
}

function preferences<T>(failure: T, use: (store: PhoneStore) => Promise<T>): Promise<T> {
  return withStore("Preferences", failure, use);
}

async function withStore<T>(
  name: "Credentials" | "Preferences",
  failure: T,
  use: (store: PhoneStore) => Promise<T>,
): Promise<T> {
  const store = isAppMode() ? phonePlugin(name) : undefined;
  if (!store) return failure;
  try {
    return await use(store);
  } catch (error) {
    console.warn(`The ${name} store of the phone failed`, error);
    return failure;
  }
}
