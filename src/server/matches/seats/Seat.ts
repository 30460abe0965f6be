import { z } from "zod";
import { PlayerCosmeticsSchema } from "../../../protocol/cosmetics/cosmetics";
import { IdSchema, UsernameSchema } from "../../../protocol/fieldSchemas";
import type { Connection } from "./Connection";
import { OrderBudget } from "./OrderBudget";

export const SeatRecordSchema = z.object({
  /** By this the others know the player. */
  clientID: IdSchema,
  /** By this the server knows the player. Other players never hear of this id. */
  persistentId: z.string(),
  username: UsernameSchema,
  cosmetics: PlayerCosmeticsSchema.optional(),
  /** Made the lobby: changes, starts and pauses the match, and sends players away. */
  isCreator: z.boolean(),
  isKicked: z.boolean(),
});
export type SeatRecord = z.infer<typeof SeatRecordSchema>;

/** A player may have the match open in more than one page. */
const maxConnections = 3;
/** A player's place in a match, also while the player is away. */
export class Seat {
  readonly connections = new Set<Connection>();
  readonly orders = new OrderBudget();
  /** The match has been told that the player is gone. */
  isMarkedAbsent = false;
  /** The IP address of a guest's last join. */
  guestIpAddress?: string;
  private emptySince = Date.now();
  private isAwaited = true;

  constructor(
    readonly record: SeatRecord,
    /** Called when a connection comes or goes. */
    private readonly onChange: () => void,
  ) {}

  get clientID(): string {
    return this.record.clientID;
  }

  get isConnected(): boolean {
    return this.connections.size > 0;
  }

  isAbsent(afterMs: number): boolean {
    return !this.isConnected && (!this.isAwaited || this.isEmptyFor(afterMs));
  }

  /** A player who has said goodbye may have reloaded the page. */
  isEmptyFor(ms: number): boolean {
    return !this.isConnected && Date.now() - this.emptySince >= ms;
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

  /** The match does not wait for players who say goodbye. */
  disconnect(connection: Connection, isGoodbye: boolean): void {
    if (!this.connections.delete(connection)) return;
    this.onChange();
    if (this.isConnected) return;
    this.emptySince = Date.now();
    if (isGoodbye) this.stopWaiting();
  }

  /** A player without a line is gone from now on, not only after a while. */
  stopWaiting(): void {
    this.isAwaited = false;
  }
}
