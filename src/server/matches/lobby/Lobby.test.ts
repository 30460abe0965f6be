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
  const player = new TestClient(origin, "Red Fox");
  await player.signIn();
  await player.join(gameID);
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
