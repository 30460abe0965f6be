import type { GameConfig } from "../../protocol/match/gameConfig";
import { type AnyUpdate, type GameUpdates, GameUpdateType } from "../../protocol/match/gameUpdates";
import { PlayerType, type Team } from "../../protocol/vocabulary";
import { createGame } from "../match/createGame";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { PlayerInfo } from "../model/PlayerInfo";
import { drawnMaps } from "./drawnMaps";
import { testConfig } from "./testConfig";

export interface TestPlayer {
  /** Human by default. */
  type?: PlayerType;
  team?: Team;
  troops?: number;
  gold?: bigint;
  /** A rectangle of land, in addition to the tiles with the player's initial on the map. */
  land?: readonly [x: number, y: number, width: number, height: number];
}

export interface TestSettings<Name extends string> {
  /** Rows for `drawnMaps`. A letter is a plains tile of the player with that initial. */
  map: readonly string[];
  /** By id, which is also the player's name. The first player gets the smallest small id. */
  players?: Record<Name, TestPlayer>;
  config?: Partial<GameConfig>;
  /** Starts with the spawn phase. By default, the game starts after the spawn immunity. */
  fromSpawnPhase?: boolean;
}

export interface TestGame<Name extends string> {
  game: Game;
  players: Record<Name, Player>;
  /** Runs one or more ticks and returns all their updates for the page. */
  tick(count?: number): GameUpdates;
  /** Adds executions and runs one tick, which calls their `init`. */
  begin(...executions: Execution[]): GameUpdates;
}

/**
 * A small match without automatic executions, such as the growth of troops:
 *
 *     const { players, begin, tick } = testGame({
 *       map: ["rrr...bbb"],
 *       players: { red: { troops: 1000 }, blue: { type: PlayerType.Bot } },
 *     });
 */
export function testGame<Name extends string = never>({
  map: rows,
  players: playerSettings,
  config: settings,
  fromSpawnPhase = false,
}: TestSettings<Name>): TestGame<Name> {
  const config = testConfig(settings);
  const game = createGame({ humans: [], nations: [], config, ...drawnMaps(rows) });

  const tick = (count = 1): GameUpdates => {
    const updates = game.executeNextTick();
    for (let i = 1; i < count; i++) append(updates, game.executeNextTick());
    return updates;
  };
  if (!fromSpawnPhase) {
    tick(config.numSpawnPhaseTurns() + 1);
    while (game.isSpawnImmunityActive() || game.isNationSpawnImmunityActive()) tick();
  }

  const players: Partial<Record<Name, Player>> = {};
  for (const name in playerSettings) {
    players[name] = addPlayer(game, rows, name, playerSettings[name]);
  }
  return {
    game,
    players: players as Record<Name, Player>,
    tick,
    begin(...executions) {
      game.addExecution(...executions);
      return tick();
    },
  };
}

function addPlayer(
  game: Game,
  rows: readonly string[],
  name: string,
  { type = PlayerType.Human, team, troops, gold, land = [0, 0, 0, 0] }: TestPlayer,
): Player {
  const clientID = type === PlayerType.Human ? `${name}-client` : null;
  const player = game.addPlayer(new PlayerInfo(name, type, clientID, name), team);
  if (troops !== undefined) player.setTroops(troops);
  if (gold !== undefined) player.addGold(gold - player.gold());

  const [left, top, width, height] = land;
  game.forEachTile((tile) => {
    const x = game.x(tile);
    const y = game.y(tile);
    const inRectangle = x >= left && x < left + width && y >= top && y < top + height;
    if (!inRectangle && rows[y][x] !== name[0]) return;
    if (!player.hasSpawned()) player.setSpawnTile(tile);
    player.conquer(tile);
  });
  return player;
}

function append(all: GameUpdates, more: GameUpdates): void {
  for (const type of Object.values(GameUpdateType)) {
    if (typeof type === "string") continue;
    const list: AnyUpdate[] = all[type];
    list.push(...more[type]);
  }
}
