import type { RemoteParticipant, RemoteTrack, Room } from "livekit-client";
import type { VoiceTokenGrant } from "./voiceRequests";

/** The room in which the members of a team hear each other. */
export class VoiceRoom {
  /** Who speaks now, apart from the player. */
  activeSpeakers: readonly string[] = [];
  /** Whether the microphone is on, or about to be. */
  transmitting = false;
  private wantsToTalk = false;
  private isSwitching = false;
  /** The tracks that have a place on the page. */
  private readonly playing = new Set<RemoteTrack>();

  private constructor(
    private readonly room: Room,
    private readonly mutedPeers: ReadonlySet<string>,
    private readonly onChange: () => void,
  ) {}

  /** Nothing stays joined when it fails. The set of muted players stays the caller's. */
  static async join(
    { url, token, iceServers }: VoiceTokenGrant,
    mutedPeers: ReadonlySet<string>,
    onChange: () => void,
  ): Promise<VoiceRoom> {
    // Few matches have voice, and it is a lot of code.
    const { Room, RoomEvent } = await import("livekit-client");
    const room = new Room({
      adaptiveStream: true,
      dynacast: true,
      // The browser shows that nobody listens between two words of the player.
      publishDefaults: { stopMicTrackOnMute: true },
    });
    const voice = new VoiceRoom(room, mutedPeers, onChange);
    room
      .on(RoomEvent.ActiveSpeakersChanged, (speakers) => {
        const { identity: me } = room.localParticipant;
        voice.setSpeakers(speakers.map(({ identity }) => identity).filter((id) => id !== me));
      })
      .on(RoomEvent.ParticipantConnected, (participant) => voice.attach(participant))
      .on(RoomEvent.TrackSubscribed, (_track, _publication, participant) => {
        voice.attach(participant);
        void voice.ensurePlayback();
      })
      .on(RoomEvent.TrackUnsubscribed, (track) => voice.detach(track))
      .on(RoomEvent.AudioPlaybackStatusChanged, () => {
        if (!room.canPlaybackAudio) void voice.ensurePlayback();
      })
      .on(RoomEvent.Disconnected, () => {
        voice.transmitting = voice.wantsToTalk = false;
        voice.setSpeakers([]);
      });
    try {
      const rtcConfig = iceServers && { iceServers };
      await room.connect(url, token, { autoSubscribe: true, rtcConfig });
      await room.localParticipant.setMicrophoneEnabled(false);
      await voice.ensurePlayback();
      return voice;
    } catch (error) {
      await voice.leave();
      throw error;
    }
  }

  isConnected(): boolean {
    // The value of the library's enumeration, which is not loaded before it is needed.
    return (this.room.state as string) === "connected";
  }

  /** The last word counts, also one that comes while the microphone is still being switched. */
  async setTransmitting(on: boolean): Promise<void> {
    this.wantsToTalk = on;
    if (this.isSwitching) return;
    this.isSwitching = true;
    try {
      while (this.transmitting !== this.wantsToTalk) {
        this.transmitting = this.wantsToTalk;
        if (this.transmitting) await this.ensurePlayback();
        await this.room.localParticipant.setMicrophoneEnabled(this.transmitting);
        this.onChange();
      }
    } catch (error) {
      this.transmitting = this.wantsToTalk = false;
      await this.silence();
      throw error;
    } finally {
      this.isSwitching = false;
    }
  }

  /** Rather no voice at all than a player who is overheard. */
  private async silence(): Promise<void> {
    try {
      await this.room.localParticipant.setMicrophoneEnabled(false);
    } catch {
      await this.leave();
    }
  }

  /** After a change of the set of muted players. */
  applyMuting(identity: string): void {
    const participant = this.room.remoteParticipants.get(identity);
    if (participant) this.attach(participant);
  }

  /** Browsers may hold sound back until the player has touched the page. */
  async ensurePlayback(): Promise<void> {
    for (const participant of this.room.remoteParticipants.values()) this.attach(participant);
    try {
      await this.room.startAudio();
    } catch (error) {
      console.warn("voice startAudio failed", error);
    }
  }

  async leave(): Promise<void> {
    for (const track of this.playing) this.detach(track);
    try {
      await this.room.disconnect();
    } catch {
      // It is gone anyhow.
    }
  }

  private attach(participant: RemoteParticipant): void {
    const isHeard = !this.mutedPeers.has(participant.identity);
    for (const publication of participant.audioTrackPublications.values()) {
      const { track } = publication;
      if (!track) continue;
      if (track.attachedElements.length === 0) track.attach();
      this.playing.add(track);
      publication.setEnabled(isHeard);
    }
  }

  private detach(track: RemoteTrack): void {
    this.playing.delete(track);
    for (const element of track.detach()) element.remove();
  }

  private setSpeakers(identities: readonly string[]): void {
    this.activeSpeakers = identities;
    this.onChange();
  }
}
