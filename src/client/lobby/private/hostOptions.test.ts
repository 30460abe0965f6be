/*
 * Sends options the whole way to the server's format and back: hostGameConfig, JSON, the schema,
 * then hostOptions. The result must equal the input, once for the defaults and once for a set of
 * changed options.
 */
import { expect, test } from "vitest";
import { GameMapType } from "../../../protocol/maps";
import { GameConfigSchema } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, GameType, UnitType } from "../../../protocol/vocabulary";
import { defaultOptions, type MatchOptions } from "../options/matchOptions";
import { hostGameConfig, hostOptions } from "./hostOptions";

/**
 * The zeros for bots and spawnImmunityValue would get lost if a conversion took 0 for "not set".
 * The fractions 0.5 and 2.5 show that no step rounds.
 */
const changedOptions: MatchOptions = {
  ...defaultOptions,
  selectedMap: GameMapType.Europe,
  selectedDifficulty: Difficulty.Hard,
  gameMode: GameMode.Team,
  teamCount: "Trios",
  bots: 0,
  instantBuild: true,
  waterNukes: true,
  randomSpawn: true,
  donateGold: true,
  donateTroops: true,
  infiniteGold: true,
  infiniteTroops: true,
  compactMap: true,
  maxTimer: true,
  maxTimerValue: 45,
  spawnImmunity: true,
  spawnImmunityValue: 0,
  goldMultiplier: true,
  goldMultiplierValue: 0.5,
  startingGold: true,
  startingGoldValue: 2.5,
  disabledUnits: [UnitType.MIRV],
};

test.each([defaultOptions, changedOptions])(
  "a host gets the same options back from the server",
  (options) => {
    // Going through JSON matters, because it drops keys that are undefined but keeps those that
    // are null.
    const sent = JSON.stringify({ ...hostGameConfig(options), gameType: GameType.Private });
    expect(hostOptions(GameConfigSchema.parse(JSON.parse(sent)))).toEqual(options);
  },
);
