import type { UnitType } from "../../protocol/vocabulary";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/**
 * What computer players can still spend. An order is paid for when it is carried out, in a
 * later tick, so that the same gold would buy everything that one turn thinks of.
 */
export class Purses {
  private tick = 0;
  private readonly promised = new Map<Player, bigint>();

  constructor(private readonly game: Game) {}

  left(player: Player): bigint {
    return player.gold() - this.promisedBy(player);
  }

  /** To be called with every order of something that costs gold. */
  promise(player: Player, type: UnitType): void {
    this.promised.set(player, this.promisedBy(player) + player.costOf(type));
  }

  private promisedBy(player: Player): bigint {
    if (this.tick !== this.game.ticks()) {
      this.tick = this.game.ticks();
      this.promised.clear();
    }
    return this.promised.get(player) ?? 0n;
  }
}
