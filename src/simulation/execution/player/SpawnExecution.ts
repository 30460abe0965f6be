/*
 * Handles one spawn request in a single tick, and does nothing once the spawn phase is over. The
 * player joins the game if needed, then a placement is sought and applied. A player may move by a
 * later request, except with random spawns, where the first place is final.
 */
import { verboseLog } from "../../basics/diagnostics";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { PlayerInfo } from "../../model/PlayerInfo";
import { applySpawn, findSpawnPlacement } from "./spawnPlacement";

/** Places a player at the chosen tile, or at a random one. */
export class SpawnExecution implements Execution {
  readonly spawnRole = "chosen";
  private active = true;
  private game!: Game;

  constructor(
    private readonly gameID: string,
    private readonly info: PlayerInfo,
    private readonly tile?: TileRef,
    /** Creates the execution that plays for a computer player. */
    private readonly createAiExecution?: (player: Player) => Execution,
  ) {}

  init(game: Game): void {
    this.game = game;
  }

  tick(): void {
    this.active = false;
    const { game, info } = this;
    if (!game.inSpawnPhase()) return;
    const player = game.hasPlayer(info.id) ? game.player(info.id) : game.addPlayer(info);
    // Read before `applySpawn`, because the last line still has to know whether this was the first
    // placement.
    const isFirst = !player.hasSpawned();
    if (game.config().isRandomSpawn() && !isFirst) return;

    const placement = findSpawnPlacement(game, this.gameID, info, this.tile);
    if (!placement.ok) {
      verboseLog(`SpawnExecution: cannot spawn ${info.name} (${placement.reason})`);
      return;
    }
    applySpawn(game, player, placement.spawn);
    // Only after the first placement, so that choosing again does not start a second computer
    // opponent for the same player.
    if (isFirst && this.createAiExecution) game.addExecution(this.createAiExecution(player));
  }

  isActive(): boolean {
    return this.active;
  }

  activeDuringSpawnPhase(): boolean {
    return true;
  }
}
