/*
 * These checks hold the MP3 files of the game to fixed lengths, channels and total sizes. Lengths
 * come from the bytes of the files, by walking through the MPEG frames, so no decoder is needed.
 * The effects must also agree with their JSON manifest, whose version the client adds to the
 * addresses of sounds.
 */
import { createHash } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { describe, expect, it } from "vitest";
import { soundEffectUrl } from "../../src/client/hud/audio/soundEffects";

const root = join(import.meta.dirname, "../..");
const effectsFolder = join(root, "public/sounds/effects");
const musicFolder = join(root, "src/client/hud/audio/music");

/**
 * The keys are both the file names without ".mp3" and the names in the manifest.
 */
const effectSeconds = {
  "ka-ching": 0.5,
  "nuke-impact": 1.05,
  "hydrogen-bomb-impact": 1.35,
  "mirv-impact": 1.15,
  "sam-intercept": 0.42,
  "structure-destroy": 0.7,
  "warship-sink": 1.1,
  "explosion-small": 0.35,
  "attack-start": 0.32,
  "incoming-attack": 0.5,
  "incoming-bomb": 1,
  "bomb-launch": 7,
  "betrayal-alert": 0.85,
  "alliance-request": 0.32,
  "alliance-accepted": 0.4,
  "alliance-broken": 0.45,
};

const SAMPLES_PER_FRAME = 1152;
/**
 * In kbit/s, indexed by the upper four bits of a frame's third byte.
 */
const BITRATES = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];

/**
 * Reads an MPEG 1 layer 3 file at 44,100 Hz frame by frame. The first frame has no sound, but a
 * tag. It says how much silence the encoder added at both ends, which browsers remove again.
 */
function measure(file: Buffer): { seconds: number; channels: number } {
  let frames = 0;
  for (let offset = 0; offset < file.length; frames++) {
    const [sync, version, rates] = file.subarray(offset, offset + 3);
    // Each computed length must lead exactly to the next header, so other data before, between or
    // after the frames is an error. The mask ignores the lowest bit, which only tells whether a
    // checksum follows.
    if (sync !== 0xff || (version & 0xfe) !== 0xfa) throw new Error(`No frame at ${offset}`);
    if ((rates & 0b1100) !== 0) throw new Error("Not at 44,100 Hz");
    const padding = (rates >> 1) & 1;
    // At 128 kbit/s this is 417 bytes, or 418 with padding.
    offset += Math.floor((144_000 * BITRATES[rates >> 4]) / 44_100) + padding;
  }
  const channels = file[3] >> 6 === 3 ? 1 : 2;
  // The tag follows the 4 bytes of the header and the side information, which is shorter in mono,
  // so it starts at byte 21 or 36.
  const tag = 4 + (channels === 1 ? 17 : 32);
  if (!["Xing", "Info"].includes(file.toString("latin1", tag, tag + 4))) {
    throw new Error("The encoder's tag is missing");
  }
  // Three bytes hold two numbers of 12 bits: the samples added at the start and at the end. For
  // example, 0x240451 means 576 and 1105.
  const silence = file.readUIntBE(tag + 141, 3);
  const added = (silence >> 12) + (silence & 0xfff);
  // With 22 frames and 2142 added samples, 21 * 1152 - 2142 = 22,050 samples remain, or 0.5
  // seconds.
  return { seconds: ((frames - 1) * SAMPLES_PER_FRAME - added) / 44_100, channels };
}

function sizeOf(files: Buffer[]): number {
  return files.reduce((sum, file) => sum + file.length, 0);
}

describe("sound effects", () => {
  const files = Object.keys(effectSeconds).map((id) =>
    readFileSync(join(effectsFolder, `${id}.mp3`)),
  );

  it.each(Object.entries(effectSeconds))("%s lasts %f s without added silence", (id, seconds) => {
    const measured = measure(readFileSync(join(effectsFolder, `${id}.mp3`)));
    // Allows a difference of less than half a millisecond, while a single frame lasts about 26.
    expect(measured.seconds).toBeCloseTo(seconds, 3);
    expect(measured.channels).toBe(1);
  });

  it("are smaller than 700 KB together", () => {
    expect(sizeOf(files)).toBeLessThan(700_000);
  });

  it("match their manifest, and pages request its version", () => {
    const manifest = JSON.parse(
      readFileSync(join(effectsFolder, "gameplay-sfx-manifest.json"), "utf8"),
    );
    const cues = Object.entries(effectSeconds)
      .filter(([id]) => id !== "ka-ching")
      .map(([id, seconds]) => {
        const file = readFileSync(join(effectsFolder, `${id}.mp3`));
        return {
          name: id,
          file: `${id}.mp3`,
          sha256: createHash("sha256").update(file).digest("hex"),
          bytes: file.length,
          durationSec: seconds,
          sampleRate: 44_100,
          channels: 1,
        };
      });
    // `arrayContaining` ignores the order but accepts extra entries, so the length is compared
    // too.
    expect(manifest.cues).toHaveLength(cues.length);
    expect(manifest.cues).toEqual(expect.arrayContaining(cues));
    expect(soundEffectUrl("")).toBe(`?v=${manifest.cacheBust}`);
    expect(manifest.totalBytes).toBe(cues.reduce((sum, cue) => sum + cue.bytes, 0));
  });
});

describe("music", () => {
  it("has three stereo tracks of one to three minutes, smaller than 6 MB together", () => {
    const names = readdirSync(musicFolder).filter((name) => name.endsWith(".mp3"));
    // The exact list makes the test fail when a track is added or renamed.
    expect(names.sort()).toEqual(["duskward.mp3", "dw4.mp3", "war.mp3"]);
    const tracks = names.map((name) => readFileSync(join(musicFolder, name)));
    for (const track of tracks) {
      const { seconds, channels } = measure(track);
      expect(channels).toBe(2);
      expect(seconds).toBeGreaterThan(60);
      expect(seconds).toBeLessThan(180);
    }
    expect(sizeOf(tracks)).toBeLessThan(6_000_000);
  });
});
