import { afterEach, describe, expect, it, vi } from "vitest";
import { readCookie, SafeStorage, writeCookie } from "./storage";

afterEach(() => vi.unstubAllGlobals());

/** A store with room for so many characters. */
function storeOfSize(limit: number): Storage {
  const values = new Map<string, string>();
  return {
    length: 0,
    clear: () => values.clear(),
    key: () => null,
    getItem: (key) => values.get(key) ?? null,
    removeItem: (key) => void values.delete(key),
    setItem: (key, value) => {
      if (value.length > limit) throw new DOMException("Full", "QuotaExceededError");
      values.set(key, value);
    },
  };
}

describe("SafeStorage", () => {
  it("remembers on its own where the browser refuses the store", () => {
    const storage = new SafeStorage(() => {
      throw new DOMException("Blocked", "SecurityError");
    });
    expect(storage.get("name")).toBeNull();
    storage.set("name", "Ida");
    expect(storage.get("name")).toBe("Ida");
    storage.remove("name");
    expect(storage.get("name")).toBeNull();
  });

  it("never gives back an older value than the last one", () => {
    const store = storeOfSize(3);
    const storage = new SafeStorage(() => store);
    storage.set("name", "Ida");
    storage.set("name", "Friederike");
    expect(storage.get("name")).toBe("Friederike");
    storage.set("name", "Eva");
    expect(storage.get("name")).toBe("Eva");
    expect(store.getItem("name")).toBe("Eva");
  });
});

describe("cookies", () => {
  it("are found by their whole name and read as they were written", () => {
    vi.stubGlobal("document", { cookie: "my_slot=green; slot=to%3Ablue; other=1" });
    expect(readCookie("slot")).toBe("to:blue");
    expect(readCookie("lot")).toBeNull();
  });

  it("are secure where the page is", () => {
    const page = { cookie: "" };
    vi.stubGlobal("document", page);
    vi.stubGlobal("location", { protocol: "https:" });
    writeCookie("slot", "to:blue", 120);
    expect(page.cookie).toBe("slot=to%3Ablue; path=/; max-age=120; secure; samesite=lax");
  });

  it("are left alone outside a page", () => {
    writeCookie("slot", "blue", 120);
    expect(readCookie("slot")).toBeNull();
  });
});
