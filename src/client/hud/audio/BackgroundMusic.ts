import type { AudioPlayer, Sound, Voice } from "./player/AudioPlayer";
import { soundAssetUrl } from "./soundEffects";

/** They lie beside the scripts of the page, under names that change with them. */
export const backgroundMusicTracks = [
  new URL("./music/dw4.mp3", import.meta.url).href,
  new URL("./music/duskward.mp3", import.meta.url).href,
  new URL("./music/war.mp3", import.meta.url).href,
];

/**
 * Plays its tracks in turn. Every match begins with the one that the last match ended with.
 * At volume 0 nothing is loaded or played: even silence may stop what a phone's owner listens to.
 */
export class BackgroundMusic {
  private tracks: Sound[] | null = null;
  private currentTrack = 0;
  private voice: Voice | null = null;
  private volume = 0;
  private isWanted = false;

  constructor(private readonly player: AudioPlayer) {}

  play(): void {
    this.isWanted = true;
    if (this.voice || this.volume === 0) return;
    this.tracks ??= this.createTracks();
    if (this.tracks.length === 0) return;
    const voice = this.tracks[this.currentTrack].play(() => {
      // A track that was stopped, or that failed, is not followed by the next one.
      if (this.voice !== voice) return;
      this.voice = null;
      this.playNext();
    });
    this.voice = voice;
  }

  stop(): void {
    this.isWanted = false;
    this.pause();
  }

  /** Until somebody turns the music up. */
  private pause(): void {
    const { voice } = this;
    this.voice = null;
    voice?.stop();
  }

  setVolume(volume: number): void {
    this.volume = volume;
    for (const track of this.tracks ?? []) track.setVolume(volume);
    if (volume === 0) this.pause();
    else if (this.isWanted) this.play();
  }

  private playNext(): void {
    this.currentTrack = (this.currentTrack + 1) % backgroundMusicTracks.length;
    this.play();
  }

  private createTracks(): Sound[] {
    try {
      return backgroundMusicTracks.map((url) =>
        this.player.createSound({
          url: soundAssetUrl(url),
          volume: this.volume,
          streamed: true,
          onError: (reason) => {
            this.pause();
            console.warn("[SoundManager] playBackgroundMusic failed:", reason);
          },
        }),
      );
    } catch (error) {
      console.warn("[SoundManager] Failed to initialize music:", error);
      return [];
    }
  }
}
