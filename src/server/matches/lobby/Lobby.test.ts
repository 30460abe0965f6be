/*
 * Follows lobbies from the first join to the start of the match: who keeps a seat, who counts as
 * host, what a restart preserves, and where seats, guests and open matches are limited. Clients
 * join a test server over real connections, while the tests of large numbers also add seats or
 * enter matches directly on the server's objects. Client ids are compared in order of joining, so
 * an equal list shows that players kept their seats. Each test shortens or stretches just the
 * times that matter to it, so that nothing else ends a lobby first.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { Pot } from "../../coins/Pot";
import { openTestServer, restart } from "../../testing/openTestServer";
import { quickTimes } from "../../testing/quickTimes";
import { Rival } from "../../testing/Rival";
import { TestClient } from "../../testing/TestClient";
import type { Match } from "../Match";
import type { MatchTimes } from "../MatchTimes";
import type { Connection } from "../seats/Connection";
import { Lobby } from "./Lobby";
import { firstPrivateConfig } from "./privateConfig";

test("a player who has paid and reconnects during the start takes part in the match", async () => {
  const { backend, origin } = await openTestServer(
    {},
    { matchTimes: { ...quickTimes, lobby: 300 } },
  );
  const [{ gameID }] = backend.matches;
  const [player, otherPlayer] = ["Red Fox", "Blue Fox"].map((name) => new TestClient(origin, name));
  for (const client of [player, otherPlayer]) {
    await client.signIn();
    await client.join(gameID);
  }
  // The client loses its connection here, and joins again below while the lobby is about to start.
  player.drop();

  // Passes calls through and only records them, so that the payment below can wait for the lobby
  // to close.
  const closing = vi.spyOn(Lobby.prototype, "close");
  // Set up after both players have paid, so that it meets the payment of the returning player.
  // This payment ends only after the lobby has closed, which puts the join right into the start.
  // It takes no coins.
  const paying = vi.spyOn(Pot.prototype, "pay").mockImplementationOnce(async () => {
    await vi.waitFor(() => expect(closing).toHaveBeenCalled(), 5000);
    return true;
  });
  // The spies sit on prototypes, so they would also act on the servers of later tests.
  onTestFinished(() => {
    closing.mockRestore();
    paying.mockRestore();
  });
  await player.join(gameID);
  await player.receive("start");
  expect(player.closed).toBeUndefined();
});

/** Opens a private lobby. Its three players have joined one after the other. */
async function gatherFriends(times: Partial<MatchTimes> = {}) {
  const server = await openTestServer({}, { matchTimes: { ...quickTimes, ...times } });
  const gameID = generateID();
  const players = ["Red Fox", "Blue Fox", "Grey Fox"].map(
    (name) => new TestClient(server.origin, name),
  );
  const ids: string[] = [];
  for (const player of players) {
    await player.signIn();
    // The match must exist before anyone can join it. Its creator is also the first to join, and
    // so is the host at `players[0]` and `ids[0]`.
    if (player === players[0]) await player.post("create_game", gameID);
    await player.join(gameID);
    // Each player is seated before the next one joins, so `ids[i]` belongs to `players[i]`.
    ids.push((await player.receive("lobby_identity")).myClientID);
  }
  return { ...server, gameID, players, ids };
}

test("players of a private lobby keep their seats when they reload the page during the start", async () => {
  const { gameID, players, ids } = await gatherFriends({ prestart: 300 });
  const [host, guest] = players;
  await host.post("start_game", gameID);
  await guest.receive("prestart");
  // Leaves between the prestart and the start, when a page that reloads has no connection.
  guest.leave();
  const { gameStartInfo } = await host.receive("start");
  expect(gameStartInfo.players.map(({ clientID }) => clientID)).toEqual(ids);
  await guest.join(gameID);
  await guest.receive("start");
});

test("a player whom the host has kicked cannot join the lobby again", async () => {
  const { gameID, players, ids } = await gatherFriends();
  const [host, guest] = players;
  host.order({ type: "kick_player", target: ids[1] });
  const kicked = { code: 1002, reason: "player_not_in_game" };
  // The close has the same code and reason as the later attempt to join, so the page is told the
  // same both times.
  expect(await guest.receiveClose()).toEqual(kicked);
  await guest.join(gameID);
  expect(await guest.receiveClose()).toEqual(kicked);
});

