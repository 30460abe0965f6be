/*
 * Checks in a real browser that sound effects report their end and that the looped alarm keeps its
 * rhythm. Network routes replace single sound files with a missing or altered one, and the results
 * come back from the page as numbers.
 */
import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { SoundEffect } from "../src/client/hud/audio/soundEffects";
import { describeInBrowser } from "./browser";

describeInBrowser("the sound player", "tests/pages/sounds.html", ({ openPage }) => {
  it("plays an effect to its end, and gives up on a missing file", async () => {
    const page = await openPage("");
    await page.waitForFunction(() => globalThis.sounds);
    await page.route("**/betrayal-alert.mp3*", (route) => route.fulfill({ status: 404 }));

    /** How long the effect plays, in milliseconds. Null if the player refuses the effect. */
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
    // The first attempt is accepted and still reports an end, although the file is missing. After
    // that the player refuses the effect at once.
    expect(await play(SoundEffect.BetrayalAlert)).not.toBeNull();
    expect(await play(SoundEffect.BetrayalAlert)).toBeNull();
  });

  it("repeats the alarm once a second, also where the browser keeps the silence of the MP3 format", async () => {
    const page = await openPage("");
    await page.waitForFunction(() => globalThis.sounds);
    // Browsers remove the silence only if they know the encoder. So its name is overwritten.
    const file = readFileSync("public/sounds/effects/incoming-bomb.mp3");
    // Both words have four letters, so the bytes after them keep their places.
    file.write("none", file.indexOf("Lavf"));
    await page.route("**/incoming-bomb.mp3*", (route) => route.fulfill({ body: file }));
    const alarm = await page.evaluate(
      (id) =>
        new Promise<{ seconds: number; round: number }>((resolve) => {
          const { start } = AudioBufferSourceNode.prototype;
          // The loop's limits are read at the moment the source starts, so the player must have
          // set them by then.
          AudioBufferSourceNode.prototype.start = function () {
            start.call(this);
            resolve({ seconds: this.buffer?.duration ?? 0, round: this.loopEnd - this.loopStart });
          };
          globalThis.sounds.startOrUpdateLoopedEffect(id, 1);
        }),
      SoundEffect.IncomingBomb,
    );
    // More than a second of sound shows that the silence was really kept. The loop must still last
    // exactly one second.
    expect(alarm.seconds).toBeGreaterThan(1.01);
    expect(alarm.round).toBe(1);
  });
});
