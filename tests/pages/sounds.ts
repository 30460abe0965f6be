/*
 * Makes soundManager global, so that scripts evaluated in the page can reach it.
 */
import { soundManager } from "../../src/client/hud/audio/SoundManager";

declare global {
  var sounds: typeof soundManager;
}

globalThis.sounds = soundManager;
