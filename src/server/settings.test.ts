import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { readSettings } from "./settings";

test("a public site runs as prod by default, and behind a proxy only listens on 127.0.0.1", () => {
  const text = "https://texts.example/send?key=1";
  const cases: [env: NodeJS.ProcessEnv, gameEnv: string, host?: string][] = [
    [{}, "dev"],
    [{ BEHIND_PROXY: "1" }, "prod", "127.0.0.1"],
    [{ BEHIND_PROXY: "1", HOST: "10.0.0.2", GAME_ENV: "dev" }, "dev", "10.0.0.2"],
    [{ TEXT_MESSAGE_URL: text }, "prod"],
    [{ AUTH_ISSUER: "https://play.example" }, "prod"],
  ];
  for (const [env, gameEnv, host] of cases) {
    expect(readSettings(env)).toMatchObject({ gameEnv, host });
  }
});

test("wrong settings are refused with a message that contains no secret", () => {
  const cases: [env: NodeJS.ProcessEnv, message: string][] = [
    [{ GAME_ENV: "dev", TEXT_MESSAGE_URL: "https://texts.example/secret" }, "GAME_ENV"],
    [{ GAME_ENV: "production" }, "GAME_ENV"],
    [{ BEHIND_PROXY: "true" }, "BEHIND_PROXY"],
    [{ TEXT_MESSAGE_URL: "https://me:secret@texts.example" }, "TEXT_MESSAGE_URL"],
    [{ WORKERS: "0", DATABASE_URL: "postgres://me:secret@db/quellmark" }, "NUM_WORKERS"],
    [{ WORKERS: "0", NUM_WORKERS: "2" }, "DATABASE_URL"],
    [{ AUTH_ISSUER: "ftp://play.example" }, "AUTH_ISSUER"],
    [{ NUM_WORKERS: "1O" }, "NUM_WORKERS"],
    [{ NUM_WORKERS: "1e1" }, "NUM_WORKERS"],
    [{ DATABASE_URL: "mysql://me:secret@db/quellmark" }, "DATABASE_URL"],
    [{ DATABASE_URL: "postgres://me:secret#1@db/quellmark" }, "DATABASE_URL"],
    [{ PUBLIC10_HOUSE_BONUS: "1,000" }, "0 to 10000"],
    [{ PUBLIC100_HOUSE_BONUS: "20000" }, "0 to 10000"],
    [{ VOICE_URL: "https://voice.example", VOICE_KEY: "k", VOICE_SECRET: "secret" }, "wss://"],
    [{ TELEGRAM_CHANNEL: "https://t.me/club" }, "TELEGRAM_CHANNEL"],
    [{ WORKERS: "1,2", NUM_WORKERS: "2", DATABASE_URL: "postgres://db/quellmark" }, "0 to 1"],
  ];
  for (const [env, message] of cases) {
    expect(() => readSettings(env)).toThrow(message);
    expect(() => readSettings(env)).not.toThrow("secret");
  }
});

test("the README has a row for every setting", () => {
  // The audience is read by `ServerConfig`.
  const names = new Set(["AUTH_AUDIENCE"]);
  const env = new Proxy<NodeJS.ProcessEnv>({}, { get: (_, name) => void names.add(String(name)) });
  readSettings(env);
  const rows = readFileSync("README.md", "utf8").match(/^\| `[A-Z].*?\|/gm) ?? [];
  const documented = rows.join().match(/[A-Z][A-Z\d_]+/g) ?? [];
  expect(documented.sort()).toEqual([...names].sort());
});
