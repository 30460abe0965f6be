/*
 * Runs a nation from its spawn to its death. During the spawn phase, the attack ticks of its
 * schedule are used to queue a `SpawnExecution`; afterwards each tick goes to a `ComputerPlayer`,
 * until the player is dead and the execution turns inactive. The difficulty picks a tier, which
 * sets the pace and a few habits. One generator feeds the troop ratios, the schedule, the spawn
 * tiles and the behaviours, so an added or moved draw changes everything after it.
 */
import { stringHash } from "../../protocol/textHash";
import { Difficulty, Relation, TerrainType } from "../../protocol/vocabulary";
import { verboseLog } from "../basics/diagnostics";
import { SeededRandom } from "../basics/SeededRandom";
import type { Cell } from "../board/Cell";
import type { TileRef } from "../board/GameMap";
import { areaContains } from "../board/geometry";
import { randomTileAround } from "../board/randomTileAround";
import { SpawnExecution } from "../execution/player/SpawnExecution";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { Nation } from "../model/PlayerInfo";
import { ActionSchedule, drawTroopRatios, type TroopRatios } from "./actionSchedule";
import { ComputerPlayer } from "./ComputerPlayer";

const SPAWN_TRIES = 50;
const SPAWN_RADIUS = 25;

/** How well a nation plays. The match's difficulty decides the rest of its behaviour. */
interface Tier {
  /** The ticks between two turns are random. `longest` itself is excluded. */
  period: readonly [shortest: number, longest: number];
  endsEmbargoesAt: Relation | null;
  watchesShips: boolean;
}

/**
 * On Easy the period is 65 to 79 ticks and on Impossible 30 to 49, so turns there come nearly
 * twice as often.
 */
const tiers: Readonly<Record<Difficulty, Tier>> = {
  [Difficulty.Easy]: {
    period: [65, 80],
    endsEmbargoesAt: Relation.Neutral,
    watchesShips: false,
  },
  [Difficulty.Medium]: {
    period: [55, 70],
    endsEmbargoesAt: Relation.Neutral,
    watchesShips: true,
  },
  [Difficulty.Hard]: {
    period: [45, 60],
    endsEmbargoesAt: Relation.Friendly,
    watchesShips: true,
  },
  [Difficulty.Impossible]: {
    period: [30, 50],
    endsEmbargoesAt: null,
    watchesShips: true,
  },
};

/** Plays for a nation. Spawns it in the spawn phase, too. */
export class NationExecution implements Execution {
  private readonly random: SeededRandom;
  private readonly ratios: TroopRatios;
  /**
   * This field and the three after it are set in `init`, which must run before `tick`.
   */
  private game!: Game;
  private player!: Player;
  private schedule!: ActionSchedule;
  private computerPlayer!: ComputerPlayer;
  private watchesShips = false;
  private active = true;

  constructor(
    private readonly gameID: string,
    private readonly nation: Nation,
  ) {
    // The same nation in the same match gets the same seed, which keeps its choices repeatable.
    this.random = new SeededRandom(stringHash(nation.playerInfo.id) + stringHash(gameID));
    // Drawn before the schedule in `init`. Swapping the two would change both.
    this.ratios = drawTroopRatios(this.random);
  }

  init(game: Game): void {
    const info = this.nation.playerInfo;
    const tier = tiers[game.config().nationAIDifficultyForNationId(info.id)];
    this.game = game;
    // The player may have been added already, and is then taken over.
    this.player = game.hasPlayer(info.id) ? game.player(info.id) : game.addPlayer(info);
    this.schedule = new ActionSchedule(this.random, ...tier.period);
    this.watchesShips = tier.watchesShips;
    this.computerPlayer = new ComputerPlayer(
      this.random,
      game,
      this.player,
      this.schedule,
      this.ratios,
      tier.endsEmbargoesAt,
    );
  }

  isActive(): boolean {
    return this.active;
  }

  activeDuringSpawnPhase(): boolean {
    return true;
  }

  tick(ticks: number): void {
    if (this.game.inSpawnPhase()) {
      if (this.schedule.isAttackTick(ticks)) this.spawn();
    } else if (!this.player.isAlive()) {
      this.active = false;
    } else {
      // Has no effect in the first tick after the spawn phase, since the call below creates the
      // behaviours.
      if (this.watchesShips) this.computerPlayer.trackShipsAndRetaliate();
      this.computerPlayer.tick(ticks);
    }
  }

  /** Runs several times, each time with another tile. */
  private spawn(): void {
    const { game, gameID, nation } = this;
    const info = nation.playerInfo;
    if (nation.spawnCell === undefined || this.isOutsideTeamArea(nation.spawnCell)) {
      // Without a tile, the choice of the place is left to `SpawnExecution`.
      game.addExecution(new SpawnExecution(gameID, info));
      return;
    }
    const tile = this.randomSpawnLand(nation.spawnCell);
    // A failure is not final: the next attack tick of the spawn phase tries again.
    if (tile === null) verboseLog(`cannot spawn ${info.name}`);
    else game.addExecution(new SpawnExecution(gameID, info, tile));
  }

  private isOutsideTeamArea(place: Cell): boolean {
    const area = this.game.teamSpawnArea(this.player.team());
    // No area means no restriction.
    return area !== undefined && !areaContains(area, place);
  }

  private randomSpawnLand(place: Cell): TileRef | null {
    const { random, game } = this;
    for (let i = 0; i < SPAWN_TRIES; i++) {
      const tile = randomTileAround(game, random, place, SPAWN_RADIUS);
      if (tile === null || !game.isLand(tile) || game.hasOwner(tile)) continue;
      // Makes mountains a rarer choice, not an impossible one. The random number is drawn for
      // mountains only, so moving this test would shift the later draws.
      if (game.terrainType(tile) === TerrainType.Mountain && random.chance(2)) continue;
      return tile;
    }
    return null;
  }
}
