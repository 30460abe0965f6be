import { mapCategories } from "../../protocol/maps";
import type { GameConfig } from "../../protocol/match/gameConfig";
import { Difficulty, GameMapSize, GameMode, GameType, RankedType } from "../../protocol/vocabulary";
import type { Match } from "../matches/Match";
import type { Matches } from "../matches/Matches";

const maps = [...mapCategories.continental, ...mapCategories.regional];

/** Opens a match for these players alone, which begins as soon as both have joined. */
export function openMatchOfTwo(
  matches: Matches,
  playerIds: readonly string[],
  duel: Pick<GameConfig, "challengeId" | "entryFee" | "guaranteedWinnerNetPrize" | "prepaidEntry">,
): Promise<Match> {
  const config: GameConfig = {
    gameMap: maps[Math.floor(Math.random() * maps.length)],
    // On a full map, two players would take long to find each other.
    gameMapSize: GameMapSize.Compact,
    gameType: GameType.Public,
    gameMode: GameMode.FFA,
    rankedType: RankedType.OneVOne,
    difficulty: Difficulty.Medium,
    nations: "disabled",
    bots: 100,
    maxPlayers: playerIds.length,
    donateGold: false,
    donateTroops: false,
    infiniteGold: false,
    infiniteTroops: false,
    instantBuild: false,
    randomSpawn: false,
    autoSpawnUnplacedHumans: true,
    allowedPersistentIds: [...playerIds],
    ...duel,
  };
  return matches.open({ config });
}
