/*
 * Walks one player through the tutorial routes on each of the listed databases: refused without a
 * token, then as a guest, then signed in. The steps build on each other, because the row completed
 * as a guest is what the last checks rely on.
 */
import { describe, expect, test } from "vitest";
import { ServerTutorialStateSchema } from "../../../protocol/services/tutorialState";
import { databases } from "../../testing/databases";
import { openPhoneServer, TestPlayer } from "../../testing/TestPlayer";

const path = "/client-state/me/tutorial/core_v1";

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("a finished tutorial stays finished, also after signing in", async () => {
    const player = new TestPlayer(await openPhoneServer({}, {}, serverOptions()), "+989120000000");
    expect((await player.ask(path)).status).toBe(401);
    await player.playAsGuest();
    const read = async () => ServerTutorialStateSchema.parse((await player.ask(path)).body);
    // Returns the parsed state for a 200 and the bare status code otherwise, so that refused and
    // accepted saves can be checked in the same way.
    const save = async (status: string, currentStep: number) => {
      const reply = await player.ask(path, "PATCH", { status, currentStep });
      return reply.status === 200 ? ServerTutorialStateSchema.parse(reply.body) : reply.status;
    };

    expect(await read()).toMatchObject({ status: "none", acknowledged: false });
    // "none" describes a missing row and cannot be saved.
    expect(await save("none", 0)).toBe(400);
    await save("started", 1);
    expect(await save("started", 3)).toMatchObject({ status: "started", currentStep: 3 });
    const done = { status: "completed", currentStep: 6, acknowledged: true };
    expect(await save("completed", 6)).toMatchObject(done);
    // The late save is answered with success, but the reply shows the stored step 6 and not the 4
    // that was sent.
    expect(await save("started", 4)).toMatchObject(done);

    await player.signIn();
    expect(await read()).toMatchObject(done);
    expect(await save("started", 0)).toMatchObject(done);
  });
});
