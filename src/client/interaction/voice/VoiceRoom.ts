import type { RemoteParticipant, RemoteTrack, Room } from "livekit-client";
import type { VoiceTokenGrant } from "./voiceRequests";

/** The room in which the members of a team talk to each other. */
export class VoiceRoom {
  /** The ids of all teammates who are speaking now. */
  activeSpeakers: readonly string[] = [];
  /** Whether the microphone is on or is being switched on. */
  transmitting = false;
  private wantsToTalk = false;
  private isSwitching = false;
  /** The tracks that have an audio element on the page. */
  private readonly playing = new Set<RemoteTrack>();

  private constructor(
    private readonly room: Room,
    private readonly mutedPeers: ReadonlySet<string>,
    private readonly onChange: () => void,
  ) {}

  /** Leaves the room if joining fails. The caller owns `mutedPeers`, and can change it later. */
  static async join(
    { url, token, iceServers }: VoiceTokenGrant,
    mutedPeers: ReadonlySet<string>,
    onChange: () => void,
  ): Promise<VoiceRoom> {
    // Loaded only when needed, because it is a lot of code and few matches have voice chat.
    const { Room, RoomEvent } = await import("livekit-client");
    const room = new Room({
      adaptiveStream: true,
      dynacast: true,
      // Releases the microphone between messages. Browsers then show it as unused.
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
    // Not the library's enumeration, because an import would load the library too early.
    return (this.room.state as string) === "connected";
  }

  /** The latest call counts, even if the microphone is still being switched for an earlier one. */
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
      await this.switchMicrophoneOff();
      throw error;
    } finally {
      this.isSwitching = false;
    }
  }

  /** Leaves the room if the microphone can't be switched off, so that the team hears nothing. */
  private async switchMicrophoneOff(): Promise<void> {
    try {
      await this.room.localParticipant.setMicrophoneEnabled(false);
    } catch {
      await this.leave();
    }
  }

  /** Call this after each change of `mutedPeers`. */
  applyMuting(identity: string): void {
    const participant = this.room.remoteParticipants.get(identity);
    if (participant) this.attach(participant);
  }

  /** Browsers may block sound until the player has clicked or touched the page. */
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
      // The connection is lost already.
    }
  }

  private attach(participant: RemoteParticipant): void {
    const isAudible = !this.mutedPeers.has(participant.identity);
    for (const publication of participant.audioTrackPublications.values()) {
      const { track } = publication;
      if (!track) continue;
      if (track.attachedElements.length === 0) track.attach();
      this.playing.add(track);
      publication.setEnabled(isAudible);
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
