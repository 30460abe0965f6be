/**
 * The browser's stores, made safe to touch. Portal frames and private windows
 * refuse them, and a full one refuses writes: then the values last as long as the page.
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
      // Only what the page remembers by itself.
    }
    return [...keys];
  }

  remove(key: string): void {
    this.unsaved.delete(key);
    try {
      this.open().removeItem(key);
    } catch {
      // A store that refuses this gives nothing back either.
    }
  }
}

/** Lasts over visits and is shared by all tabs. */
export const localStore = new SafeStorage(() => globalThis.localStorage);

/** Lasts as long as the tab, over reloads. */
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

/** A life of 0 seconds removes the cookie. */
export function writeCookie(name: string, value: string, lifeSeconds: number): void {
  try {
    const secure = location.protocol === "https:" ? "secure; " : "";
    const attributes = `path=/; max-age=${lifeSeconds}; ${secure}samesite=lax`;
    // biome-ignore lint/suspicious/noDocumentCookie: many web views lack the asynchronous cookie store.
    document.cookie = `${name}=${encodeURIComponent(value)}; ${attributes}`;
  } catch {
    // No cookies here.
  }
}
