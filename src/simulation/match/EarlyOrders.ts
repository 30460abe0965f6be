import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";

/** Of each client's orders the last few can matter; all others would only hold up the start. */
const KEPT_PER_CLIENT = 10;

/** What people order while they still choose their places, and what then begins at once. */
export class EarlyOrders {
  private readonly byClient = new Map<string, Execution[]>();

  constructor(private readonly game: Game) {}

  /** Answers whether the order has to wait. */
  holds(clientID: string, order: Execution): boolean {
    if (!this.game.inSpawnPhase() || order.activeDuringSpawnPhase?.()) return false;
    const orders = this.byClient.get(clientID) ?? [];
    this.byClient.set(clientID, orders);
    orders.push(order);
    if (orders.length > KEPT_PER_CLIENT) orders.shift();
    return true;
  }

  /** All that waited, once everybody has a place. */
  release(): Execution[] {
    if (this.byClient.size === 0 || this.game.inSpawnPhase()) return [];
    const orders = [...this.byClient.values()].flat();
    this.byClient.clear();
    return orders;
  }
}
