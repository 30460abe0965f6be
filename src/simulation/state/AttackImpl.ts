/*
 * Tracks a running attack: its fixed order, its remaining troops and how far a retreat has gone.
 * It moves no troops and conquers no land itself; callers do that and report back through the
 * setters. The border set belongs to the order and is shared, so tiles added by its owner show at
 * once in the size and the position.
 */
import { Cell } from "../board/Cell";
import type { ReadonlyGameMap, TileRef } from "../board/GameMap";
import type { Attack, FrontTiles } from "../model/Attack";
import type { Player } from "../model/Player";
import type { TerraNullius } from "../model/TerraNullius";

interface AttackOrder {
  id: string;
  attacker: Player;
  target: Player | TerraNullius;
  troops: number;
  sourceTile: TileRef | null;
  startTick: number;
  border: FrontTiles;
}

export class AttackImpl implements Attack {
  private currentTroops: number;
  private active = true;
  /**
   * A retreat has two stages: first the order, then its completion. Each flag is set once and
   * never cleared.
   */
  private retreatOrdered = false;
  private retreatDone = false;

  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly order: AttackOrder,
    /** Removes the attack from the lists of the attacker and the target. */
    private readonly removeFromLists: (attack: Attack) => void,
  ) {
    this.currentTroops = order.troops;
  }

  id(): string {
    return this.order.id;
  }

  attacker(): Player {
    return this.order.attacker;
  }

  target(): Player | TerraNullius {
    return this.order.target;
  }

  sourceTile(): TileRef | null {
    return this.order.sourceTile;
  }

  startTick(): number {
    return this.order.startTick;
  }

  troops(): number {
    return this.currentTroops;
  }

  setTroops(troops: number): void {
    // Losses can exceed what is left, so the number stops at 0. The attack stays active until
    // `delete` is called.
    this.currentTroops = Math.max(0, troops);
  }

  isActive(): boolean {
    return this.active;
  }

  delete(): void {
    // The attack still counts as active while it is being removed from the lists.
    this.removeFromLists(this);
    this.active = false;
  }

  retreating(): boolean {
    return this.retreatOrdered;
  }

  orderRetreat(): void {
    this.retreatOrdered = true;
  }

  retreated(): boolean {
    return this.retreatDone;
  }

  executeRetreat(): void {
    this.retreatDone = true;
  }

  borderSize(): number {
    return this.order.border.size;
  }

  averagePosition(): Cell | null {
    const { border, sourceTile } = this.order;
    // Without a front, the landing tile stands in. An attack over land has no such tile and so no
    // position.
    if (border.size === 0) return sourceTile === null ? null : this.map.cell(sourceTile);
    let x = 0;
    let y = 0;
    for (const tile of border) {
      x += this.map.x(tile);
      y += this.map.y(tile);
    }
    // The average can lie between tiles, so the cell may have fractional coordinates.
    return new Cell(x / border.size, y / border.size);
  }
}
