/*
 * Builds the whole description of the tutorial match in the client, which `startMatch` then passes
 * on in the event that joins a lobby. Apart from the learner's name, each value is fixed.
 */
import { UsernameSchema } from "../../protocol/fieldSchemas";
import { GameMapType } from "../../protocol/maps";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import { TUTORIAL_KEY } from "../../protocol/services/tutorialState";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../protocol/vocabulary";
import { currentGuestUsername } from "../account/name/guestName";
import {
  TUTORIAL_GAME_ID,
  TUTORIAL_LOBBY_CREATED_AT,
  TUTORIAL_OPPONENT_CLIENT_ID,
  TUTORIAL_PLAYER_CLIENT_ID,
  TUTORIAL_STARTING_GOLD,
} from "./tutorialMatch";

/** A match between the learner and one opponent, whom the computer plays. */
export function buildTutorialGameStartInfo(learner = currentGuestUsername()): GameStartInfo {
  // Trimmed before the check, so the name that is checked is the name that is used. A name that
  // the schema rejects, as it may an empty one, becomes "Player".
  const name = learner.trim();
  // Nations and bots are switched off, so the opponent is an ordinary second player. Its client ID
  // must be the same in `players` and in `aiControlledClientIDs`.
  return {
    gameID: TUTORIAL_GAME_ID,
    lobbyCreatedAt: TUTORIAL_LOBBY_CREATED_AT,
    config: {
      gameMap: GameMapType.Britannia,
      gameMapSize: GameMapSize.Compact,
      gameType: GameType.Singleplayer,
      gameMode: GameMode.FFA,
      difficulty: Difficulty.Easy,
      nations: "disabled",
      bots: 0,
      infiniteGold: false,
      infiniteTroops: false,
      instantBuild: false,
      donateGold: false,
      donateTroops: false,
      randomSpawn: false,
      autoSpawnUnplacedHumans: false,
      startingGold: TUTORIAL_STARTING_GOLD,
    },
    players: [
      {
        clientID: TUTORIAL_PLAYER_CLIENT_ID,
        username: UsernameSchema.safeParse(name).success ? name : "Player",
      },
      { clientID: TUTORIAL_OPPONENT_CLIENT_ID, username: "Trainer" },
    ],
    aiControlledClientIDs: [TUTORIAL_OPPONENT_CLIENT_ID],
    tutorial: { key: TUTORIAL_KEY },
  };
}
