/** What the game needs of the browser's audio. */
export interface AudioPlayer {
  /** False until the player has touched the page. Earlier sounds would all start at that moment. */
  readonly isAudible: boolean;
  createSound(options: SoundOptions): Sound;
  setMuted(muted: boolean): void;
  /** Continues after the system has interrupted the audio. */
  resume(): void;
}

export interface SoundOptions {
  url: string;
  /** From 0 to 1. */
  volume: number;
  /** Loops after whole seconds, to leave out the silence that the file format adds. */
  loop?: boolean;
  /** Plays the file while it loads. This saves memory, but it starts later and loops with a gap. */
  streamed?: boolean;
  /** Called when the file can't be loaded or played. The next voice tries again. */
  onError: (reason: string) => void;
}

/** One file, which any number of voices may play at once. */
export interface Sound {
  /** `onEnd` is called once and asynchronously, when the voice ends, fails or is stopped. */
  play(onEnd: () => void): Voice;
  setVolume(volume: number): void;
  /** Stops all voices. */
  stop(): void;
}

export interface Voice {
  stop(): void;
}
