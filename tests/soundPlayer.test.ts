import { expect, it } from "vitest";
import { SoundEffect } from "../src/client/hud/audio/soundEffects";
import { describeInBrowser } from "./browser";

describeInBrowser("a browser's loudspeaker", "tests/pages/sounds.html", ({ openPage }) => {
  it("plays an effect to its end, and gives up on a missing file", async () => {
    const page = await openPage("");
    await page.waitForFunction(() => globalThis.sounds);
    await page.route("**/betrayal-alert.mp3*", (route) => route.fulfill({ status: 404 }));

    /** How long it sounds, in milliseconds; null where it is refused. */
    const play = (effect: SoundEffect) =>
      page.evaluate(
        (id) =>
          new Promise<number | null>((resolve) => {
            const start = performance.now();
            const onComplete = () => resolve(performance.now() - start);
            if (!globalThis.sounds.playSoundEffect(id, { onComplete })) resolve(null);
          }),
        effect,
      );
    expect(await play(SoundEffect.AllianceAccepted)).toBeGreaterThan(390);
    expect(await play(SoundEffect.BetrayalAlert)).not.toBeNull();
    expect(await play(SoundEffect.BetrayalAlert)).toBeNull();
  });
});
