/*
 * Sets up a fixed match on the world map and lets `runMatch` play it, with commands from
 * `humanPlayers` for the same five players. The caller sees the match through `onTick`. Ids and
 * settings are constants, so that recordings start from the same point.
 */
import { GameMapType } from "../../src/protocol/maps";
import { Difficulty, GameMapSize, GameMode, GameType } from "../../src/protocol/vocabulary";
import { type Match, runMatch } from "../match/runMatch";
import { humanPlayers } from "./humanPlayers";

const humans = ["anna0001", "boris002", "chiara03", "daniel04", "emine005"];

/**
 * Plays a match that uses most of the simulation: with many players, rich humans, and bombs that
 * turn land into water.
 */
export function recordMatch(ticks: number, onTick: (match: Match) => void): Promise<Match> {
  // Each id has eight characters, and the name is the first six.
  const players = humans.map((clientID) => ({ clientID, username: clientID.slice(0, -2) }));
  const startInfo = {
    gameID: "engines1",
    lobbyCreatedAt: 0,
    players,
    config: {
      gameMap: GameMapType.World,
      gameMapSize: GameMapSize.Normal,
      gameMode: GameMode.FFA,
      gameType: GameType.Singleplayer,
      difficulty: Difficulty.Hard,
      nations: "default" as const,
      bots: 400,
      donateGold: true,
      donateTroops: true,
      infiniteGold: true,
      infiniteTroops: false,
      instantBuild: false,
      randomSpawn: false,
      waterNukes: true,
    },
  };
  return runMatch({ startInfo, commands: humanPlayers(players) }, ticks, onTick);
}
