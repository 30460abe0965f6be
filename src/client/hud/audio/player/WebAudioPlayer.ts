import { AudioOutput } from "./AudioOutput";
import type { AudioPlayer, Sound, SoundOptions } from "./AudioPlayer";
import { BufferedSound } from "./BufferedSound";
import { StreamedSound } from "./StreamedSound";

export class WebAudioPlayer implements AudioPlayer {
  private opened?: AudioOutput;
  private isMuted = false;

  /** Opened by the first sound, for a page without one needs no output. */
  private get output(): AudioOutput {
    this.opened ??= new AudioOutput(this.isMuted);
    return this.opened;
  }

  get isAudible(): boolean {
    return this.output.isRunning;
  }

  createSound(options: SoundOptions): Sound {
    return options.streamed
      ? new StreamedSound(this.output, options)
      : new BufferedSound(this.output, options);
  }

  setMuted(muted: boolean): void {
    this.isMuted = muted;
    this.opened?.setMuted(muted);
  }

  resume(): void {
    this.opened?.resume();
  }
}
