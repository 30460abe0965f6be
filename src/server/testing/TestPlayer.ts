/*
 * Drives the server over HTTP as a player would, for tests. `openPhoneServer` starts a server
 * whose log lines are kept in memory, and `lastCode` finds the sign-in codes in them. A
 * `TestPlayer` sends its requests through `ask`, which adds the current token. `playAsGuest` and
 * `signIn` replace that token, and `isGuest` decides whether `sendCode` also passes on the guest's
 * identity.
 */
import { randomUUID } from "node:crypto";
import { openTestServer, type TestServer } from "./openTestServer";

export interface Reply {
  status: number;
  /** The parsed JSON, the address of a redirect, or a text. */
  body: Awaited<ReturnType<Response["json"]>>;
  cookie?: string;
}

/** `lastCode` returns the latest sign-in code that was sent. */
export async function openPhoneServer(
  ...[files, settings, serverOptions]: Parameters<typeof openTestServer>
): Promise<TestServer & { lastCode(): string }> {
  const lines: string[] = [];
  const writeLog = (line: string) => void lines.push(line);
  // `serverOptions` comes last, so a caller's own `writeLog` replaces this one, and `lastCode`
  // then finds no lines and returns "".
  const server = await openTestServer(files, settings, { writeLog, ...serverOptions });
  // Takes the last run of exactly six digits right before a double quote: `042137"` matches,
  // `1234567"` does not.
  const lastCode = () =>
    lines
      .join("\n")
      .match(/\b\d{6}(?=")/g)
      ?.at(-1) ?? "";
  return { ...server, lastCode };
}

type PhoneServer = Awaited<ReturnType<typeof openPhoneServer>>;

/** A player with a browser and a phone. */
export class TestPlayer {
  persistentId: string = randomUUID();
  token = "";
  private isGuest = true;

  constructor(
    private readonly server: PhoneServer,
    private readonly phone: string,
  ) {}

  async ask(path: string, method = "GET", body?: object, headers = {}): Promise<Reply> {
    // Redirects are not followed, so a test sees their own status and `location`. The caller's
    // headers come last and can replace the token.
    const response = await fetch(this.server.origin + path, {
      method,
      headers: { ...(this.token && { authorization: `Bearer ${this.token}` }), ...headers },
      body: body && JSON.stringify(body),
      redirect: "manual",
    });
    const text = await response.text();
    const isJson = response.headers.get("content-type")?.includes("json");
    return {
      status: response.status,
      body: isJson ? JSON.parse(text) : (response.headers.get("location") ?? text),
      cookie: response.headers.get("set-cookie") ?? undefined,
    };
  }

  post(path: string, body?: object, headers = {}): Promise<Reply> {
    return this.ask(path, "POST", body, headers);
  }

  async playAsGuest(): Promise<this> {
    const { persistentId } = this;
    this.token = (await this.post("/auth/guest/token", { persistentId })).body.jwt;
    this.isGuest = true;
    return this;
  }

  /** Signs in like the page: the guest becomes part of the account. */
  async signIn(otherFields: object = {}): Promise<Reply> {
    const { phone } = this;
    await this.server.backend.codes.withdraw(phone);
    await this.post("/auth/otp/request", { phone });
    // The code is read from the log, so the request has to be answered first. Unless the reply is
    // 200, the player keeps the old token and remains a guest.
    const reply = await this.sendCode(this.server.lastCode(), otherFields);
    if (reply.status === 200) {
      this.token = reply.body.jwt;
      this.isGuest = false;
    }
    return reply;
  }

  sendCode(code: string, otherFields: object = {}, headers: object = {}): Promise<Reply> {
    // The guest's token, or a falsy value after signing in or before playing as a guest. In that
    // case `JSON.stringify` drops the undefined `guestPersistentId`, and the extra header is left
    // out.
    const guest = this.isGuest && this.token;
    const guestPersistentId = guest ? this.persistentId : undefined;
    return this.post(
      "/auth/otp/verify",
      { phone: this.phone, code, guestPersistentId, ...otherFields },
      { ...headers, ...(guest && { "x-guest-authorization": `Bearer ${guest}` }) },
    );
  }

  async balance(): Promise<number> {
    return (await this.ask("/wallet/me")).body.balance;
  }
}