test("the player who has waited longest can start the match while its creator is away", async () => {
  const { gameID, players, ids } = await gatherFriends();
  const [host, guest, third] = players;
  // The third player stays throughout and sees each change of host. Old snapshots are removed
  // first, since one of them may already name the expected host.
  const waitForHost = async (id: string) => {
    third.messages.length = 0;
    await third.receive("lobby_snapshot", ({ lobby }) => lobby.lobbyCreatorClientID === id);
  };
  host.leave();
  await waitForHost(ids[1]);
  await host.join(gameID);
  await waitForHost(ids[0]);
  // As soon as the creator is back, the right to start returns to the creator, and the guest is
  // refused.
  expect(await guest.post("start_game", gameID)).toBe(403);
  host.leave();
  await waitForHost(ids[1]);
  // The third player joined after the guest, so the right does not pass to just anyone who is
  // present.
  expect(await third.post("start_game", gameID)).toBe(403);
  expect(await guest.post("start_game", gameID)).toBe(200);
  await third.receive("start");
});

test("a lobby is the same after a restart, except for a host who does not return", async () => {
  const { folder, origin, port, close, gameID, players, ids } = await gatherFriends();
  const [host, guest, third] = players;
  host.order({ type: "kick_player", target: ids[2] });
  await third.receiveClose();
  await close();

  await restart(folder, { port });
  // The seat was lost before the restart. The refusal shows that the kick itself was stored.
  await third.join(gameID);
  expect(await third.receiveClose()).toMatchObject({ reason: "player_not_in_game" });
  guest.messages.length = 0;
  await guest.join(gameID);
  // The host has not come back, so the guest is now named as the creator and may start the match.
  await guest.receive("lobby_snapshot", ({ lobby }) => lobby.lobbyCreatorClientID === ids[1]);
  expect(await guest.post("start_game", gameID)).toBe(200);
  const { gameStartInfo } = await guest.receive("start");
  // The absent host still takes part in the match: only the kicked player is missing from the
  // list.
  expect(gameStartInfo.players.map(({ clientID }) => clientID)).toEqual(ids.slice(0, 2));
  await third.join(gameID);
  // Someone who was kicked is not told that the match has begun. A newcomer is, as the next lines
  // show, and both are turned away.
  expect(third.messages).not.toContainEqual({ type: "error", error: "match-begun" });
  const late = new TestClient(origin, "Late Fox");
  await late.signIn();
  await late.join(gameID);
  expect(late.messages).toEqual([{ type: "error", error: "match-begun" }]);
  expect(await late.receiveClose()).toMatchObject({ reason: "player_not_in_game" });
});

test("a match that was about to start before a restart starts after it", async () => {
  // The prestart lasts a second, which leaves time to close the server before the match begins.
  const { folder, port, close, gameID, players, ids } = await gatherFriends({ prestart: 1000 });
  await players[0].post("start_game", gameID);
  await players[2].receive("prestart");
  await close();
  await restart(folder, { port });
  for (const player of players) await player.join(gameID);
  const { gameStartInfo } = await players[2].receive("start");
  expect(gameStartInfo.players.map(({ clientID }) => clientID)).toEqual(ids);
});

test("the host can kick a player who has lost the connection", async () => {
  const { backend, gameID, players, ids } = await gatherFriends({ absence: 30_000 });
  const [host, guest] = players;
  const seats = backend.matches.find(gameID)?.seats;
  guest.drop();
  // The player is no longer connected but still holds the seat, since an absence may last 30 s
  // here. When the seat is gone soon after, it is the kick that has removed it.
  await expect.poll(() => seats?.countConnected()).toBe(2);
  host.order({ type: "kick_player", target: ids[1] });
  await expect.poll(() => seats?.present()).toHaveLength(2);
});

