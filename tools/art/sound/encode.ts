import { spawnSync } from "node:child_process";
import { InputError } from "../../commandLine";
import { SAMPLE_RATE, type Signal } from "./synth/signal";

/**
 * Writes an MP3 file with the program `ffmpeg`. The encoder's tag in the first frame tells
 * browsers how much silence the format has added at both ends. Metadata that could differ between
 * two runs or versions is left out.
 */
export function encode(file: string, channels: Signal[], quality: string[]): void {
  const length = channels[0].length;
  const interleaved = new Float32Array(length * channels.length);
  channels.forEach((channel, offset) => {
    for (let i = 0; i < length; i++) interleaved[i * channels.length + offset] = channel[i];
  });
  const input = [
    "-f",
    "f32le",
    "-ar",
    `${SAMPLE_RATE}`,
    "-ac",
    `${channels.length}`,
    "-i",
    "pipe:0",
  ];
  const output = ["-codec:a", "libmp3lame", ...quality, "-write_xing", "1", "-id3v2_version", "0"];
  const plain = ["-map_metadata", "-1", "-fflags", "+bitexact", "-flags:a", "+bitexact"];
  const run = spawnSync(
    "ffmpeg",
    ["-v", "error", "-y", ...input, ...output, ...plain, "-f", "mp3", file],
    { input: Buffer.from(interleaved.buffer) },
  );
  if (run.error) throw new InputError(`The program ffmpeg is needed to write ${file}`);
  if (run.status !== 0) throw new Error(`ffmpeg could not write ${file}: ${run.stderr}`);
}
