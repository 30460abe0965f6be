import type { AudioPlayer, Sound, Voice } from "./player/AudioPlayer";
import { soundAssetUrl } from "./soundEffects";

/** The build gives these files names that change with their contents. */
export const backgroundMusicTracks = [
  new URL("./music/dw4.mp3", import.meta.url).href,
  new URL("./music/duskward.mp3", import.meta.url).href,
  new URL("./music/war.mp3", import.meta.url).href,
];

/**
 * Plays several tracks in turn. Each match begins with the last track of the match before.
 * At volume 0 nothing is loaded or played: on a phone, even silence may stop the music of
 * another app.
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
      // After a track that was stopped or has failed, the next one must not start.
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

  /** Stops the track. `setVolume` starts it again while the music is wanted. */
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
