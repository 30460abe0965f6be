import type { PlayerCosmeticRefs } from "../../protocol/cosmetics/cosmetics";
import type { PublicGameType } from "../../protocol/lobby/tiers";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { ServerConfig } from "../../protocol/site/serverConfig";

/** All that a match is joined with. */
export interface LobbyConfig {
  gameID: string;
  serverConfig: ServerConfig;
  cosmetics: PlayerCosmeticRefs;
  turnstileToken: string | null;
  playerName: string;
  /** Known beforehand for local matches; otherwise the server's "start" brings it. */
  gameStartInfo?: GameStartInfo;
  /** A match of the archive, to be watched again. */
  gameRecord?: GameRecord;
  sessionKind?: "tutorial";
  publicGameType?: PublicGameType;
}
