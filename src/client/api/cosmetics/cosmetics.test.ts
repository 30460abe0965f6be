/*
 * Tests the cosmetics from the catalogue to the player's choice and the store. The first group
 * covers where the catalogue is loaded from and how long it is kept. The second covers what
 * happens to a stored pattern that the player may not own, and the last test covers what the store
 * offers. Fake services answer the requests, and the modules are imported within the tests, after
 * the page is set up.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import type { PatternInfo } from "../../../protocol/cosmetics/cosmetics";
import type { UserMeResponse } from "../../../protocol/services/account";
import { errorResponse, FakeServices, mintToken, networkError } from "../testing/FakeServices";
import { enterPhoneApp, openFakePage } from "../testing/fakePage";

let services: FakeServices;
const serviceCopy = "/cosmetics.json";
const packagedCopy = "/cosmetics/cosmetics.json";

/**
 * The pattern is listed under its data, "ABMIVVU", but the parsed catalogue is read by name, as
 * `patterns.waves`. The price makes two catalogues differ.
 */
const offer = (coinPrice: number) => ({
  colorPalettes: {
    red: { name: "red", primaryColor: "#f00", secondaryColor: "#000" },
    blue: { name: "blue", primaryColor: "#00f", secondaryColor: "#000" },
  },
  patterns: { ABMIVVU: { name: "waves", coinPrice } },
});

beforeEach(() => {
  openFakePage();
  // The session can't be refreshed, so a player is a guest unless a test supplies a token.
  services = new FakeServices().on("/auth/refresh", errorResponse(401, "no_refresh_token"));
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Vitest runs a function returned by `beforeEach` after the test, which restores the console.
  return () => vi.restoreAllMocks();
});

describe("the catalogue", () => {
  const load = () => import("./catalogCache");

  test("is loaded once for all screens, and again when the network is back", async () => {
    services.on(serviceCopy, offer(1), offer(2));
    const { getCosmetics, getCosmeticsCatalogHash } = await load();
    const [first, second] = await Promise.all([getCosmetics(), getCosmetics()]);
    expect(first?.patterns.waves.coinPrice).toBe(1);
    // Both calls get the same object, so they shared one request.
    expect(second).toBe(first);
    const hash = await getCosmeticsCatalogHash();
    // The listener drops the old catalogue and requests a new one at once, so the second request
    // is counted without waiting.
    document.dispatchEvent(new Event("network-recovered"));
    expect(services.requestsTo(serviceCopy)).toHaveLength(2);
    // The price went from 1 to 2, which must change the hash.
    expect(await getCosmeticsCatalogHash()).not.toBe(hash);
  });

  test.each([
    ["fails", networkError],
    ["returns an error", errorResponse(500)],
    ["returns an invalid catalogue", { patterns: { waves: { name: "No name" } } }],
  ])("is loaded from the site if the service %s", async (_, answer) => {
    // The service's answer is unusable in each case, so the pattern can only come from the site's
    // copy.
    services.on(serviceCopy, answer).on(packagedCopy, offer(1));
    const { getCosmetics } = await load();
    expect((await getCosmetics())?.patterns).toHaveProperty("waves");
  });

  test("is not requested from the service by the phone app without a network", async () => {
    enterPhoneApp();
    vi.stubGlobal("navigator", { onLine: false });
    services.on(packagedCopy, offer(1));
    expect(await (await load()).getCosmetics()).not.toBeNull();
    expect(services.requestsTo(serviceCopy)).toEqual([]);
  });

  test("is null if no copy can be loaded", async () => {
    const { getCosmetics, getCosmeticsCatalogHash } = await load();
    expect(await getCosmetics()).toBeNull();
    expect(await getCosmeticsCatalogHash()).toBeUndefined();
    // The null is remembered: asking for the hash doesn't send another request.
    expect(services.requestsTo(serviceCopy)).toHaveLength(1);
  });
});

