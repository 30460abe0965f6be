import { AudioOutput } from "./AudioOutput";
import type { AudioPlayer, Sound, SoundOptions } from "./AudioPlayer";
import { BufferedSound } from "./BufferedSound";
import { StreamedSound } from "./StreamedSound";

/** Lets the page react to the press before the output is opened. */
const OPENING_DELAY_MS = 500;

export class WebAudioPlayer implements AudioPlayer {
  private opened?: AudioOutput;
  private isMuted = false;

  constructor() {
    if (typeof document === "undefined") return;
    // Opening the output blocks the page for a moment, which would be visible when a match begins.
    const openSoon = () => void setTimeout(() => this.output, OPENING_DELAY_MS);
    document.addEventListener("pointerup", openSoon, { capture: true, once: true });
  }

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