test("the number of seats in a private lobby is limited", async () => {
  const { backend, gameID, players } = await gatherFriends({ absence: 30_000 });
  const seats = backend.matches.find(gameID)?.seats;
  const [, , last] = players;
  last.leave();
  // The host and the guest remain, and 118 more make 120. The added players have no connection,
  // but count as present during the long absence time.
  for (let i = 2; i < 120; i++) seats?.add({ persistentId: `${i}`, username: "Fox" }, false);
  // The last player's leaving reaches the server over the socket, so the number may take a moment
  // to settle.
  await expect.poll(() => seats?.present().length).toBe(120);
  await last.join(gameID);
  await last.receive("error", ({ error }) => error === "full-lobby");

  for (let i = 0; i < 500; i++) seats?.add({ persistentId: `gone ${i}`, username: "Fox" }, false);
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());
  // 1e9 ms are more than 11 days, far beyond the 30 s after which a player counts as absent.
  vi.advanceTimersByTime(1e9);
  seats?.add({ persistentId: "new", username: "Fox" }, false);
  // Counts all seats still kept, not just those of present players. More than 600 were asked for,
  // so seats of players long gone must have been dropped.
  expect([...(seats ?? [])].length).toBeLessThan(250);
});

test("a lobby with an entry fee admits ten guests of one IP address, and any number of accounts", async () => {
  const server = await openTestServer({}, { matchTimes: { ...quickTimes, lobby: 30_000 } });
  const [{ gameID }] = server.backend.matches;
  const guests = Array.from({ length: 11 }, (_, i) => new TestClient(server.origin, `Fox ${i}`));
  for (const guest of guests) {
    await guest.signIn();
    await guest.join(gameID);
  }
  const answers = guests.map(({ messages: [first] }) => first);
  // Takes the eleventh answer off the list, so that the ten admitted guests remain for the loop
  // and for the comparison at the end.
  expect(answers.pop()).toEqual({ type: "error", error: "ip-limit" });
  for (const answer of answers) expect(answer.type).toBe("lobby_identity");
  const { client } = await Rival.join(server, "Red Fox");
  await client.join(gameID);
  expect(client.messages[0].type).toBe("lobby_identity");

  // Those who have paid keep their places, also when others are back sooner after a restart.
  await server.close();
  await restart(server.folder, { port: server.port });
  // Reverses the list itself. The guest who was refused now comes first, and would get a place if
  // places went to whoever is back soonest.
  for (const guest of guests.reverse()) {
    guest.messages.length = 0;
    await guest.join(gameID);
  }
  const types = guests.map(({ messages: [first] }) => first.type);
  // The list is still reversed, so the refused guest's error comes first, before the ten who had
  // paid.
  expect(types).toEqual(["error", ...answers.map(() => "lobby_identity")]);
});

test("the limit of guests in a lobby with an entry fee counts the address that has taken a seat", async () => {
  const matchTimes = { ...quickTimes, lobby: 60_000, absence: 60_000 };
  const { backend } = await openTestServer({}, { matchTimes });
  const match = await backend.matches.open({ config: { ...firstPrivateConfig, entryFee: 10 } });
  /** The same 30 guests join from this address. Returns how many players the lobby has then. */
  const join = async (owner: string, { hasLeft = false, name = "guest" } = {}) => {
    for (let i = 0; i < 30; i++) {
      // Stands in for a real connection with no more than these members, so that the owner's
      // address can be chosen freely.
      const connection = { isOpen: true, isBehind: false, send() {}, sendFrame() {}, close() {} };
      const socket = connection as unknown as Connection;
      const entrant = { persistentId: `${name} ${i}`, username: "Fox", owner };
      const seat = await match.enter(entrant, socket);
      // A guest who was refused has no seat to leave.
      if (seat && hasLeft) match.leave(seat, socket, true);
    }
    return match.seats.present().length;
  };
  await join("1.1.1.1", { hasLeft: true });
  // These are the same 30 players as before, now from another address, and ten of them get in.
  expect(await join("2.2.2.2")).toBe(10);
  expect(await join("1.1.1.1")).toBe(10);
  // Other homes of the same region have room, too.
  expect(await join("2001:db8:0:100", { name: "home" })).toBe(20);
  // The two homes differ in the last group of their address, so each has ten places of its own:
  // 10, then 20, then 30 players.
  expect(await join("2001:db8:0:200", { name: "neighbour" })).toBe(30);
});

