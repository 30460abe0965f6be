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
  /** Who launched it, by small id. */
  ownerSmallId?: number;
  /** When a MIRV fell apart into its warheads. */
  splitAt?: number;
}

const inboundBombKind: Partial<Record<MessageType, BombKind>> = {
  [MessageType.NUKE_INBOUND]: "atom",
  [MessageType.HYDROGEN_BOMB_INBOUND]: "hydrogen",
  [MessageType.MIRV_INBOUND]: "mirv",
};

/** By then every warhead has struck or been stopped. */
const WARHEAD_TICKS = 20;

/** The bombs on their way to the player at this screen. */
export class InboundBombs {
  private readonly activeInboundBombs = new Map<number, InboundBomb>();

  constructor(private readonly game: GameView) {}

  get count(): number {
    return this.activeInboundBombs.size;
  }

  clear(): void {
    this.activeInboundBombs.clear();
  }

  /** `isOver` knows the bombs that are no longer in the air. */
  trackIncomingBombs(updates: GameUpdates, isOver: (unitID: number) => boolean): void {
    const me = this.game.myPlayer()?.smallID();
    for (const { unitID, playerID, messageType } of updates[GameUpdateType.UnitIncoming]) {
      const kind = inboundBombKind[messageType];
      if (!kind || playerID !== me || isOver(unitID)) continue;
      const ownerSmallId = this.game.unit(unitID)?.ownerID();
      this.activeInboundBombs.set(unitID, { kind, ownerSmallId });
    }
  }

  /** Answers whether the bomb was meant for the player. */
  remove(id: number): boolean {
    return this.activeInboundBombs.delete(id);
  }

  split({ id, ownerID }: UnitUpdate): void {
    const bomb = this.activeInboundBombs.get(id);
    if (!bomb) return;
    bomb.ownerSmallId = ownerID;
    bomb.splitAt = this.game.ticks();
  }

  /** Nobody tells which MIRV a warhead came from. Answers whether one of them is over. */
  clearInboundMirvsForWarheadOwners(owners: ReadonlySet<number>): boolean {
    let isAnyOver = false;
    for (const [id, { kind, ownerSmallId }] of this.activeInboundBombs) {
      if (kind !== "mirv" || ownerSmallId === undefined || !owners.has(ownerSmallId)) continue;
      if (this.game.unit(id)?.isActive()) continue;
      this.remove(id);
      isAnyOver = true;
    }
    return isAnyOver;
  }

  /** A MIRV of which no warhead came through. */
  clearSpentMirvs(): void {
    for (const [id, { splitAt }] of this.activeInboundBombs) {
      if (splitAt !== undefined && this.game.ticks() - splitAt >= WARHEAD_TICKS) this.remove(id);
    }
  }
}
