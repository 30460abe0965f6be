/*
 * Runs the matchmaking socket against a fake page, a fake WebSocket and a mocked clock. The setup
 * signs a player in with a minted token and connects, so each test starts with one socket that
 * hasn't opened yet and drives it through the latest fake socket. The results are read from the
 * messages sent, the number of sockets opened and the calls of the shared listener.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { FakeSocket } from "../../api/testing/FakeSocket";
import { openFakePage } from "../../api/testing/fakePage";
import type { MatchmakingSocket } from "./MatchmakingSocket";

let search: MatchmakingSocket;
let jwt: string;
const listener = {
  onConnecting: vi.fn(),
  onMessage: vi.fn(),
  onFailure: vi.fn(),
  onSignInMissing: vi.fn(),
};

beforeEach(async () => {
  vi.useFakeTimers();
  // With a random value of 0 there is no jitter, so the reconnect delays are exactly 500, 1000 and
  // 2000 ms.
  vi.spyOn(Math, "random").mockReturnValue(0);
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue();
  openFakePage();
  vi.stubGlobal("WebSocket", FakeSocket);
  vi.stubGlobal("INSTANCE_ID", "one");
  FakeSocket.opened = [];
  new FakeServices();
  const { holdVerifiedToken } = await import("../../api/session/authState");
  jwt = await mintToken(7200);
  holdVerifiedToken(jwt);
  search = new (await import("./MatchmakingSocket")).MatchmakingSocket(listener);
  search.connect();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    // The listener is shared by the tests, so its recorded calls would otherwise count in the next
    // one.
    vi.clearAllMocks();
  };
});

const settle = () => vi.advanceTimersByTimeAsync(10);

test("joins the queue and accepts the first offer", async () => {
  expect(FakeSocket.latest.url).toBe("wss://game.test/matchmaking/join?instance_id=one");
  FakeSocket.latest.open();
  // The join message follows the opening with a delay, because the socket first awaits the token.
  await vi.waitFor(() => expect(FakeSocket.latest.sent).toHaveLength(1));
  FakeSocket.latest.say({ type: "queue-joined", gameId: "early" });
  const assignmentId = "a1";
  FakeSocket.latest.say({ type: "match-offer", assignmentId, offerExpiresAt: "soon" });
  expect(FakeSocket.latest.sent).toEqual([
    { type: "join", jwt, protocolVersion: 2, capabilities: ["offer-ack"] },
    { type: "accept-assignment", assignmentId },
  ]);
  expect(listener.onMessage).toHaveBeenCalledTimes(2);
});

test("reconnects three times in a search, even after long connections", async () => {
  for (const delay of [500, 1000, 2000]) {
    FakeSocket.latest.open();
    FakeSocket.latest.say({ type: "queue-joined" });
    // One minute is longer than the open timeout of 15 seconds, which the opening must have
    // cleared.
    await vi.advanceTimersByTimeAsync(60_000);
    const count = FakeSocket.opened.length;
    FakeSocket.latest.close();
    await vi.advanceTimersByTimeAsync(delay - 1);
    expect(FakeSocket.opened.length).toBe(count);
    await vi.advanceTimersByTimeAsync(1);
    expect(FakeSocket.opened.length).toBe(count + 1);
  }
  // The fourth loss finds no delay at index 3, so the search fails at once instead of waiting
  // again.
  FakeSocket.latest.close();
  expect(listener.onFailure.mock.calls).toEqual([["service_unavailable"]]);
});

test.each([
  ["no answer from the server", () => vi.advanceTimersByTimeAsync(15_000), "timeout"],
  ["an unknown message", async () => FakeSocket.latest.say({ type: "ping" }), "malformed"],
  [
    "an incomplete message",
    async () => FakeSocket.latest.say({ type: "match-offer" }),
    "malformed",
  ],
])("ends the search after %s", async (_, cause, code) => {
  await cause();
  expect(listener.onFailure.mock.calls).toEqual([[code]]);
  // 3 is the standard's CLOSED state.
  expect(FakeSocket.latest.readyState).toBe(3);
  // Longer than all reconnect delays together, so a reconnection after the failure would show up
  // as a second socket.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(FakeSocket.opened).toHaveLength(1);
});

test("asks the player to sign in if the session is over", async () => {
  const { clearAuthTokens } = await import("../../api/session/authState");
  // The token disappears after `connect`, so its absence is noticed only when the socket opens and
  // wants to join.
  clearAuthTokens();
  FakeSocket.latest.open();
  await settle();
  await vi.waitFor(() => expect(listener.onSignInMissing).toHaveBeenCalledOnce());
  expect(FakeSocket.latest.sent).toEqual([]);
});
