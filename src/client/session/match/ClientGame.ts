import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { EventBus } from "../../foundation/EventBus";
import type { Transport } from "../connection/Transport";
import type { LobbyConfig } from "../LobbyConfig";
import type { GameView } from "../view/GameView";
import type { WorkerClient } from "../worker/WorkerClient";
import type { TurnIntake } from "./intake/TurnIntake";
import type { MatchInput, MatchPage, MatchRenderer, MatchVoice } from "./MatchPage";

/** All that a running match consists of. Its runner ends it. */
export interface ClientGame {
  readonly lobby: LobbyConfig;
  readonly startInfo: GameStartInfo;
  /** Null for whoever only watches. */
  readonly clientID: string | null;
  readonly eventBus: EventBus;
  /** Whoever listens to something during the match does so until this is aborted. */
  readonly ending: AbortController;
  readonly transport: Transport;
  readonly turns: TurnIntake;
  readonly worker: WorkerClient;
  readonly gameView: GameView;
  readonly renderer: MatchRenderer;
  readonly input: MatchInput;
  readonly voice: MatchVoice;
  readonly page: MatchPage;
}
