/*
 * Renders the collected effects, encodes them as MP3 files and describes them in a manifest. An
 * effect's id decides its file name and its random seed. The files are read back after encoding,
 * because hashes and sizes must describe the encoded bytes, and those hashes then give the version
 * string.
 */
import { createHash } from "node:crypto";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { Random } from "../../../Random";
import { encode } from "../encode";
import { SAMPLE_RATE } from "../synth/signal";
import { actions } from "./actions";
import { alerts } from "./alerts";
import { diplomacy } from "./diplomacy";
import { type Effect, renderEffect } from "./Effect";
import { explosions } from "./explosions";
import { launch } from "./launch";

const effects: Effect[] = [...actions, ...explosions, ...launch, ...alerts, ...diplomacy];
const BITRATE = "160k";
const BYTES_PER_DECODED_SAMPLE = 4;

/** Each effect has its own seed, so that changing one effect does not change the others. */
function seedOf(id: string): number {
  // Uses the first four bytes of the hash as a signed number. Renaming an effect therefore also
  // changes its random details.
  return createHash("sha256").update(id).digest().readInt32LE();
}

export function writeEffects(folder: string): void {
  mkdirSync(folder, { recursive: true });
  const cues = effects.map((effect) => {
    const file = `${effect.id}.mp3`;
    const path = join(folder, file);
    encode(path, [renderEffect(effect, new Random(seedOf(effect.id)))], ["-b:a", BITRATE]);
    const content = readFileSync(path);
    return {
      name: effect.id,
      file,
      sha256: createHash("sha256").update(content).digest("hex"),
      bytes: content.length,
      durationSec: effect.seconds,
      sampleRate: SAMPLE_RATE,
      channels: 1,
    };
  });
  // The sound "ka-ching" is written to the folder but left out of the list and its totals. The
  // version still covers it, because `versionOf` receives the unfiltered cues.
  writeManifest(
    join(folder, "gameplay-sfx-manifest.json"),
    cues.filter((cue) => cue.name !== "ka-ching"),
    versionOf(cues),
  );
}

/** Changes with any sound file. The page adds it to its requests, or browsers use cached files. */
function versionOf(cues: { sha256: string }[]): string {
  // The order counts too, so rearranging `effects` gives a new version even when the files are
  // equal.
  const all = cues.map((cue) => cue.sha256).join();
  return createHash("sha256").update(all).digest("hex").slice(0, 8);
}

function writeManifest(
  path: string,
  cues: { bytes: number; durationSec: number }[],
  cacheBust: string,
): void {
  const seconds = cues.reduce((sum, cue) => sum + cue.durationSec, 0);
  const manifest = {
    generatedBy: "tools/art/sound/make.ts",
    sampleRate: SAMPLE_RATE,
    channels: 1,
    totalBytes: cues.reduce((sum, cue) => sum + cue.bytes, 0),
    decodedEstimateBytes: Math.round(seconds * SAMPLE_RATE) * BYTES_PER_DECODED_SAMPLE,
    cacheBust,
    cues,
  };
  writeFileSync(path, `${JSON.stringify(manifest, null, 2)}\n`);
}
