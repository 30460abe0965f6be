import { expect, onTestFinished, test, vi } from "vitest";
import { Pot } from "../../coins/Pot";
import { openTestServer } from "../../testing/openTestServer";
import { quickTimes } from "../../testing/quickTimes";
import { TestClient } from "../../testing/TestClient";
import { Lobby } from "./Lobby";

test("a player who has paid and comes back in the moment of the start plays", async () => {
  const { backend, origin } = await openTestServer(
    {},
    { matchTimes: { ...quickTimes, lobby: 300 } },
  );
  const [{ gameID }] = backend.matches;
  const [player, other] = ["Red Fox", "Blue Fox"].map((name) => new TestClient(origin, name));
  for (const one of [player, other]) {
    await one.signIn();
    await one.join(gameID);
  }
  player.drop();

  const closing = vi.spyOn(Lobby.prototype, "close");
  const paying = vi.spyOn(Pot.prototype, "pay").mockImplementationOnce(async () => {
    await vi.waitFor(() => expect(closing).toHaveBeenCalled(), 5000);
    return true;
  });
  onTestFinished(() => {
    closing.mockRestore();
    paying.mockRestore();
  });
  await player.join(gameID);
  await player.hear("start");
  expect(player.closed).toBeUndefined();
});

test("friends can be invited again, and keep their places when they reload into the start", async () => {
  const { origin } = await openTestServer({}, { matchTimes: { ...quickTimes, prestart: 300 } });
  const gameID = "friends1";
  const [host, guest] = ["Red Fox", "Blue Fox"].map((name) => new TestClient(origin, name));
  for (const player of [host, guest]) await player.signIn();
  await host.post("create_game", gameID);
  for (const player of [host, guest]) await player.join(gameID);

  const { myClientID: target } = await guest.hear("lobby_identity");
  host.order({ type: "kick_player", target });
  expect(await guest.hearClose()).toEqual({ code: 1002, reason: "player_not_in_game" });
  await guest.join(gameID);

  await host.post("start_game", gameID);
  await guest.hear("prestart");
  guest.leave();
  const { gameStartInfo } = await host.hear("start");
  expect(gameStartInfo.players.map(({ clientID }) => clientID)).toContain(target);
  await guest.join(gameID);
  await guest.hear("start");
});

test("the host can send away a player who has lost the connection", async () => {
  const { backend, origin } = await openTestServer(
    {},
    { matchTimes: { ...quickTimes, absence: 30_000 } },
  );
  const gameID = "friends2";
  const [host, guest] = ["Red Fox", "Blue Fox"].map((name) => new TestClient(origin, name));
  for (const player of [host, guest]) await player.signIn();
  await host.post("create_game", gameID);
  for (const player of [host, guest]) await player.join(gameID);
  const seats = backend.matches.find(gameID)?.seats;
  const { myClientID: target } = await guest.hear("lobby_identity");
  guest.drop();
  await expect.poll(() => seats?.countConnected()).toBe(1);
  host.order({ type: "kick_player", target });
  await expect.poll(() => seats?.present()).toHaveLength(1);
});

test("a match begins when somebody is there, and gives the fee back when nobody comes", async () => {
  const { backend, origin } = await openTestServer(
    {},
    { matchTimes: { ...quickTimes, lobby: 300 } },
  );
  const [match] = backend.matches;
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(match.gameID);
  expect(await player.balance()).toBeLessThan(100);
  await player.hear("prestart");
  player.leave();
  await expect.poll(() => player.balance(), { timeout: 5000 }).toBe(100);
  expect(match.play).toBeUndefined();
  await player.join(match.gameID);
  await player.hear("start");
});
