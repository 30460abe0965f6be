/*
 * Bundles the page's renderer, input, audio, voice and error dialogs into the one object that a
 * match works with.
 */
import { GameAudio } from "../../hud/audio/GameAudio";
import { soundManager } from "../../hud/audio/SoundManager";
import { VoicePttPanel } from "../../interaction/voice/VoicePttPanel";
import { VoiceService } from "../../interaction/voice/VoiceService";
import { paintTerrain } from "../../render/ground/TerrainPicture";
import { InputHandler } from "../../render/input/InputHandler";
import type { MatchPage } from "../../session/match/MatchPage";
import { showErrorModal, showGameStartError } from "../errorModal";
import { createRenderer } from "./createRenderer";

/** The parts of the page that `joinLobby` connects to each match. */
export const matchPage: MatchPage = {
  // Works in two stages: painting the terrain takes time and needs only the land, while the
  // returned function creates the renderer at once from the finished terrain.
  prepareRenderer: async (...land) => {
    const terrain = await paintTerrain(...land);
    return (...match) => createRenderer(terrain, ...match);
  },
  createInput: (...match) => new InputHandler(...match),
  soundManager,
  createGameAudio: (game) => new GameAudio(game),
  createVoice: (eventBus, signal) => {
    // The panel takes the bus from a static field, so each new match replaces that of the last.
    VoicePttPanel.eventBus = eventBus;
    return new VoiceService(eventBus, signal);
  },
  showErrorModal,
  showGameStartError,
};
