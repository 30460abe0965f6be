import { z } from "zod";
import { PlayerCosmeticsSchema } from "../../../protocol/cosmetics/cosmetics";
import { IdSchema, UsernameSchema } from "../../../protocol/fieldSchemas";
import type { Connection } from "./Connection";
import { OrderBudget } from "./OrderBudget";

export const SeatRecordSchema = z.object({
  /** The id that all players of the match see. */
  clientID: IdSchema,
  /** Other players must never learn this id, since they could play under it. */
  persistentId: z.string(),
  username: UsernameSchema,
  cosmetics: PlayerCosmeticsSchema.optional(),
  /** The creator of a lobby can change, start and pause the match, and kick players. */
  isCreator: z.boolean(),
  isKicked: z.boolean(),
  /** The player's account, or the IP address of a guest. Missing in matches of old builds. */
  owner: z.string().optional(),
});
export type SeatRecord = z.infer<typeof SeatRecordSchema>;

/** A player can have the match open in several pages. */
const maxConnections = 3;

/** A player's seat in a match. It stays while the player is disconnected. */
export class Seat {
  readonly connections = new Set<Connection>();
  readonly orders = new OrderBudget();
  /** Whether the simulation counts the player as absent. */
  isMarkedAbsent = false;
  private emptySince = performance.now();
  /** False once the player has left on purpose. */
  private isAwaited = true;

  constructor(
    readonly record: SeatRecord,
    /** Called when a connection is added or removed. */
    private readonly onChange: () => void,
  ) {}

  get clientID(): string {
    return this.record.clientID;
  }

  /** The owner whose limits the player uses up, as `limitsOf` counts them. */
  get owner(): string {
    return this.record.owner ?? this.record.persistentId;
  }

  get isConnected(): boolean {
    return this.connections.size > 0;
  }

  isAbsent(afterMs: number): boolean {
    return !this.isConnected && (!this.isAwaited || this.isEmptyFor(afterMs));
  }

  /** Treats players who have left like lost connections: their pages may be reloading. */
  isEmptyFor(ms: number): boolean {
    return !this.isConnected && performance.now() - this.emptySince >= ms;
  }

  connect(connection: Connection): void {
    this.isAwaited = true;
    const [oldest] = this.connections;
    this.connections.add(connection);
    this.onChange();
    if (this.connections.size <= maxConnections) return;
    this.connections.delete(oldest);
    oldest.close(1002, "player_not_in_game");
  }

  isLatest(connection: Connection): boolean {
    return [...this.connections].at(-1) === connection;
  }

  disconnect(connection: Connection, hasLeft: boolean): void {
    if (!this.connections.delete(connection)) return;
    this.onChange();
    if (this.isConnected) return;
    this.emptySince = performance.now();
    if (hasLeft) this.stopWaiting();
  }

  /** Counts a disconnected player as absent at once, not only after a while. */
  stopWaiting(): void {
    this.isAwaited = false;
  }
}
