/*
 * Bundles the renderer, input, sound and error dialogs into one object through which a match
 * reaches them. Voice does nothing here.
 */
import { GameAudio } from "../../hud/audio/GameAudio";
import { soundManager } from "../../hud/audio/SoundManager";
import { createRenderer } from "../../render/createRenderer";
import { InputHandler } from "../../render/input/InputHandler";
import type { MatchPage, MatchVoice } from "../../session/match/MatchPage";
import { showErrorModal, showGameStartError } from "../errors/errorModal";

/** What this page adds to every match. */
export const matchPage: MatchPage = {
  createRenderer,
  createInput: (...match) => new InputHandler(...match),
  soundManager,
  createGameAudio: (game) => new GameAudio(game),
  createVoice: () => noVoice,
  showErrorModal,
  showGameStartError,
};

/**
 * One object can serve every match, as it holds no state. `createVoice` reads it only when called.
 */
const noVoice: MatchVoice = {
  attachToGame: () => {},
  tryAutoEnableVoice: () => {},
  teardown: () => {},
};
