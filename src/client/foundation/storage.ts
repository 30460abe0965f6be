/**
 * A browser store that never throws. Browsers may deny access in iframes and private windows, and
 * a full store refuses new values. Such values stay in memory until the page is closed.
 */
export class SafeStorage {
  private readonly unsaved = new Map<string, string>();

  constructor(private readonly open: () => Storage) {}

  get(key: string): string | null {
    const unsaved = this.unsaved.get(key);
    if (unsaved !== undefined) return unsaved;
    try {
      return this.open().getItem(key);
    } catch {
      return null;
    }
  }

  set(key: string, value: string): void {
    try {
      this.open().setItem(key, value);
      this.unsaved.delete(key);
    } catch {
      this.unsaved.set(key, value);
    }
  }

  keys(): string[] {
    const keys = new Set(this.unsaved.keys());
    try {
      const store = this.open();
      for (let i = 0; i < store.length; i++) keys.add(store.key(i) ?? "");
    } catch {
      // Without access to the store, only the keys in memory are known.
    }
    return [...keys];
  }

  remove(key: string): void {
    this.unsaved.delete(key);
    try {
      this.open().removeItem(key);
    } catch {
      // Without access to the store, `get` can't return the old value either.
    }
  }
}

/** Keeps values between visits and shares them with all tabs. */
export const localStore = new SafeStorage(() => globalThis.localStorage);

/** Keeps values until the tab is closed, also when the page is reloaded. */
export const tabStore = new SafeStorage(() => globalThis.sessionStorage);

export function readCookie(name: string): string | null {
  try {
    const start = `${name}=`;
    const entry = document.cookie.split("; ").find((cookie) => cookie.startsWith(start));
    return entry === undefined ? null : decodeURIComponent(entry.slice(start.length));
  } catch {
    return null;
  }
}

/** A `maxAgeSeconds` of 0 removes the cookie. */
export function writeCookie(name: string, value: string, maxAgeSeconds: number): void {
  try {
    const secure = location.protocol === "https:" ? "secure; " : "";
    const attributes = `path=/; max-age=${maxAgeSeconds}; ${secure}samesite=lax`;
    // biome-ignore lint/suspicious/noDocumentCookie: many web views lack the asynchronous cookie store.
    document.cookie = `${name}=${encodeURIComponent(value)}; ${attributes}`;
  } catch {
    // Cookies are blocked, or there is no document.
  }
}
