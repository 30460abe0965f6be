/*
 * Checks `SafeStorage` with a store that is blocked or too small, and the cookie functions with
 * stubbed globals.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { readCookie, SafeStorage, writeCookie } from "./storage";

afterEach(() => vi.unstubAllGlobals());

/** A store that refuses values longer than `maxLength`. */
function storeWithLimit(maxLength: number): Storage {
  const values = new Map<string, string>();
  // The tests never list the keys, so `length` and `key` can be constant.
  return {
    length: 0,
    clear: () => values.clear(),
    key: () => null,
    getItem: (key) => values.get(key) ?? null,
    removeItem: (key) => void values.delete(key),
    setItem: (key, value) => {
      if (value.length > maxLength) throw new DOMException("Full", "QuotaExceededError");
      values.set(key, value);
    },
  };
}

describe("SafeStorage", () => {
  it("keeps values in memory if the browser denies access to the store", () => {
    // The function throws at each access, so every method has to handle the error itself.
    const storage = new SafeStorage(() => {
      throw new DOMException("Blocked", "SecurityError");
    });
    expect(storage.get("name")).toBeNull();
    storage.set("name", "Ida");
    expect(storage.get("name")).toBe("Ida");
    storage.remove("name");
    expect(storage.get("name")).toBeNull();
  });

  it("returns the newest value even if the store was full", () => {
    const store = storeWithLimit(3);
    const storage = new SafeStorage(() => store);
    storage.set("name", "Ida");
    // Ten characters exceed the limit of 3, so this value stays in memory while the store keeps
    // the old one. `get` must therefore look in memory first.
    storage.set("name", "Friederike");
    expect(storage.get("name")).toBe("Friederike");
    // This value fits again, and storing it must delete the copy in memory, which would otherwise
    // hide it.
    storage.set("name", "Eva");
    expect(storage.get("name")).toBe("Eva");
    expect(store.getItem("name")).toBe("Eva");
  });
});

describe("cookies", () => {
  it("are found by their full name and decoded", () => {
    // "my_slot" comes first and ends in the same text, so a search for "slot=" anywhere would give
    // "green".
    vi.stubGlobal("document", { cookie: "my_slot=green; slot=to%3Ablue; other=1" });
    expect(readCookie("slot")).toBe("to:blue");
    expect(readCookie("lot")).toBeNull();
  });

  it("are secure on an https page", () => {
    // A plain object keeps the assigned text whole, while a real document doesn't give the
    // attributes back.
    const page = { cookie: "" };
    vi.stubGlobal("document", page);
    vi.stubGlobal("location", { protocol: "https:" });
    writeCookie("slot", "to:blue", 120);
    expect(page.cookie).toBe("slot=to%3Ablue; path=/; max-age=120; secure; samesite=lax");
  });

  it("are ignored where there is no document", () => {
    // Accessing the missing global throws inside both functions, which catch the error.
    writeCookie("slot", "blue", 120);
    expect(readCookie("slot")).toBeNull();
  });
});
