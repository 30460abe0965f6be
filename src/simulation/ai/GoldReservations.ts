import type { UnitType } from "../../protocol/vocabulary";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/**
 * Gold that is reserved for the orders of this tick. Orders are paid in a later tick, so the same
 * gold could otherwise pay for several.
 */
export class GoldReservations {
  private tick = 0;
  private readonly reserved = new Map<Player, bigint>();

  constructor(private readonly game: Game) {}

  available(player: Player): bigint {
    return player.gold() - this.reservedBy(player);
  }

  /** Must be called for every order that costs gold. */
  reserve(player: Player, type: UnitType): void {
    this.reserved.set(player, this.reservedBy(player) + player.costOf(type));
  }

  private reservedBy(player: Player): bigint {
    if (this.tick !== this.game.ticks()) {
      this.tick = this.game.ticks();
      this.reserved.clear();
    }
    return this.reserved.get(player) ?? 0n;
  }
}
