import { type EmbargoEventUpdate, GameUpdateType } from "../../../protocol/match/gameUpdates";
import type { Game } from "../../model/Game";
import type { Embargo, Player } from "../../model/Player";
import { TradeNews } from "./TradeNews";

/** Whom a player refuses to trade with. */
export class Embargoes {
  /** By the target's small id. */
  private readonly bySmallID = new Map<number, Embargo>();
  // New ones after every change, so that they may be kept.
  private idSet: Set<string> | null = null;
  private entries: readonly Embargo[] | null = null;

  constructor(
    private readonly game: Game,
    private readonly player: Player,
  ) {}

  has(other: Player): boolean {
    return this.bySmallID.has(other.smallID());
  }

  list(): readonly Embargo[] {
    this.entries ??= [...this.bySmallID.values()];
    return this.entries;
  }

  ids(): Set<string> {
    this.idSet ??= new Set(this.list().map(({ target }) => target.id()));
    return this.idSet;
  }

  /** Renews a temporary embargo; a permanent one stays as it is. */
  start(target: Player, isTemporary: boolean): void {
    if (this.isPermanent(target)) return;
    this.bySmallID.set(target.smallID(), { createdAt: this.game.ticks(), isTemporary, target });
    this.changed("start", target);
  }

  stop(target: Player): void {
    this.bySmallID.delete(target.smallID());
    this.changed("stop", target);
  }

  stopTemporary(target: Player): void {
    if (!this.isPermanent(target)) this.stop(target);
  }

  private isPermanent(target: Player): boolean {
    return this.bySmallID.get(target.smallID())?.isTemporary === false;
  }

  private changed(event: EmbargoEventUpdate["event"], target: Player): void {
    this.idSet = null;
    this.entries = null;
    this.game.companion(TradeNews).count++;
    this.game.addUpdate({
      type: GameUpdateType.EmbargoEvent,
      event,
      playerID: this.player.smallID(),
      embargoedID: target.smallID(),
    });
  }
}
