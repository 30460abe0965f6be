/** Quick, but not so quick that one hears a click. */
const FADE_SECONDS = 0.015;

/** What a browser takes for a sign that somebody is there. */
const gestures = ["pointerdown", "pointerup", "keydown"] as const;

/** The way to the loudspeaker, open as long as the page. */
export class AudioOutput {
  readonly context = new AudioContext();
  private readonly master = this.context.createGain();
  private waiting: (() => void)[] = [];

  constructor(isMuted: boolean) {
    this.master.gain.value = isMuted ? 0 : 1;
    // Several explosions and the music together would be too loud for any loudspeaker.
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

  /** A volume control of its own for whatever is connected. */
  open(source: AudioNode, volume: number): GainNode {
    const gain = new GainNode(this.context, { gain: volume });
    source.connect(gain).connect(this.master);
    return gain;
  }

  /** Gives back when the new volume is reached. */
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

  /** Some browsers start a stream only in the very moment of a gesture. */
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
