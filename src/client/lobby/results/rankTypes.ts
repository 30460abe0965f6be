/** The values by which the players of a finished game can be ranked. */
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

/** The two main groups, which contain the groups above. "Lifetime" is in neither. */
export const isWarRankType = (type: RankType) => isConquestRankType(type) || isBombRankType(type);
export const isEconomyRankType = groupTest(
  "TotalGold",
  "StolenGold",
  "ConqueredGold",
  "NavalTrade",
  "TrainTrade",
);
