/*
 * Plays one file through Web Audio from a single decoded buffer that its voices share. The first
 * voice starts the load, and those that arrive meanwhile wait in the same set. A voice leaves
 * through `end`, whether it finishes, is stopped, comes too late or loses its file.
 */
import { fetchStaticAsset } from "../../../foundation/staticAssets";
import type { AudioOutput } from "./AudioOutput";
import type { Sound, SoundOptions, Voice } from "./AudioPlayer";

/** A sound that would start later than this no longer fits what the player sees. */
const MAX_START_DELAY_MS = 700;

interface BufferedVoice {
  startedAt: number;
  onEnd: () => void;
  /** Undefined while the file loads. */
  playing?: { source: AudioBufferSourceNode; gain: GainNode };
}

/** A sound that is decoded only once, so that it starts without delay and loops without a gap. */
export class BufferedSound implements Sound {
  private readonly voices = new Set<BufferedVoice>();
  private buffer?: AudioBuffer;
  private isLoading = false;
  private volume: number;

  constructor(
    private readonly output: AudioOutput,
    private readonly options: SoundOptions,
  ) {
    this.volume = options.volume;
  }

  play(onEnd: () => void): Voice {
    const voice: BufferedVoice = { startedAt: performance.now(), onEnd };
    this.voices.add(voice);
    if (this.buffer) this.start(voice, this.buffer);
    else void this.load();
    return { stop: () => this.end(voice) };
  }

  setVolume(volume: number): void {
    this.volume = volume;
    for (const { playing } of this.voices) if (playing) this.output.fade(playing.gain, volume);
  }

  stop(): void {
    for (const voice of this.voices) this.end(voice);
  }

  private async load(): Promise<void> {
    // Voices that join during a load are already in the set, so the running load starts them, too.
    if (this.isLoading) return;
    this.isLoading = true;
    try {
      const reply = await fetchStaticAsset(this.options.url);
      if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
      this.buffer = await this.output.context.decodeAudioData(await reply.arrayBuffer());
    } catch {
      // Ends the waiting voices. The buffer stays undefined, so the next voice loads the file
      // again.
      this.stop();
      this.options.onError("load error");
      return;
    } finally {
      this.isLoading = false;
    }
    for (const voice of this.voices) {
      // If the file arrives 900 ms after `play`, a single effect ends unheard, but a loop still
      // starts, because it lasts until it is stopped.
      const isLate = performance.now() - voice.startedAt > MAX_START_DELAY_MS;
      if (isLate && !this.options.loop) this.end(voice);
      else this.start(voice, this.buffer);
    }
  }

  private start(voice: BufferedVoice, buffer: AudioBuffer): void {
    // A looped file of 2.05 s jumps back at 2 s.
    const source = new AudioBufferSourceNode(this.output.context, {
      buffer,
      loop: this.options.loop,
      loopEnd: Math.round(buffer.duration),
    });
    const gain = this.output.open(source, this.volume);
    voice.playing = { source, gain };
    source.onended = () => {
      gain.disconnect();
      this.end(voice);
    };
    source.start();
  }

  private end(voice: BufferedVoice): void {
    // `onended` comes here again after a stop, and only the first call may report the end.
    if (!this.voices.delete(voice)) return;
    // The source plays on until the fade is over, 0.03 s later.
    voice.playing?.source.stop(this.output.fade(voice.playing.gain, 0));
    queueMicrotask(voice.onEnd);
  }
}
