import { expect, test, vi } from "vitest";
import { generateID } from "../../../protocol/generateID";
import { openTestServer } from "../../testing/openTestServer";
import { TestClient } from "../../testing/TestClient";

test("whoever leaves while asking to come in again is gone, even without answering", async () => {
  const { backend, origin } = await openTestServer();
  const player = new TestClient(origin, "Red Fox");
  const gameID = generateID();
  const said = vi.spyOn(player, "say");
  await player.signIn();
  await player.post("create_game", gameID);
  await player.join(gameID);
  const seats = backend.matches.find(gameID)?.seats;
  expect(seats?.countConnected()).toBe(1);

  player.fallAsleep();
  player.say(said.mock.calls[0][0]);
  player.leave();
  await expect.poll(() => seats?.countConnected(), { timeout: 10_000 }).toBe(0);
});
