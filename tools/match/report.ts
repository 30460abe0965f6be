/*
 * Describes a match in three forms: an object fit for JSON, a single line while it runs, and a
 * table for its end. All of them rank players by the tiles they own and read the game as it is at
 * the moment of the call. Playing time counts ten ticks as a second, whatever time the ticks
 * really took.
 */
import { PlayerType, UnitType } from "../../src/protocol/vocabulary";
import { formatNumber, formatTroops } from "../../src/simulation/basics/formatNumber";
import type { Game } from "../../src/simulation/model/Game";
import type { Player } from "../../src/simulation/model/Player";
import { distribution, round, table } from "../figures";
import type { Match } from "./runMatch";

const RANKS = 20;

/** The largest living players first. */
function ranking(game: Game): Player[] {
  // `sort` works in place, so it gets a copy and the list handed out by the game keeps its order.
  return [...game.players()].sort((a, b) => b.numTilesOwned() - a.numTilesOwned());
}

function winnerName({ game, log: { winner } }: Match): string | null {
  if (winner === null) return null;
  const [kind, name] = winner;
  // For a player, the second entry is a client ID and has to be looked up; if the game does not
  // find that player, the ID itself is shown. For other kinds it already is the name.
  return kind === "player" ? (game.playerByClientID(name)?.name() ?? name) : name;
}

export function summarize(match: Match) {
  const { startInfo, game, loadMs } = match;
  const { turns, tickMs } = match.log;
  // A turn may lack a hash. Those that have one are listed under their turn number, so two
  // summaries can be compared tick by tick.
  const hashes = turns.filter(({ hash }) => hash !== undefined);
  // `maxRSS` comes in kilobytes, so 524288 is given as 512. It is the peak of the whole process,
  // loading included.
  return {
    map: startInfo.config.gameMap,
    gameID: startInfo.gameID,
    ticks: turns.length,
    hash: game.hash(),
    hashes: Object.fromEntries(hashes.map(({ turnNumber, hash }) => [turnNumber, hash])),
    winner: winnerName(match),
    alive: game.players().length,
    top: ranking(game).slice(0, RANKS).map(describePlayer),
    tickMs: distribution(tickMs),
    loadMs: round(loadMs),
    peakRssMb: round(process.resourceUsage().maxRSS / 1024),
  };
}

function describePlayer(player: Player) {
  const levels = Object.values(UnitType).map((type) => [type, player.unitCount(type)] as const);
  // Units a player does not have are left out. Gold is converted because `JSON.stringify` cannot
  // write a bigint.
  return {
    name: player.name(),
    type: player.type(),
    tiles: player.numTilesOwned(),
    troops: Math.floor(player.troops()),
    gold: Number(player.gold()),
    units: Object.fromEntries(levels.filter(([, count]) => count > 0)),
  };
}

/** One line about a running match. */
export function describeProgress({ startInfo, game, log: { turns, tickMs } }: Match): string {
  const players = game.players();
  // With no players left there is no leader, and that part of the line is dropped.
  const [leader] = ranking(game);
  const lead = leader ? `, ${leader.name()} leads with ${landShare(game, leader)}` : "";
  // Averages the last 100 ticks, or all of them while there are fewer: after 30 ticks it divides
  // by 30. At least one tick must have been timed, which `runMatch` ensures by storing the time
  // before it calls `onTick`.
  const pace = tickMs.slice(-100).reduce((sum, ms) => sum + ms, 0) / Math.min(100, tickMs.length);
  return (
    `${startInfo.config.gameMap}, ${playTime(turns.length)}: ` +
    `${players.length} players${lead} (${pace.toFixed(1)} ms a tick)`
  );
}

/**
 * The record type makes the compiler demand a word for each player type.
 */
const kinds: Record<PlayerType, string> = {
  [PlayerType.Human]: "human",
  [PlayerType.Nation]: "nation",
  [PlayerType.Bot]: "bot",
};

/**
 * Both the header and the cells are made from this list, so a new entry adds a complete column.
 */
const columns = [
  ["city", UnitType.City],
  ["port", UnitType.Port],
  ["fact", UnitType.Factory],
  ["post", UnitType.DefensePost],
  ["silo", UnitType.MissileSilo],
  ["sam", UnitType.SAMLauncher],
  ["ship", UnitType.Warship],
] as const;

/** A table of the largest players, for a terminal. */
export function describeRanking(match: Match): string {
  const { startInfo, game } = match;
  const { turns, tickMs } = match.log;
  const winner = winnerName(match);
  const { mean, p99, max } = distribution(tickMs);
  const header = ["", "player", "", "land", "troops", "gold", ...columns.map(([name]) => name)];
  // Cells must follow the order of the header above, whose empty titles stand over the rank and
  // the team or kind. A count of 0 becomes a dot, which keeps the table easy to scan.
  const rows = ranking(game)
    .slice(0, RANKS)
    .map((player, place) => [
      `${place + 1}`,
      player.name(),
      player.team() ?? kinds[player.type()],
      landShare(game, player),
      formatTroops(player.troops()),
      formatNumber(player.gold()),
      ...columns.map(([, type]) => `${player.unitCount(type) || "."}`),
    ]);
  return [
    `${startInfo.config.gameMap} (${startInfo.gameID}) after ${playTime(turns.length)}: ` +
      (winner === null ? "nobody has won yet" : `${winner} has won`) +
      `, ${game.players().length} players are left`,
    ...table([header, ...rows], [1, 2]),
    `A tick took ${mean} ms on average, ${p99} ms at the 99th percentile, ${max} ms at most.`,
  ].join("\n");
}

function landShare(game: Game, player: Player): string {
  // The share is of land tiles, not of the whole map: 1234 of 50000 gives "2.5 %".
  return `${((100 * player.numTilesOwned()) / game.numLandTiles()).toFixed(1)} %`;
}

function playTime(ticks: number): string {
  // 754 ticks are 75 full seconds and give "1:15". The padding turns 5 seconds into "05".
  const seconds = Math.floor(ticks / 10);
  return `${Math.floor(seconds / 60)}:${`${seconds % 60}`.padStart(2, "0")}`;
}
