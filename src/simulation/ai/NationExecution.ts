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
import { ComputerPlayer } from "./ComputerPlayer";
import { drawTroopRatios, Rhythm, type TroopRatios } from "./rhythm";

const SPAWN_TRIES = 50;
const SPAWN_RADIUS = 25;

/** How well a nation plays. The rest of its behaviour follows the match's own difficulty. */
interface Tier {
  /** The second one is out of reach. */
  period: readonly [shortest: number, longest: number];
  forgivesEmbargoesFrom: Relation | null;
  watchesShips: boolean;
}

const tiers: Readonly<Record<Difficulty, Tier>> = {
  [Difficulty.Easy]: {
    period: [65, 80],
    forgivesEmbargoesFrom: Relation.Neutral,
    watchesShips: false,
  },
  [Difficulty.Medium]: {
    period: [55, 70],
    forgivesEmbargoesFrom: Relation.Neutral,
    watchesShips: true,
  },
  [Difficulty.Hard]: {
    period: [45, 60],
    forgivesEmbargoesFrom: Relation.Friendly,
    watchesShips: true,
  },
  [Difficulty.Impossible]: {
    period: [30, 50],
    forgivesEmbargoesFrom: null,
    watchesShips: true,
  },
};

/** Drives a nation: settles it while everybody chooses a place, and plays for it afterwards. */
export class NationExecution implements Execution {
  private readonly random: SeededRandom;
  private readonly ratios: TroopRatios;
  private game!: Game;
  private player!: Player;
  private rhythm!: Rhythm;
  private mind!: ComputerPlayer;
  private watchesShips = false;
  private active = true;

  constructor(
    private readonly gameID: string,
    private readonly nation: Nation,
  ) {
    this.random = new SeededRandom(stringHash(nation.playerInfo.id) + stringHash(gameID));
    this.ratios = drawTroopRatios(this.random);
  }

  init(game: Game): void {
    const info = this.nation.playerInfo;
    const tier = tiers[game.config().nationAIDifficultyForNationId(info.id)];
    this.game = game;
    this.player = game.hasPlayer(info.id) ? game.player(info.id) : game.addPlayer(info);
    this.rhythm = new Rhythm(this.random, ...tier.period);
    this.watchesShips = tier.watchesShips;
    this.mind = new ComputerPlayer(
      this.random,
      game,
      this.player,
      this.rhythm,
      this.ratios,
      tier.forgivesEmbargoesFrom,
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
      if (this.rhythm.isAttackTick(ticks)) this.settle();
    } else if (!this.player.isAlive()) {
      this.active = false;
    } else {
      if (this.watchesShips) this.mind.trackShipsAndRetaliate();
      this.mind.tick(ticks);
    }
  }

  /** Again and again, each time in another place. */
  private settle(): void {
    const { game, gameID, nation } = this;
    const info = nation.playerInfo;
    if (nation.spawnCell === undefined || this.isOutsideTeamArea(nation.spawnCell)) {
      game.addExecution(new SpawnExecution(gameID, info));
      return;
    }
    const tile = this.randomSpawnLand(nation.spawnCell);
    if (tile === null) verboseLog(`cannot spawn ${info.name}`);
    else game.addExecution(new SpawnExecution(gameID, info, tile));
  }

  private isOutsideTeamArea(place: Cell): boolean {
    const area = this.game.teamSpawnArea(this.player.team());
    return area !== undefined && !areaContains(area, place);
  }

  private randomSpawnLand(place: Cell): TileRef | null {
    const { random, game } = this;
    for (let i = 0; i < SPAWN_TRIES; i++) {
      const tile = randomTileAround(game, random, place, SPAWN_RADIUS);
      if (tile === null || !game.isLand(tile) || game.hasOwner(tile)) continue;
      if (game.terrainType(tile) === TerrainType.Mountain && random.chance(2)) continue;
      return tile;
    }
    return null;
  }
}
