/*
 * Runs a real test server and joins it with test clients, to check who gets a seat in a lobby or
 * match and who is turned away. Most tests compare the first message a client receives with the
 * number of connected seats or with a crowd added directly to another lobby. Where absence
 * matters, only the performance clock is faked, so that sockets and timers go on working.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { firstPrivateConfig } from "../../matches/lobby/privateConfig";
import { openTestServer } from "../../testing/openTestServer";
import { quickTimes } from "../../testing/quickTimes";
import { Rival } from "../../testing/Rival";
import { TestClient } from "../../testing/TestClient";

test("a player who leaves while joining again is gone, even without closing the socket", async () => {
  const { backend, origin } = await openTestServer();
  const player = new TestClient(origin, "Red Fox");
  const gameID = generateID();
  // Records what the client sends, so that its first message can be sent again below as a second
  // join.
  const sent = vi.spyOn(player, "send");
  await player.signIn();
  await player.post("create_game", gameID);
  await player.join(gameID);
  const seats = backend.matches.find(gameID)?.seats;
  expect(seats?.countConnected()).toBe(1);

  player.stopReading();
  player.send(sent.mock.calls[0][0]);
  player.leave();
  // The client never closes its socket, so the server has to notice the departure by itself, which
  // may take a while.
  await expect.poll(() => seats?.countConnected(), { timeout: 10_000 }).toBe(0);
});

test("a page of an older build has to reload before it can join", async () => {
  const { backend, origin } = await openTestServer({}, { gitCommit: "new" });
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  const [lobby] = backend.matches;
  for (const [clientVersion, players] of [
    ["old", 0],
    ["new", 1],
  ] as const) {
    player.clientVersion = clientVersion;
    await player.join(lobby.gameID);
    expect(lobby.seats.countConnected()).toBe(players);
  }
  // The messages of both attempts are kept, so the first one is the answer to the old build.
  expect(player.messages[0]).toMatchObject({ type: "update_required" });
});

test("a name of invisible characters is replaced", async () => {
  const { backend, origin } = await openTestServer();
  // U+3164 is a filler that Unicode counts as a letter. It looks empty, but trimming white space
  // does not remove it.
  const player = new TestClient(origin, "\u3164".repeat(3));
  await player.signIn();
  const [lobby] = backend.matches;
  await player.join(lobby.gameID);
  expect([...lobby.seats].map(({ record }) => record.username)).toEqual(["Anon"]);
});

test("a guest's old token does not spend the coins of the account", async () => {
  const { backend, origin } = await openTestServer();
  const guest = new TestClient(origin, "Red Fox");
  await guest.signIn();
  // The guest signed in before this, so the token is still the one from before the merge.
  await backend.formerGuests.merge(
    guest.persistentId,
    await backend.accounts.create("+989120000000"),
  );
  const lobby = [...backend.matches].find(({ publicGameType }) => publicGameType === "public_10");
  await guest.join(lobby?.gameID ?? "");
  expect(await guest.receiveClose()).toEqual({ code: 1002, reason: "invalid token" });
});

test("guests who fill private lobbies leave room for other players on their IP address", async () => {
  // Longer times keep the lobby open and its players counted until the clock is moved on purpose.
  const matchTimes = { ...quickTimes, lobby: 30_000, absence: 30_000 };
  const server = await openTestServer({}, { matchTimes });
  const { matches } = server.backend;
  const [{ gameID: publicID }] = matches;
  const privateID = generateID();
  const [host, guest] = ["Red Fox", "Blue Fox"].map((name) => new TestClient(server.origin, name));
  for (const player of [host, guest]) await player.signIn();
  await host.post("create_game", privateID);
  await host.join(privateID);
  const crowd = await matches.open({ creatorId: "crowd", config: firstPrivateConfig });
  // These 999 seats and the host's make 1000 for the IP address, so the guest would be the 1001st.
  for (let i = 1; i < 1000; i++) {
    crowd.seats.add({ persistentId: `${i}`, username: "Fox", owner: "127.0.0.1" }, false);
  }

  await guest.join(privateID);
  expect(guest.messages).toEqual([{ type: "error", error: "full-lobby" }]);
  const { client } = await Rival.join(server, "Grey Fox");
  // Each of these still gets in: the host, who already has a seat there, the rival in the same
  // private lobby, and the refused guest in a public one.
  for (const [player, gameID] of [
    [host, privateID],
    [client, privateID],
    [guest, publicID],
  ] as const) {
    // Without this, the first message could be an answer to an earlier attempt.
    player.messages.length = 0;
    await player.join(gameID);
    expect(player.messages[0].type).toBe("lobby_identity");
  }

  // By then, the players who have left a lobby no longer count.
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());
  // A billion milliseconds are more than eleven days, far beyond the 30 seconds of absence set
  // above.
  vi.advanceTimersByTime(1e9);
  guest.messages.length = 0;
  await guest.join(privateID);
  expect(guest.messages[0].type).toBe("lobby_identity");
});

// With 1000 others on the address, a lobby refuses the returning guest but a running match does
// not. At 2000 others, the match refuses as well.
test.each([
  { place: "lobby", others: 1000, answer: "error" },
  { place: "match", others: 1000, answer: "lobby_identity" },
  { place: "match", others: 2000, answer: "error" },
])(
  "a guest who returns to a private $place, beside $others others of the IP address, gets $answer",
  async ({ place, others, answer }) => {
    const { backend, origin } = await openTestServer();
    const guest = new TestClient(origin, "Red Fox");
    const gameID = generateID();
    await guest.signIn();
    await guest.post("create_game", gameID);
    await guest.join(gameID);
    if (place === "match") {
      await guest.post("start_game", gameID);
      await guest.receive("start");
    }
    guest.drop();
    const seats = backend.matches.find(gameID)?.seats;
    // The server has to notice the lost connection before the clock is faked, so that leftAt is
    // not earlier than the departure.
    await expect.poll(() => seats?.countConnected()).toBe(0);
    // The faked clock begins at 0.
    const leftAt = performance.now();
    vi.useFakeTimers({ toFake: ["performance"] });
    onTestFinished(() => void vi.useRealTimers());
    // Advancing by the absence alone could end before the moment the guest left, and the seat
    // would still count.
    vi.advanceTimersByTime(leftAt + quickTimes.absence);
    // The crowd sits in a separate match, so the guest is refused because of the IP address and
    // not because the own match is full.
    const crowd = await backend.matches.open({ creatorId: "crowd", config: firstPrivateConfig });
    for (let i = 0; i < others; i++) {
      crowd.seats.add({ persistentId: `${i}`, username: "Fox", owner: "127.0.0.1" }, false);
    }

    guest.messages.length = 0;
    await guest.rejoin(gameID, 0);
    expect(guest.messages[0].type).toBe(answer);
  },
);
