import type { PlayerCosmeticRefs } from "../../protocol/cosmetics/cosmetics";
import type { PublicGameType } from "../../protocol/lobby/tiers";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { ServerConfig } from "../../protocol/site/serverConfig";

/** The data with which the page joins a match. */
export interface LobbyConfig {
  gameID: string;
  serverConfig: ServerConfig;
  cosmetics: PlayerCosmeticRefs;
  turnstileToken: string | null;
  playerName: string;
  /** Known in advance for local matches. Otherwise part of the server's "start" message. */
  gameStartInfo?: GameStartInfo;
  /** The record of a match to replay. */
  gameRecord?: GameRecord;
  sessionKind?: "tutorial";
  publicGameType?: PublicGameType;
}