describe("the player's selected pattern", () => {
  const messages: unknown[] = [];

  beforeEach(() => {
    enterPhoneApp();
    services.on(serviceCopy, offer(1));
    // The list is shared by the tests of this group, so it is emptied before each one.
    messages.length = 0;
    window.addEventListener("show-message", ({ detail }) => messages.push(detail.color));
  });

  // Stores a pattern and a flag as if chosen earlier. With `flares` the player is signed in and
  // owns those items, while without them the player is a guest.
  async function select(selection: string, flares?: string[]) {
    localStorage.setItem("territoryPattern", selection);
    localStorage.setItem("flag", "de");
    if (flares) {
      const { holdVerifiedToken } = await import("../session/authState");
      holdVerifiedToken(await mintToken(3600));
      services.on("/users/@me", { user: {}, player: { publicId: "p", flares } });
    }
    return import("./equippedCosmetics");
  }

  // An owner of only the red variant is moved from blue to red. "pattern:*" covers every variant,
  // and the old form "waves:blue" gains its prefix. Plain "waves" is removed if just the coloured
  // variants are owned, and also for a guest.
  test.each([
    ["pattern:waves:blue", ["pattern:waves:red"], "pattern:waves:red"],
    ["waves:blue", ["pattern:*", "flag:DE"], "pattern:waves:blue"],
    ["waves", ["pattern:waves:red", "pattern:waves:blue"], null],
    ["waves", undefined, null],
  ])("%s, for an owner of %j, becomes %s", async (selection, flares, stored) => {
    const { resolveEquippedCosmetics, resolvePlayerCosmetics } = await select(selection, flares);
    const refs = await resolveEquippedCosmetics();
    expect(localStorage.getItem("territoryPattern")).toBe(stored);
    expect(refs.patternName).toBe(stored ? "waves" : undefined);
    // The server checks a guest's flag.
    expect(refs.flag).toBe(flares && !flares.includes("flag:DE") ? undefined : "de");
    // The player is told only if the selection was removed, by one red message.
    expect(messages).toEqual(stored ? [] : ["red"]);
    const { pattern } = await resolvePlayerCosmetics();
    // The third part of the stored text is the colour: "pattern:waves:red" gives "red". A removed
    // selection gives undefined on both sides.
    expect(pattern?.colorPalette?.name).toBe(stored?.split(":")[2]);
  });

  test("stays if the player has bought it in another tab", async () => {
    const { resolveEquippedCosmetics } = await select("waves:blue", []);
    const { getUserMeCached } = await import("../services/userMe");
    // This caches an account without any items. The purchase shows up only in the next reply, so
    // the selection must not be judged by the cached account.
    await getUserMeCached();
    const flares = ["pattern:waves:blue", "flag:DE"];
    services.on("/users/@me", { user: {}, player: { publicId: "p", flares } });
    expect(await resolveEquippedCosmetics()).toMatchObject({ flag: "de", patternName: "waves" });
  });

  // Without an answer, ownership is unknown, and a pattern that may have been paid for must not be
  // removed.
  test.each([
    ["there is no network", () => vi.stubGlobal("navigator", { onLine: false })],
    ["the service returns an error", () => services.on("/users/@me", errorResponse(500))],
  ])("stays unchanged if %s", async (_, fail) => {
    // The account owns nothing, so a successful check would have removed the pattern.
    const { resolveEquippedCosmetics, selectedPlayerCosmetics } = await select("waves:blue", []);
    fail();
    expect(await resolveEquippedCosmetics()).toEqual({
      flag: "de",
      patternName: "waves",
      patternColorPaletteName: "blue",
    });
    expect(localStorage.getItem("territoryPattern")).toBe("waves:blue");
    expect((await selectedPlayerCosmetics()).pattern?.patternData).toBe("ABMIVVU");
  });
});

test("the store shows which patterns can be bought", async () => {
  const { patternPurchaseState } = await import("./patternPurchaseState");
  const plain: PatternInfo = { name: "waves", pattern: "", affiliateCode: null, product: null };
  const product = { productId: "", priceId: "", price: "1" };
  const owner: UserMeResponse = {
    user: {},
    player: { publicId: "", flares: ["pattern:waves:red"] },
  };
  const red = { name: "red", isArchived: true };
  // The optional arguments are the colour, the account and the affiliate code. An omitted account
  // becomes false, which stands for a guest.
  const state = (changes: object, ...rest: [typeof red?, (UserMeResponse | false)?, string?]) =>
    patternPurchaseState({ ...plain, ...changes }, rest[0], rest[1] ?? false, rest[2]);

  expect(state({ coinPrice: 5 })).toBe("purchasable");
  // A price of 0 doesn't make the pattern free. It isn't for sale.
  expect(state({ coinPrice: 0 })).toBe("blocked");
  // Red is archived, so it can't be bought any more, but whoever has it still owns it.
  expect(state({ coinPrice: 5 }, red, owner)).toBe("owned");
  expect(state({ coinPrice: 5 }, red)).toBe("blocked");
  // Owning the red variant doesn't include the plain pattern.
  expect(state({ coinPrice: 5 }, undefined, owner)).toBe("purchasable");
  // A pattern with an affiliate code is sold only when the same code is given.
  expect(state({ coinPrice: 5, affiliateCode: "fox" })).toBe("blocked");
  expect(state({ coinPrice: 5, affiliateCode: "fox" }, undefined, false, "fox")).toBe(
    "purchasable",
  );
  expect(state({ product })).toBe("purchasable");
  openFakePage({ authMode: "self-host" });
  // The same product is blocked now, because this page is self-hosted and doesn't switch on the
  // checkout.
  expect(state({ product })).toBe("blocked");
});
