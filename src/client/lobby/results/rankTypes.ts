/** What the players of a finished game can be ranked by. */
export const rankTypes = [
  "ConquestHumans",
  "ConquestBots",
  "Atoms",
  "Hydros",
  "MIRV",
  "TotalGold",
  "StolenGold",
  "NavalTrade",
  "TrainTrade",
  "ConqueredGold",
  "Lifetime",
] as const;
export type RankType = (typeof rankTypes)[number];

const groupTest =
  (...members: RankType[]) =>
  (type: RankType) =>
    members.includes(type);

export const isConquestRankType = groupTest("ConquestHumans", "ConquestBots");
export const isBombRankType = groupTest("Atoms", "Hydros", "MIRV");
export const isTradeRankType = groupTest("NavalTrade", "TrainTrade");

/** The two large groups, of which the others are parts. Lifetime is in neither. */
export const isWarRankType = (type: RankType) => isConquestRankType(type) || isBombRankType(type);
export const isEconomyRankType = groupTest(
  "TotalGold",
  "StolenGold",
  "ConqueredGold",
  "NavalTrade",
  "TrainTrade",
);
