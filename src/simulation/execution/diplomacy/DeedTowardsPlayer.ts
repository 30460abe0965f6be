import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** Something that one player does to another, once, on its first tick. */
export abstract class DeedTowardsPlayer implements Execution {
  protected game!: Game;
  private other: Player | null = null;
  private active = true;

  constructor(
    protected readonly player: Player,
    private readonly otherID: string,
    /** What the other one is called in the log. */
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

  /** What has to be settled one tick before. */
  protected prepare(_other: Player, _ticks: number): void {}

  protected abstract act(other: Player, ticks: number): void;
}
