/*
 * Waits through the spawn phase and acts in a single tick, when the tick number equals the length
 * of that phase. Humans without a place are then put on the map one after the other.
 */
import { PlayerType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import { applySpawn, findSpawnPlacement } from "./spawnPlacement";

/** Spawns all humans who have not chosen a tile by the end of the spawn phase. */
export class AutoSpawnExecution implements Execution {
  readonly spawnRole = "unplaced";
  private active = true;
  private game!: Game;

  constructor(private readonly gameID: string) {}

  init(game: Game): void {
    this.game = game;
  }

  tick(ticks: number): void {
    const { game, gameID } = this;
    if (ticks !== game.config().numSpawnPhaseTurns()) return;
    this.active = false;
    // Sorted by id, so that the order of placing does not depend on the order of the player list.
    const unplaced = game
      .allPlayers()
      .filter((player) => player.type() === PlayerType.Human && !player.hasSpawned())
      .sort((a, b) => (a.id() < b.id() ? -1 : 1));
    for (const player of unplaced) {
      const placement = findSpawnPlacement(game, gameID, player.info());
      // Without a placement the player stays unspawned; there is no second try.
      if (placement.ok) applySpawn(game, player, placement.spawn);
    }
  }

  isActive(): boolean {
    return this.active;
  }

  activeDuringSpawnPhase(): boolean {
    return true;
  }
}
