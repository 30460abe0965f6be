import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { EventBus } from "../../foundation/EventBus";
import type { Transport } from "../connection/Transport";
import type { LobbyConfig } from "../LobbyConfig";
import type { GameView } from "../view/GameView";
import type { WorkerClient } from "../worker/WorkerClient";
import type { TurnIntake } from "./intake/TurnIntake";
import type { MatchInput, MatchPage, MatchRenderer, MatchVoice } from "./MatchPage";

/** All parts of a running match. `ClientGameRunner` ends them. */
export interface ClientGame {
  readonly lobby: LobbyConfig;
  readonly startInfo: GameStartInfo;
  /** Null if the player only watches. */
  readonly clientID: string | null;
  readonly eventBus: EventBus;
  /** Aborted when the match ends. All listeners of the match are added with its signal. */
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
