/*
 * Checks which language a selector starts in, which of two overlapping choices wins, and when a
 * file is requested again. `fetch` is replaced by promises that stay open in `replies` until a
 * test calls `deliver`, so the tests control the order in which files arrive. No real page is
 * needed, since `translatePage` is mocked and `window` is a bare event target.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { localStore } from "../foundation/storage";
import { LangSelector } from "./LangSelector";

vi.mock("./translatePage", () => ({ translatePage: vi.fn() }));

let replies: Map<string, (reply: Response) => void>;

/** Answers the request for the file of one language. */
function deliver(code: string, reply: Response) {
  // Throws if the language was not requested, so a test must start loading before it delivers.
  replies.get(code)!(reply);
  replies.delete(code);
}

const tableOf = (title: string) => Response.json({ main: { title } });

beforeEach(() => {
  replies = new Map();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("fetch", (url: string) => {
    // Takes the code from the end of the path: "/lang/de.json" gives "de".
    const code = /([^/]+)\.json$/.exec(url)![1];
    return new Promise<Response>((resolve) => replies.set(code, resolve));
  });
});

afterEach(() => {
  // A stored choice would change the language in which the next test starts.
  localStore.remove("lang");
  vi.unstubAllGlobals();
});

it("starts in Persian, or in the language chosen last", async () => {
  const first = new LangSelector();
  // Needs no delivery, because the Persian table is part of the bundle.
  await first.initializeLanguage();
  expect([first.currentLang, first.translateText("main.title")]).toEqual(["fa", "کوئلمارک"]);

  localStore.set("lang", "de");
  const next = new LangSelector();
  const started = next.initializeLanguage();
  // The German file is still on its way, so the English text fills the gap.
  expect(next.translateText("main.title")).toBe("Quellmark");
  deliver("de", tableOf("Spiel"));
  await started;
  expect([next.currentLang, next.translateText("main.title")]).toEqual(["de", "Spiel"]);
});

it("keeps the language chosen last, whichever file arrives last", async () => {
  const selector = new LangSelector();
  const changes = [selector.changeLanguage("de"), selector.changeLanguage("fr")];
  // The replies come in reverse order. German arrives last but was chosen first, so it must not
  // replace French.
  deliver("fr", tableOf("Jeu"));
  deliver("de", tableOf("Spiel"));
  await Promise.all(changes);
  expect([selector.currentLang, selector.translateText("main.title")]).toEqual(["fr", "Jeu"]);
  expect(localStore.get("lang")).toBe("fr");
});

it("requests a language's file once, and again only after a failure", async () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const selector = new LangSelector();
  const failed = selector.loadLanguage("de");
  deliver("de", new Response("Not found", { status: 404 }));
  // The empty result of a failure isn't cached, which is why the next call sends a request.
  expect((await failed).size).toBe(0);
  expect(error).toHaveBeenCalledOnce();

  const loaded = selector.loadLanguage("de");
  deliver("de", tableOf("Spiel"));
  const translations = await loaded;
  // The same map must come back from the cache. A new request would never be answered, and the
  // test would time out.
  expect(await selector.loadLanguage("de")).toBe(translations);
  expect(replies.size).toBe(0);
  error.mockRestore();
});
