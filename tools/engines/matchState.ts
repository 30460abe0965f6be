/*
 * Flattens a running match into named values, so that two runs can be compared part by part. The
 * board goes out row by row. Players, units, alliances, statistics and executions pass through one
 * shared `FieldReader`, which walks objects down to plain values and hands them to the `report`
 * callback. That reader remembers the objects it has walked, so the order of the reads decides
 * where an object appears in full.
 */
import { SeededRandom } from "../../src/simulation/basics/SeededRandom";
import { GameMap } from "../../src/simulation/board/GameMap";
import { TileSet } from "../../src/simulation/board/TileSet";
import { RailNetworkImpl } from "../../src/simulation/execution/rail/RailNetworkImpl";
import { TrainStationImpl } from "../../src/simulation/execution/rail/TrainStationImpl";
import type { Game } from "../../src/simulation/model/Game";
import type { Player } from "../../src/simulation/model/Player";
import { TerraNullius } from "../../src/simulation/model/TerraNullius";
import { Config } from "../../src/simulation/rules/Config";
import { GameImpl } from "../../src/simulation/state/GameImpl";
import { PlayerImpl } from "../../src/simulation/state/PlayerImpl";
import { UnitImpl } from "../../src/simulation/state/UnitImpl";

/** The parts of the state by which two runs are compared. Each has its own hash. */
export const stateParts = [
  "tiles",
  "players",
  "units",
  "alliances",
  "railway",
  "random",
  "executions",
] as const;
export type StatePart = (typeof stateParts)[number];

/** Numbers must be integers. */
export type StateReport = (
  part: StatePart,
  name: string,
  value: string | ArrayLike<number>,
) => void;

/**
 * Reports everything that determines how a match continues. Reads the game through its public
 * methods, so that caches and scratch memory don't count. Only executions, whose methods show
 * almost nothing, are read field by field.
 */
export function readState(game: Game, report: StateReport): void {
  readTiles(game, report);
  const fields = new FieldReader(report);
  for (const player of game.allPlayers()) readPlayer(player, fields, report);
  for (const unit of game.units()) fields.read("units", `unit ${unit.id()}`, unit.toUpdate());
  for (const alliance of game.alliances()) fields.read("alliances", "alliance", alliance);
  for (const request of game.allianceRequests()) fields.read("alliances", "request", request);
  for (const station of game.railNetwork().stations()) {
    const name = `station ${station.id}`;
    // A station without a cluster gets an empty list, so its line holds just the id of its own
    // unit.
    const cluster = [...(station.getCluster()?.stations ?? [])];
    const ids = cluster.map(({ id }) => id);
    report("railway", name, [station.unit.id(), ...ids]);
    for (const { id, from, to, tiles } of station.getRailroads()) {
      report("railway", `${name}.railroad ${id}`, [from.id, to.id, ...tiles]);
    }
  }
  fields.read("players", "statistics", game.stats().stats());
  // The place in the list is part of the name, so the same executions in a different order count
  // as a difference.
  game.executions().forEach((execution, place) => {
    const name = `execution ${place} (${execution.constructor.name})`;
    fields.read("executions", name, execution);
  });
}

function readTiles(game: Game, report: StateReport): void {
  for (const [name, map] of [
    ["row", game.map()],
    ["mini map row", game.miniMap()],
  ] as const) {
    const width = map.width();
    // One buffer serves all rows of a map. `report` has to use or copy the values before it
    // returns, since the next row overwrites them.
    const row = new Uint32Array(width);
    for (let y = 0; y < map.height(); y++) {
      for (let x = 0, tile = y * width; x < width; x++, tile++) {
        // Puts the terrain above the lower 16 bits, which are left to the tile's state: terrain
        // 0x85 with state 0x0003 gives 0x850003.
        row[x] = (map.terrainByte(tile) << 16) | map.tileState(tile);
      }
      report("tiles", `${name} ${y}`, row);
    }
  }
}

function readPlayer(player: Player, fields: FieldReader, report: StateReport): void {
  const name = player.name();
  fields.read("players", name, player.toUpdate());
  fields.read("players", `${name}.relations`, player.playerProfile().relations);
  // Tiles keep the order in which the player's set yields them. Two runs with the same tiles in a
  // different order therefore differ, which matters to code that loops over them.
  report("players", `${name}.tiles`, Uint32Array.from(player.tiles()));
  report("players", `${name}.border`, Uint32Array.from(player.borderTiles()));
}

class FieldReader {
  /**
   * Ends the walk on objects that refer to each other in a circle, and keeps shared objects from
   * being written out twice.
   */
  private readonly seen = new Set<object>();

  constructor(private readonly report: StateReport) {}

  read(part: StatePart, name: string, value: unknown): void {
    if (typeof value === "function") return;
    // An empty array has no keys to walk and would leave no trace, so it is reported like a plain
    // value.
    const isEmpty = Array.isArray(value) && value.length === 0;
    if (typeof value !== "object" || value === null || isEmpty) {
      this.report(part, name, String(value));
      return;
    }
    const known = knownAs(value);
    if (known !== null) {
      this.report(part, name, known);
    } else if (value instanceof Float32Array) {
      // Fractions have to go out as text, because the conversion to integers below would turn 0.5
      // into 0.
      this.report(part, name, value.join());
    } else if (value instanceof TileSet || ArrayBuffer.isView(value)) {
      this.report(part, name, Uint32Array.from(value as Iterable<number>));
    } else if (this.seen.has(value)) {
      this.report(part, name, "as above");
    } else {
      // Marked before its fields are read, so that a field that leads back here finds the mark.
      this.seen.add(value);
      this.readInside(part, name, value);
    }
  }

  private readInside(part: StatePart, name: string, value: object): void {
    if (value instanceof SeededRandom) {
      // Generators are filed under "random" whichever part they were found in, so a difference in
      // random numbers shows up as such.
      this.report("random", name, value.state().join());
    } else if (value instanceof Map || value instanceof Set) {
      let place = 0;
      // Follows insertion order. An entry of a `Map` is a pair, so its key is reported as
      // `name[0].0` and its value as `name[0].1`.
      for (const entry of value) this.read(part, `${name}[${place++}]`, entry);
    } else {
      for (const key of Object.keys(value)) {
        this.read(part, `${name}.${key}`, (value as Record<string, unknown>)[key]);
      }
    }
  }
}

/** A short text for an object that is reported elsewhere or never changes. Null for others. */
function knownAs(value: object): string | null {
  // Stopping at these objects keeps the walk through an execution from spreading over the whole
  // match.
  if (value instanceof PlayerImpl) return value.name();
  if (value instanceof UnitImpl) return `unit ${value.id()}`;
  if (value instanceof TrainStationImpl) return `station ${value.id}`;
  const isFixture = [GameImpl, GameMap, Config, RailNetworkImpl, TerraNullius].some(
    (fixture) => value instanceof fixture,
  );
  return isFixture ? "of the match" : null;
}
