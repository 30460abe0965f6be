/*
 * Plays one file through audio elements, each tied to its own gain node as a channel. A voice
 * takes a free channel or opens a new one, and channels are kept for later voices. The voice
 * object that a channel holds decides whether late callbacks, timers and old handles still count.
 */
import type { AudioOutput } from "./AudioOutput";
import type { Sound, SoundOptions, Voice } from "./AudioPlayer";

interface StreamedVoice {
  onEnd: () => void;
}

/** An audio element, which plays one voice at a time. */
interface Channel {
  element: HTMLAudioElement;
  gain: GainNode;
  voice: StreamedVoice | null;
}

/** A sound that plays while its file loads. */
export class StreamedSound implements Sound {
  private readonly channels: Channel[] = [];
  private volume: number;

  constructor(
    private readonly output: AudioOutput,
    private readonly options: SoundOptions,
  ) {
    this.volume = options.volume;
  }

  play(onEnd: () => void): Voice {
    const channel = this.channels.find(({ voice }) => !voice) ?? this.openChannel();
    const voice = { onEnd };
    channel.voice = voice;
    // Loads the file again if it has failed before.
    if (channel.element.error) channel.element.load();
    channel.element.currentTime = 0;
    this.output.fade(channel.gain, this.volume);
    void this.start(channel, voice);
    return {
      stop: () => {
        // The channel may belong to a newer voice by now, which an old handle must not stop.
        if (channel.voice === voice) this.end(channel);
      },
    };
  }

  setVolume(volume: number): void {
    this.volume = volume;
    // Idle channels stay at 0 and get the new volume in `play`.
    for (const { voice, gain } of this.channels) if (voice) this.output.fade(gain, volume);
  }

  stop(): void {
    for (const channel of this.channels) this.end(channel);
  }

  private openChannel(): Channel {
    const element = new Audio();
    // Otherwise a file from another host would be silent.
    element.crossOrigin = "anonymous";
    element.loop = this.options.loop === true;
    element.src = this.options.url;
    const source = new MediaElementAudioSourceNode(this.output.context, { mediaElement: element });
    const channel: Channel = { element, gain: this.output.open(source, 0), voice: null };
    element.onended = () => this.end(channel);
    element.onerror = () => {
      if (channel.voice) this.fail("load error");
    };
    this.channels.push(channel);
    return channel;
  }

  private async start(channel: Channel, voice: StreamedVoice): Promise<void> {
    try {
      await channel.element.play();
    } catch (error) {
      // The voice has already ended, for example through `onerror`, so the rejection is not
      // reported again.
      if (channel.voice !== voice) return;
      if (error instanceof DOMException && error.name === "NotAllowedError") {
        // The voice keeps its channel until the next gesture and then tries again, unless it was
        // stopped.
        this.output.atNextGesture(() => {
          if (channel.voice === voice) void this.start(channel, voice);
        });
        return;
      }
      this.fail("play error");
    }
  }

  private fail(reason: string): void {
    // All channels use the same file, so one failure ends all voices.
    this.stop();
    this.options.onError(reason);
  }

  private end(channel: Channel): void {
    if (!channel.voice) return;
    queueMicrotask(channel.voice.onEnd);
    channel.voice = null;
    this.output.fade(channel.gain, 0);
    // Pauses after the fade of 30 ms. If a new voice takes the channel after 20 ms, the check at
    // 50 ms leaves it playing.
    setTimeout(() => {
      if (!channel.voice) channel.element.pause();
    }, 50);
  }
}
