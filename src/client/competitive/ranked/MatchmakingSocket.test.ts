import { beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { FakeSocket } from "../../api/testing/FakeSocket";
import { openFakePage } from "../../api/testing/fakePage";
import type { MatchmakingSocket } from "./MatchmakingSocket";

let search: MatchmakingSocket;
let jwt: string;
const news = {
  onConnecting: vi.fn(),
  onMessage: vi.fn(),
  onFailure: vi.fn(),
  onSignInMissing: vi.fn(),
};

beforeEach(async () => {
  vi.useFakeTimers();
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
  search = new (await import("./MatchmakingSocket")).MatchmakingSocket(news);
  search.connect();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    vi.clearAllMocks();
  };
});

const settle = () => vi.advanceTimersByTimeAsync(10);

test("joins the queue and takes the first offer", async () => {
  expect(FakeSocket.latest.url).toBe("wss://game.test/matchmaking/join?instance_id=one");
  FakeSocket.latest.open();
  await vi.waitFor(() => expect(FakeSocket.latest.sent).toHaveLength(1));
  FakeSocket.latest.say({ type: "queue-joined", gameId: "early" });
  const assignmentId = "a1";
  FakeSocket.latest.say({ type: "match-offer", assignmentId, offerExpiresAt: "soon" });
  expect(FakeSocket.latest.sent).toEqual([
    { type: "join", jwt, protocolVersion: 2, capabilities: ["offer-ack"] },
    { type: "accept-assignment", assignmentId },
  ]);
  expect(news.onMessage).toHaveBeenCalledTimes(2);
});

test("comes back three times in a search, however long it was connected", async () => {
  for (const delay of [500, 1000, 2000]) {
    FakeSocket.latest.open();
    FakeSocket.latest.say({ type: "queue-joined" });
    await vi.advanceTimersByTimeAsync(60_000);
    const count = FakeSocket.opened.length;
    FakeSocket.latest.close();
    await vi.advanceTimersByTimeAsync(delay - 1);
    expect(FakeSocket.opened.length).toBe(count);
    await vi.advanceTimersByTimeAsync(1);
    expect(FakeSocket.opened.length).toBe(count + 1);
  }
  FakeSocket.latest.close();
  expect(news.onFailure.mock.calls).toEqual([["service_unavailable"]]);
});

test.each([
  ["a server that stays silent", () => vi.advanceTimersByTimeAsync(15_000), "timeout"],
  ["a message of another kind", async () => FakeSocket.latest.say({ type: "ping" }), "malformed"],
  ["half a message", async () => FakeSocket.latest.say({ type: "match-offer" }), "malformed"],
])("ends with %s", async (_, happen, code) => {
  await happen();
  expect(news.onFailure.mock.calls).toEqual([[code]]);
  expect(FakeSocket.latest.readyState).toBe(3);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(FakeSocket.opened).toHaveLength(1);
});

test("asks a player to sign in whose session is over", async () => {
  const { clearAuthTokens } = await import("../../api/session/authState");
  clearAuthTokens();
  FakeSocket.latest.open();
  await settle();
  await vi.waitFor(() => expect(news.onSignInMissing).toHaveBeenCalledOnce());
  expect(FakeSocket.latest.sent).toEqual([]);
});
