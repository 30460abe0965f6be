import { type EmbargoEventUpdate, GameUpdateType } from "../../../protocol/match/gameUpdates";
import type { Game } from "../../model/Game";
import type { Embargo, Player } from "../../model/Player";

/** Whom a player refuses to trade with. */
export class Embargoes {
  private readonly byID = new Map<string, Embargo>();
  // New ones after every change, so that they may be kept.
  private idSet: Set<string> | null = null;
  private entries: readonly Embargo[] | null = null;

  constructor(
    private readonly game: Game,
    private readonly player: Player,
  ) {}

  has(other: Player): boolean {
    return this.byID.has(other.id());
  }

  list(): readonly Embargo[] {
    this.entries ??= [...this.byID.values()];
    return this.entries;
  }

  ids(): Set<string> {
    this.idSet ??= new Set(this.byID.keys());
    return this.idSet;
  }

  /** Renews a temporary embargo; a permanent one stays as it is. */
  start(target: Player, isTemporary: boolean): void {
    if (this.isPermanent(target)) return;
    this.byID.set(target.id(), { createdAt: this.game.ticks(), isTemporary, target });
    this.changed("start", target);
  }

  stop(target: Player): void {
    this.byID.delete(target.id());
    this.changed("stop", target);
  }

  stopTemporary(target: Player): void {
    if (!this.isPermanent(target)) this.stop(target);
  }

  private isPermanent(target: Player): boolean {
    return this.byID.get(target.id())?.isTemporary === false;
  }

  private changed(event: EmbargoEventUpdate["event"], target: Player): void {
    this.idSet = null;
    this.entries = null;
    this.game.addUpdate({
      type: GameUpdateType.EmbargoEvent,
      event,
      playerID: this.player.smallID(),
      embargoedID: target.smallID(),
    });
  }
}
