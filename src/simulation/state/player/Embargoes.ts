import { type EmbargoEventUpdate, GameUpdateType } from "../../../protocol/match/gameUpdates";
import type { Game } from "../../model/Game";
import type { Embargo, Player } from "../../model/Player";
import { TradeChanges } from "../../model/TradeChanges";

/** The embargoes of one player against others. */
export class Embargoes {
  /** Embargoes by the small id of the target. */
  private readonly bySmallID = new Map<number, Embargo>();
  // Caches. Every change creates new objects, so that callers may keep the old ones.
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

  /** Replaces a temporary embargo, but never a permanent one. */
  start(target: Player, isTemporary: boolean): void {
    if (this.isPermanent(target)) return;
    this.bySmallID.set(target.smallID(), { createdAt: this.game.ticks(), isTemporary, target });
    this.recordChange("start", target);
  }

  stop(target: Player): void {
    this.bySmallID.delete(target.smallID());
    this.recordChange("stop", target);
  }

  stopTemporary(target: Player): void {
    if (!this.isPermanent(target)) this.stop(target);
  }

  private isPermanent(target: Player): boolean {
    return this.bySmallID.get(target.smallID())?.isTemporary === false;
  }

  private recordChange(event: EmbargoEventUpdate["event"], target: Player): void {
    this.idSet = null;
    this.entries = null;
    this.game.singleton(TradeChanges).count++;
    this.game.addUpdate({
      type: GameUpdateType.EmbargoEvent,
      event,
      playerID: this.player.smallID(),
      embargoedID: target.smallID(),
    });
  }
}
