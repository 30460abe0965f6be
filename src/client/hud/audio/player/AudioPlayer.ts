/** All that the game asks of the browser's audio. */
export interface AudioPlayer {
  /** False until the player has touched the page: what were started now would all sound later. */
  readonly isAudible: boolean;
  createSound(options: SoundOptions): Sound;
  setMuted(muted: boolean): void;
  /** Goes on after the system has taken the loudspeaker away. */
  resume(): void;
}

export interface SoundOptions {
  url: string;
  /** From 0 to 1. */
  volume: number;
  /** Goes round after whole seconds: some browsers keep the silence that the format adds. */
  loop?: boolean;
  /** Plays while it loads and is never held in memory as a whole, but starts late and loops with a gap. */
  streamed?: boolean;
  /** The file cannot be had or played. All its voices have ended, and the next one tries anew. */
  onError: (reason: string) => void;
}

/** One file, which any number of voices may play at once. */
export interface Sound {
  /** `onEnd` is called once, and never at once: when the voice has ended, was stopped or has failed. */
  play(onEnd: () => void): Voice;
  setVolume(volume: number): void;
  /** Stops all voices. */
  stop(): void;
}

export interface Voice {
  stop(): void;
}
