/*
 * Carries out one request by a human without land to take the place of a living nation. Both
 * players are looked up in `tick`, so the conditions are judged by the state at that moment, and a
 * request that no longer fits ends without effect. The takeover first cuts the nation's troops and
 * gold down to a share set by the difficulty, then moves units and land to the human, who finally
 * needs a running `PlayerExecution` again.
 */
import { Difficulty, MessageType, PlayerType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { PlayerExecution } from "./PlayerExecution";

/** The share of the nation's troops and gold that the human gets. */
const takeoverShare: Record<Difficulty, number> = {
  [Difficulty.Easy]: 0.55,
  [Difficulty.Medium]: 0.5,
  [Difficulty.Hard]: 0.4,
  [Difficulty.Impossible]: 0.3,
};

/** Lets a human who has lost all land take over a nation. */
export class AssumeNationExecution implements Execution {
  private active = true;
  private game!: Game;

  constructor(
    private readonly requestingClientID: string,
    private readonly nationPlayerId: string,
  ) {}

  init(game: Game): void {
    this.game = game;
  }

  tick(): void {
    // Cleared before the checks, so that a refused request ends too and is not tried again.
    this.active = false;
    const { game, nationPlayerId } = this;
    const human = game.playerByClientID(this.requestingClientID);
    if (human === null || !game.hasPlayer(nationPlayerId)) return;
    const nation = game.player(nationPlayerId);
    if (canTakeOver(human) && nation.type() === PlayerType.Nation && nation.isAlive()) {
      this.takeOver(human, nation);
    }
  }

  isActive(): boolean {
    return this.active;
  }

  private takeOver(human: Player, nation: Player): void {
    const { game } = this;
    game.removeAllianceRequestsInvolving(nation);
    game.removeAlliancesByPlayerSilently(nation);

    const share = takeoverShare[game.config().nationAIDifficultyForNationId(nation.id())];
    human.addTroops(Math.floor(nation.troops() * share));
    nation.setTroops(0);
    // Gold is a bigint, so the share is applied in thousandths: 1000 gold at 0.4 gives 1000 * 400
    // / 1000 = 400. The other 600 are removed before `conquerPlayer` runs.
    const keptGold = (nation.gold() * BigInt(Math.floor(share * 1000))) / 1000n;
    nation.removeGold(nation.gold() - keptGold);

    const units = nation.units();
    game.conquerPlayer(human, nation);
    // The copy stays complete while the loop below takes the land from the nation, and still gives
    // the middle tile afterwards.
    const tiles = [...nation.tiles()];
    for (const unit of units) if (unit.owner() === nation) human.captureUnit(unit);
    for (const tile of tiles) human.conquer(tile);
    human.setSpawnTile(tiles[Math.floor(tiles.length / 2)]);
    // Otherwise the page would show the name at the human's old land.
    human.largestClusterBoundingBox = nation.largestClusterBoundingBox;

    game.displayMessage(
      "events_display.nation_reincarnation",
      MessageType.CHAT,
      human.id(),
      undefined,
      { name: human.displayName(), nation: nation.displayName() },
    );
    // A human who died in this tick still has a running `PlayerExecution`.
    if (!this.hasPlayerExecution(human)) game.addExecution(new PlayerExecution(human));
  }

  private hasPlayerExecution(player: Player): boolean {
    return this.game
      .executions()
      .some(
        (execution) =>
          execution instanceof PlayerExecution &&
          execution.owner() === player &&
          execution.isActive(),
      );
  }
}

/**
 * `hasSpawned` tells a human who has lost all land from one who was never placed.
 */
function canTakeOver(player: Player): boolean {
  return player.type() === PlayerType.Human && player.hasSpawned() && !player.isAlive();
}