test("a lone player who reloads the page does not wait for the whole countdown again", async () => {
  const matchTimes = { ...quickTimes, lobby: 60_000, hostReturn: 60_000 };
  const { backend, origin } = await openTestServer({}, { matchTimes });
  const [match] = backend.matches;
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(match.gameID);
  const { startsAt = 0 } = match.publicInfo() ?? {};
  // Of the 60 s, 20 s are left. An empty lobby normally renews its countdown below half, here 30
  // s, but not while a player may return: then only when the start is more than 5 s overdue.
  vi.useFakeTimers({ toFake: ["Date"], now: startsAt - 20_000 });
  onTestFinished(() => void vi.useRealTimers());
  player.leave();
  await vi.waitFor(() => expect(match.publicInfo()?.numClients).toBe(0));
  // Updates the match while the lobby is empty, the moment at which the start could be postponed.
  match.update();
  await player.join(match.gameID);
  expect(match.publicInfo()?.startsAt).toBe(startsAt);
});

test("a match starts only with a player, and returns the fees of players who stay away", async () => {
  const { backend, origin } = await openTestServer(
    {},
    { matchTimes: { ...quickTimes, lobby: 300, absence: 1000 } },
  );
  const [match] = backend.matches;
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(match.gameID);
  expect(await player.balance()).toBeLessThan(100);
  await player.receive("prestart");
  player.leave();
  // The player left during the prestart. The fee comes back after the absence time, and the match
  // has not begun without anyone.
  await expect.poll(() => player.balance(), { timeout: 5000 }).toBe(100);
  expect(match.play).toBeUndefined();
  await player.join(match.gameID);
  // The same match is still open, so a player who comes back later can start it after all.
  await player.receive("start");
});

test("a private lobby that never started leaves nothing behind", async () => {
  const { backend, gameID, players } = await gatherFriends({ emptiness: 100 });
  const { database, matches } = backend;
  for (const player of players) player.leave();
  await expect.poll(() => matches.knows(gameID), { timeout: 5000 }).toBe(false);
  // The table's name is also given to `expect`, so that a failure tells which table still has
  // rows.
  for (const table of ["gameRecords", "archiveShares", "wallets", "pots"] as const) {
    expect(await database.selectFrom(table).selectAll().execute(), table).toEqual([]);
  }
});

test("only the owner of too many matches without players loses matches, the latest first", async () => {
  // The huge times keep matches from closing because they are empty, so the limit is the only
  // reason left.
  const { backend, gameID } = await gatherFriends({ emptiness: 1e9, absence: 1e9 });
  const { matches } = backend;
  vi.useFakeTimers({ toFake: ["performance", "Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const open = async (archiveOwner: string) => {
    // A second between openings gives each match its own time, so that it is clear which is the
    // latest.
    vi.advanceTimersByTime(1000);
    return matches.open({ archiveOwner, creatorId: "fox", config: firstPrivateConfig });
  };
  const lobbies: Match[] = [];
  for (let i = 0; i < 300; i++) lobbies.push(await open("2001:db8:0:200"));
  const neighbour = await open("2001:db8:0:100");
  // This one's player may be reloading the page.
  lobbies[299].seats.add({ persistentId: "fox", username: "Fox" }, true);
  for (let i = 0; i < 2; i++) lobbies.push(await open("2001:db8:0:200"));
  const closed = lobbies.flatMap(({ isOver }, index) => (isOver ? [index] : []));
  // The first extra match closes number 298, the latest without a player, since 299 has one. The
  // second extra match closes number 300, the first extra one.
  expect(closed).toEqual([298, 300]);
  // Neither the match of the other address nor the one of the friends is touched, though both are
  // without an excess of their own.
  expect([neighbour.isOver, matches.find(gameID)?.isOver]).toEqual([false, false]);
});
