/*
 * Tests what happens around a finished match: verifying the result, following a prize to the
 * wallet and arranging a rematch. Each test scripts the answers of fake services, moves a fake
 * clock and then checks states, events and the number of requests. The modules under test are
 * imported inside the tests, after the page, the token and the mocks are in place.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { ServerWinnerAckMessage } from "../../../protocol/connection/serverMessages";
import { errorResponse, FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

const pollGameAndJoin = vi.fn();
// Vitest hoists this call above the constant it uses. That works because the factory runs only
// when a test first imports a module that needs it, and by then the constant is set.
vi.mock("../../competitive/joining/pollGameAndJoin", () => ({ pollGameAndJoin }));

let services: FakeServices;
/**
 * The async variant also lets pending promises settle between timers, so pass(0) is enough to
 * deliver an answer that needs no delay.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(async () => {
  vi.useFakeTimers({ now: 1_000_000_000 });
  vi.spyOn(console, "warn").mockReturnValue();
  pollGameAndJoin.mockClear();
  openFakePage({ appMode: true });
  services = new FakeServices();
  const { authState } = await import("../../api/session/authState");
  authState.verifiedToken = await mintToken(7200);
});

afterEach(() => vi.useRealTimers());

describe("a result", () => {
  const path = "/wallet/match-completion-status";
  const matchId = "game0001";
  const processing = { matchId, status: "processing" };
  const spawnRefundsAppliedAt = "now";

  const begin = async (lacksPaidSpawn = false) => {
    const { Verification } = await import("./Verification");
    const verification = new Verification(matchId, () => lacksPaidSpawn, vi.fn());
    verification.start();
    return verification;
  };
  const ack = (state: ServerWinnerAckMessage["state"], matchStatus?: string) =>
    ({ type: "winner_ack", reportId: "r", state, matchStatus }) satisfies ServerWinnerAckMessage;

  // A refunded_void outcome counts whether the status is completed or failed. A failure without an
  // outcome still ends as verified. Applied spawn refunds matter only if the player lacks a paid
  // spawn, as the last two rows show.
  test.each([
    ["verified", { matchId, status: "completed" }, false],
    ["refunded_void", { matchId, status: "completed", outcome: "refunded_void" }, false],
    ["refunded_void", { matchId, status: "failed", outcome: "refunded_void" }, false],
    ["verified", { matchId, status: "failed" }, false],
    ["verified", { matchId, status: "completed", spawnRefundsAppliedAt }, false],
    ["spawn_refunded", { matchId, status: "completed", spawnRefundsAppliedAt }, true],
  ])("is %s if the service answers %j", async (status, answer, lacksPaidSpawn) => {
    // The answers are used in order and the last one repeats. The error and "processing" both
    // leave the result pending, and the third answer settles it. Exactly three requests prove that
    // polling then stops, although another 20 seconds pass.
    services.on(path, errorResponse(500), processing, answer);
    const verification = await begin(lacksPaidSpawn);
    await pass(5900);
    expect(verification.status).toBe("pending");
    await pass(20_000);
    expect(verification.status).toBe(status);
    expect(services.requestsTo(path)).toHaveLength(3);
  });

  test("is verified if the service never finishes", async () => {
    services.on(path, processing);
    const verification = await begin();
    // The times fit one request every two seconds, the first after two: the tenth falls at 20
    // seconds, between the two checks, and ends the wait.
    await pass(19_900);
    expect(verification.status).toBe("pending");
    await pass(200);
    expect(verification.status).toBe("verified");
    expect(services.requestsTo(path)).toHaveLength(10);
  });

  test("follows the game server's message if it comes before the service's answer", async () => {
    services.on(path, processing);
    const verification = await begin();
    // A rejection without a match status decides nothing. With refunded_void it settles the
    // result, and a later confirmation still replaces that. The first message arrives before any
    // request is due, so the service is never asked.
    verification.acknowledge(ack("rejected"));
    expect(verification.status).toBe("pending");
    verification.acknowledge(ack("rejected", "refunded_void"));
    expect(verification.status).toBe("refunded_void");
    verification.acknowledge(ack("confirmed"));
    await pass(30_000);
    expect(verification.status).toBe("verified");
    expect(services.requestsTo(path)).toHaveLength(0);
  });
});

test("the wallet shows a prize as soon as it is paid, even if the winner has left the match", async () => {
  const matchId = "game0001";
  const answers = ["processing", "completed"].map((status) => ({ matchId, status }));
  services.on("/wallet/match-completion-status", errorResponse(500), ...answers);
  const refresh = vi.fn();
  document.addEventListener("wallet-refresh-requested", refresh);
  const { expectPrize, followPrize } = await import("./prizes");

  // Nothing is stored yet, so this returns without a request or an event.
  await followPrize();
  expectPrize(matchId);
  // Not awaited, because it can finish only once the fake clock moves. It asks at 0, 5 and 10
  // seconds and gets an error, "processing" and "completed", so the refresh falls between 9.9 and
  // 10.1 seconds.
  void followPrize();
  await pass(9900);
  expect(refresh).not.toHaveBeenCalled();
  await pass(200);
  expect(refresh).toHaveBeenCalledOnce();
  await followPrize();
  expect(refresh).toHaveBeenCalledOnce();

  // The player wins another match before the first one is verified.
  expectPrize(matchId);
  // followPrize reads the stored id before its first await, so this run follows the first match
  // even though the next line replaces the id. At its end it finds a different id and leaves it
  // for the next run. That makes three refreshes: one from before and one from each of these two
  // runs.
  const settled = followPrize();
  expectPrize("game0002");
  await settled;
  await followPrize();
  expect(refresh).toHaveBeenCalledTimes(3);
});

describe("a rematch", () => {
  const path = "/duels/rematch/game0001";
  const onStarting = vi.fn();
  const begin = async () => {
    const { Rematch } = await import("./Rematch");
    return new Rematch("game0001", vi.fn(), onStarting);
  };
  const cancels = () => services.requestsTo(path).filter(({ method }) => method === "DELETE");

  beforeEach(() => {
    services.on("/duels/rematch", { status: "waiting" }).on(path, { status: "idle" });
    onStarting.mockClear();
  });

  test("begins when both players have asked for it", async () => {
    const rematch = await begin();
    // A launch has no effect until this player has asked for a rematch.
    rematch.receiveLaunch({ gameId: "game0002" });
    expect(pollGameAndJoin).not.toHaveBeenCalled();
    rematch.request();
    // The second press comes while the first request is still under way and must not send another.
    rematch.request();
    await pass(0);
    expect(services.requestsTo("/duels/rematch")).toHaveLength(1);
    expect(rematch.state).toBe("waiting");
    rematch.receiveLaunch({ gameId: "game0002", challengeId: 5, deploymentSlot: "green" });
    expect(onStarting).toHaveBeenCalledOnce();
    // The launch has challengeId 5, but it must not be passed on. toHaveBeenCalledWith treats an
    // undefined property like a missing one, so either form matches.
    const options = { challengeId: undefined, deploymentSlot: "green" };
    expect(pollGameAndJoin).toHaveBeenCalledWith("game0002", "challenge-duel", options);
  });

  test("begins even if the player's first request has expired", async () => {
    const rematch = await begin();
    rematch.request();
    await pass(0);
    // The opponent's waiting status makes a new request possible although this player's state was
    // already waiting. Once the match is starting, the same status must no longer change the
    // state.
    rematch.receiveOpponentStatus("waiting");
    services.on("/duels/rematch", { status: "starting", gameId: "game0002" });
    rematch.request();
    await pass(0);
    expect(pollGameAndJoin.mock.lastCall?.[0]).toBe("game0002");
    rematch.receiveOpponentStatus("waiting");
    expect(rematch.state).toBe("starting");
  });

  test("can be requested again once the service has forgotten the first request", async () => {
    // The first check finds the request still waiting at the service, so the state holds at 15
    // seconds. The second finds it idle, which frees the button by 25 seconds.
    services.on(path, { status: "waiting" }, { status: "idle" });
    const rematch = await begin();
    rematch.request();
    await pass(15_000);
    expect(rematch.state).toBe("waiting");
    await pass(10_000);
    expect(rematch.state).toBe("idle");

    // The message that starts the match gets lost.
    services.on(path, { status: "starting", gameId: "game0002" });
    rematch.request();
    await pass(15_000);
    expect(pollGameAndJoin.mock.lastCall?.[0]).toBe("game0002");
  });

  test("cancels the player's request when the player leaves, even before the answer", async () => {
    const rematch = await begin();
    rematch.request();
    await pass(0);
    await rematch.withdraw();
    expect(cancels()).toHaveLength(1);
    // No time passes between request and withdraw here, so the cancellation has to be sent
    // although the answer is still outstanding. The third withdraw has nothing to cancel and adds
    // no DELETE.
    rematch.request();
    await rematch.withdraw();
    expect(cancels()).toHaveLength(2);
    await rematch.withdraw();
    expect(cancels()).toHaveLength(2);
    expect(rematch.state).toBe("idle");
  });

  test("asks for the id of the new match if the answer has none, but not forever", async () => {
    services.on("/duels/rematch", { status: "starting" });
    services.on(path, { status: "starting" }, { status: "starting", gameId: "game0002" });
    const rematch = await begin();
    rematch.request();
    await pass(1500);
    expect(pollGameAndJoin.mock.lastCall?.[0]).toBe("game0002");

    // From now on the service never names a match. The rematch keeps asking, is still starting
    // after 29 seconds and has given up by 32. The single join at the end is the one from the
    // first half.
    services.on(path, { status: "starting" });
    const other = await begin();
    other.request();
    await pass(29_000);
    expect(other.state).toBe("starting");
    await pass(3000);
    expect(other.state).toBe("idle");
    expect(pollGameAndJoin).toHaveBeenCalledOnce();
  });
});
