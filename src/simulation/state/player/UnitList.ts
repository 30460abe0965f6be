import { structureTypes, type UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../model/Unit";

/**
 * A player's units in order of acquisition. Every change makes new lists, so that a
 * walk is not disturbed by the captures and losses that it brings about.
 */
export class UnitList {
  private all: readonly Unit[] = [];
  private standing: readonly Unit[] = [];
  private readonly byType = new Map<UnitType, readonly Unit[]>();

  add(unit: Unit): void {
    this.all = [...this.all, unit];
    if (structureTypes.has(unit.type())) this.standing = [...this.standing, unit];
    this.byType.set(unit.type(), [...this.ofType(unit.type()), unit]);
  }

  remove(unit: Unit): void {
    const isOther = (other: Unit) => other !== unit;
    this.all = this.all.filter(isOther);
    if (structureTypes.has(unit.type())) this.standing = this.standing.filter(isOther);
    this.byType.set(unit.type(), this.ofType(unit.type()).filter(isOther));
  }

  /** All units when no type is given. */
  ofTypes(types: readonly UnitType[]): readonly Unit[] {
    if (types.length === 0) return this.all;
    if (types.length === 1) return this.ofType(types[0]);
    return this.all.filter((unit) => types.includes(unit.type()));
  }

  structures(): readonly Unit[] {
    return this.standing;
  }

  ofType(type: UnitType): readonly Unit[] {
    return this.byType.get(type) ?? [];
  }

  hash(): number {
    let hash = 0;
    for (const unit of this.all) hash += unit.hash();
    return hash;
  }
}
