/*
 * Gives a test a player with a real account, who can call services, open sockets and join matches.
 * `join` creates the account and its token directly in the backend, without the sign-in services.
 * The same token then serves the requests, the sockets and the `TestClient`.
 */
import { onTestFinished, vi } from "vitest";
import { WebSocket } from "ws";
import type { TestServer } from "./openTestServer";
import { TestClient } from "./TestClient";

// biome-ignore lint/suspicious/noExplicitAny: tests say what they expect
type Message = any;

/**
 * Shared by all rivals of this module, so that no two get the same number. It is padded to seven
 * digits: 12 becomes "0000012".
 */
let phones = 0;

/** A player with an account, for tests of duels, ranked matches and events. */
export class Rival {
  static async join({ backend, origin }: TestServer, name: string): Promise<Rival> {
    const { accounts, tokens } = backend;
    const id = await accounts.create(`+98912${String(phones++).padStart(7, "0")}`);
    await accounts.rename(id, name);
    const account = await accounts.find(id);
    const token = await tokens.mint(id, "verified", origin);
    const client = new TestClient(origin, name);
    // With a token given, this only stores it and sends no request.
    await client.signIn(token);
    return new Rival(origin, id, account?.publicId ?? "", token, client);
  }

  private constructor(
    private readonly origin: string,
    readonly id: string,
    readonly publicId: string,
    readonly token: string,
    /** Joins matches for this player. */
    readonly client: TestClient,
  ) {}

  async ask(
    path: string,
    method = "GET",
    body?: object,
  ): Promise<{ status: number; body: Message }> {
    const headers = { authorization: `Bearer ${this.token}` };
    // Without a body, `JSON.stringify` returns undefined, and `fetch` sends none.
    const reply = await fetch(this.origin + path, { method, headers, body: JSON.stringify(body) });
    // Fails if the answer is not JSON, even if the status is the expected one.
    return { status: reply.status, body: await reply.json() };
  }

  post(path: string, body?: object) {
    return this.ask(path, "POST", body);
  }

  /** Opens a socket. `receive` waits for a message of a type, and drops all earlier messages. */
  async open(path: string, greeting: object) {
    const socket = new WebSocket(this.origin.replace("http", "ws") + path);
    onTestFinished(() => socket.terminate());
    const messages: Message[] = [];
    // Added before the socket opens, so that the first message is not missed.
    socket.on("message", (data) => messages.push(JSON.parse(String(data))));
    await new Promise((resolve) => socket.once("open", resolve));
    const send = (message: object) => socket.send(JSON.stringify(message));
    send(greeting);
    const receive = (type: string) =>
      vi.waitFor(() => {
        const index = messages.findIndex((message) => message.type === type);
        // The error makes `waitFor` try again. After ten seconds the last one fails the test and
        // shows what did arrive.
        if (index < 0) throw new Error(`No ${type}, but ${JSON.stringify(messages)}`);
        // If the second of three messages fits, the first two are removed, the second is returned
        // and the third stays for the next call.
        return messages.splice(0, index + 1)[index];
      }, 10_000);
    return { send, receive, close: () => socket.close(), messages };
  }

  openDuels() {
    return this.open(`/__slot/blue/duels/events?token=${this.token}`, {
      type: "heartbeat",
      inGame: false,
    });
  }

  async search() {
    return this.open("/matchmaking/join?instance_id=x", {
      type: "join",
      jwt: this.token,
      protocolVersion: 2,
      capabilities: ["offer-ack"],
    });
  }
}
