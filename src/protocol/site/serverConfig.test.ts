/*
 * Tests the worker counts and token issuers that a server configuration derives from its
 * environment and from environment variables. The hooks clear the variables before a test and
 * restore them afterwards, so the results do not depend on the machine or on the order of the
 * tests.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { parseNumWorkers, serverConfigForEnv, setNumWorkers } from "./serverConfig";

beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  for (const key of ["NUM_WORKERS", "AUTH_AUDIENCE", "AUTH_ISSUER", "JWT_ISSUER"]) {
    vi.stubEnv(key, undefined);
  }
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test("each environment has its number of workers", () => {
  const workers = ["dev", "staging", "prod"].map((name) => serverConfigForEnv(name).numWorkers());
  expect(workers).toEqual([2, 2, 20]);
  // Fixes the result of the text hash modulo 20. A change to the hash or the count would send
  // existing game IDs to other workers.
  expect(serverConfigForEnv("prod").workerPath("abc")).toBe("w14");
  expect(() => serverConfigForEnv("production")).toThrow(
    "unsupported server configuration: production",
  );
});

test("a number of workers is a whole number from 1 to 40", () => {
  // `parseInt` stops at the first character that is not a digit, so "12abc" gives 12. Blank or
  // missing text gives the default, 3.
  expect([" 7 ", "12abc", " ", undefined].map((text) => parseNumWorkers(text, 3))).toEqual([
    7, 12, 3, 3,
  ]);
  for (const text of ["0", "41", "abc"]) {
    expect(() => parseNumWorkers(text, 3)).toThrow(
      `NUM_WORKERS must be an integer 1-40, got "${text}"`,
    );
  }
  // The check throws before the module stores the count, so later tests still see the defaults.
  expect(() => setNumWorkers(41)).toThrow("worker count must be an integer 1-40, got 41");
});

test("issuers come from environment variables, or else from the audience", () => {
  // One object serves the whole test because the variables are read at each call. The stubs are
  // added from lowest to highest precedence, so each new one overrides the last.
  const config = serverConfigForEnv("dev");
  expect(config.jwtIssuers()).toEqual(["http://localhost:8787"]);
  vi.stubEnv("AUTH_AUDIENCE", "play.example");
  expect(config.jwtIssuer()).toBe("https://api.play.example");
  vi.stubEnv("AUTH_ISSUER", "c");
  expect(config.jwtIssuers()).toEqual(["c"]);
  // The list is split at commas and trimmed, and the blank middle entry is dropped.
  vi.stubEnv("JWT_ISSUER", " a , , b ");
  expect(config.jwtIssuers()).toEqual(["a", "b"]);
});
