/*
 * Builds just enough of a browser for client code to run in tests. openFakePage swaps the globals
 * for fakes with empty stores, and enterPhoneApp can then add the app's bridge. That order is
 * needed, because opening a page removes the bridge again. Both return objects through which a
 * test can inspect or prepare the state.
 */
import { vi } from "vitest";
import type { RuntimeAuthConfig } from "../../../protocol/site/runtimeAuthConfig";
import type { PhoneStore } from "../../foundation/page/phoneBridge";

/** Replaces the globals of a page, and resets all modules, so that no test affects the next one. */
export function openFakePage(config: Partial<RuntimeAuthConfig> = {}, url = "https://game.test/") {
  // Code imported earlier keeps its old module state, so a test has to import what it checks after
  // this call.
  vi.resetModules();
  const page = new FakeDocument();
  // A real URL supplies the address parts, while the two mocks record a navigation without
  // performing it.
  const location = Object.assign(new URL(url), { reload: vi.fn(), replace: vi.fn() });
  vi.stubGlobal("document", page);
  // Listeners and dispatched events work on this, but it has no other members of a real window.
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("location", location);
  vi.stubGlobal("localStorage", new FakeStorage());
  vi.stubGlobal("sessionStorage", new FakeStorage());
  vi.stubGlobal("navigator", {});
  vi.stubGlobal("phoneBridge", undefined);
  vi.stubGlobal("__RUNTIME_AUTH_CONFIG__", {
    apiBase: "",
    jwtAudience: "game",
    gameEnv: "dev",
    ...config,
  } satisfies RuntimeAuthConfig);
  return { page, location };
}

/** Makes the page one of the phone app. Returns the contents of the app's two stores. */
export function enterPhoneApp() {
  const credentials = new Map<string, string>();
  const preferences = new Map<string, string>();
  vi.stubGlobal("phoneBridge", {
    platform: "android",
    plugins: { Credentials: phoneStore(credentials), Preferences: phoneStore(preferences) },
  });
  return { credentials, preferences };
}

function phoneStore(values: Map<string, string>): PhoneStore {
  return {
    // Null stands for a missing key; a stored empty string is returned as it is.
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
  };
}

class FakeDocument extends EventTarget {
  readonly visibilityState = "visible";
  readonly cookies = new Map<string, string>();

  /** There is no language selector, so `translate` returns keys. */
  querySelector(): null {
    return null;
  }

  get cookie(): string {
    return [...this.cookies].map(([name, value]) => `${name}=${value}`).join("; ");
  }

  set cookie(text: string) {
    // Keeps the name and value and drops the attributes: "a=1; path=/" stores "1" under "a".
    const [name, value] = text.split(";")[0].split("=");
    if (/max-age=0/i.test(text)) this.cookies.delete(name);
    else this.cookies.set(name, value);
  }
}

class FakeStorage {
  private readonly values = new Map<string, string>();

  /**
   * Together with key, this lets code walk through the store by index. Removing an entry shifts
   * the later ones down.
   */
  get length(): number {
    return this.values.size;
  }

  key(index: number): string | null {
    return [...this.values.keys()][index] ?? null;
  }

  getItem(key: string): string | null {
    return this.values.get(key) ?? null;
  }

  setItem(key: string, value: string): void {
    this.values.set(key, value);
  }

  removeItem(key: string): void {
    this.values.delete(key);
  }
}
