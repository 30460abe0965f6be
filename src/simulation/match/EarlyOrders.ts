import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";

/** Limits the orders of each client, so that no client can slow down the start of the match. */
const MAX_PER_CLIENT = 10;

/** Orders that players give during the spawn phase, but that can only run after it. */
export class EarlyOrders {
  private readonly byClient = new Map<string, Execution[]>();

  constructor(private readonly game: Game) {}

  /** Returns true if the order can't run yet, and then keeps it for `release`. */
  defer(clientID: string, order: Execution): boolean {
    if (!this.game.inSpawnPhase() || order.activeDuringSpawnPhase?.()) return false;
    const orders = this.byClient.get(clientID) ?? [];
    this.byClient.set(clientID, orders);
    orders.push(order);
    if (orders.length > MAX_PER_CLIENT) orders.shift();
    return true;
  }

  /** Removes and returns the deferred orders once the spawn phase is over. */
  release(): Execution[] {
    if (this.byClient.size === 0 || this.game.inSpawnPhase()) return [];
    const orders = [...this.byClient.values()].flat();
    this.byClient.clear();
    return orders;
  }
}
