import {
  type GameUpdates,
  GameUpdateType,
  type UnitUpdate,
} from "../../../protocol/match/gameUpdates";
import { MessageType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";

type BombKind = "atom" | "hydrogen" | "mirv";

interface InboundBomb {
  kind: BombKind;
  /** The small id of the player who launched the bomb. */
  ownerSmallId?: number;
  /** The tick in which a MIRV has split into its warheads. */
  splitAt?: number;
}

const inboundBombKind: Partial<Record<MessageType, BombKind>> = {
  [MessageType.NUKE_INBOUND]: "atom",
  [MessageType.HYDROGEN_BOMB_INBOUND]: "hydrogen",
  [MessageType.MIRV_INBOUND]: "mirv",
};

/** After this time, all warheads of a MIRV have hit or were shot down. */
const WARHEAD_TICKS = 20;

/** The bombs that are on their way to this page's player. */
export class InboundBombs {
  private readonly activeInboundBombs = new Map<number, InboundBomb>();

  constructor(private readonly game: GameView) {}

  get count(): number {
    return this.activeInboundBombs.size;
  }

  clear(): void {
    this.activeInboundBombs.clear();
  }

  /** `isOver` returns whether a bomb is no longer in the air. */
  trackIncomingBombs(updates: GameUpdates, isOver: (unitID: number) => boolean): void {
    const me = this.game.myPlayer()?.smallID();
    for (const { unitID, playerID, messageType } of updates[GameUpdateType.UnitIncoming]) {
      const kind = inboundBombKind[messageType];
      if (!kind || playerID !== me || isOver(unitID)) continue;
      const ownerSmallId = this.game.unit(unitID)?.ownerID();
      this.activeInboundBombs.set(unitID, { kind, ownerSmallId });
    }
  }

  /** Returns whether the bomb was on its way to the player. */
  remove(id: number): boolean {
    return this.activeInboundBombs.delete(id);
  }

  split({ id, ownerID }: UnitUpdate): void {
    const bomb = this.activeInboundBombs.get(id);
    if (!bomb) return;
    bomb.ownerSmallId = ownerID;
    bomb.splitAt = this.game.ticks();
  }

  /** Warheads don't name their MIRV, so this removes all split MIRVs of the owners, if any. */
  clearInboundMirvsForWarheadOwners(owners: ReadonlySet<number>): boolean {
    let hasRemoved = false;
    for (const [id, { kind, ownerSmallId }] of this.activeInboundBombs) {
      if (kind !== "mirv" || ownerSmallId === undefined || !owners.has(ownerSmallId)) continue;
      if (this.game.unit(id)?.isActive()) continue;
      this.remove(id);
      hasRemoved = true;
    }
    return hasRemoved;
  }

  /** Removes MIRVs whose warheads were all shot down. */
  clearSpentMirvs(): void {
    for (const [id, { splitAt }] of this.activeInboundBombs) {
      if (splitAt !== undefined && this.game.ticks() - splitAt >= WARHEAD_TICKS) this.remove(id);
    }
  }
}
