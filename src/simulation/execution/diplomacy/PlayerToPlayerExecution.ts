import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** One action of a player towards another player. It happens once, in the first tick. */
export abstract class PlayerToPlayerExecution implements Execution {
  protected game!: Game;
  private other: Player | null = null;
  private active = true;

  constructor(
    protected readonly player: Player,
    private readonly otherID: string,
    /** The other player's role in log messages. */
    private readonly role: string,
  ) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    if (game.hasPlayer(this.otherID)) {
      this.other = game.player(this.otherID);
      this.prepare(this.other, ticks);
    } else {
      console.warn(`${this.role} ${this.otherID} not found`);
      this.active = false;
    }
  }

  tick(ticks: number): void {
    if (this.other === null) throw new Error("Not initialized");
    this.active = false;
    this.act(this.other, ticks);
  }

  isActive(): boolean {
    return this.active;
  }

  /** Runs one tick before `act`. */
  protected prepare(_other: Player, _ticks: number): void {}

  protected abstract act(other: Player, ticks: number): void;
}
