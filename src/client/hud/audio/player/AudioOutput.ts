/** A shorter fade would be heard as a click. */
const FADE_SECONDS = 0.015;

/** The events after which browsers allow a page to play audio. */
const gestures = ["pointerdown", "pointerup", "keydown"] as const;

/** Mixes all sounds of the page. Stays open until the page is closed. */
export class AudioOutput {
  readonly context = new AudioContext();
  private readonly master = this.context.createGain();
  private waiting: (() => void)[] = [];

  constructor(isMuted: boolean) {
    this.master.gain.value = isMuted ? 0 : 1;
    // Several explosions together with the music would be distorted without a limiter.
    const limiter = new DynamicsCompressorNode(this.context, {
      threshold: -3,
      knee: 0,
      ratio: 20,
      attack: 0.002,
      release: 0.1,
    });
    this.master.connect(limiter).connect(this.context.destination);
    for (const type of gestures) {
      addEventListener(type, this.handleGesture, { capture: true, passive: true });
    }
  }

  get isRunning(): boolean {
    return this.context.state === "running";
  }

  /** Connects a source, and returns the control of its volume. */
  open(source: AudioNode, volume: number): GainNode {
    const gain = new GainNode(this.context, { gain: volume });
    source.connect(gain).connect(this.master);
    return gain;
  }

  /** Returns the time of the audio context at which the new volume is reached. */
  fade({ gain }: GainNode, volume: number): number {
    const { currentTime } = this.context;
    gain.setTargetAtTime(volume, currentTime, FADE_SECONDS / 3);
    return currentTime + 2 * FADE_SECONDS;
  }

  setMuted(muted: boolean): void {
    this.fade(this.master, muted ? 0 : 1);
  }

  resume(): void {
    if (!this.isRunning) this.context.resume().catch(() => {});
  }

  /** Runs a function during the next gesture. Some browsers only start a stream then. */
  atNextGesture(run: () => void): void {
    this.waiting.push(run);
  }

  private readonly handleGesture = (): void => {
    this.resume();
    const waiting = this.waiting;
    this.waiting = [];
    for (const run of waiting) run();
  };
}
