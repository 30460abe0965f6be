import { structureTypes, type UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../model/Unit";

/**
 * A player's units, in the order in which the player got them. Every change creates new arrays, so
 * that loops may capture or delete units.
 */
export class UnitList {
  private all: readonly Unit[] = [];
  private structureUnits: readonly Unit[] = [];
  private readonly byType = new Map<UnitType, readonly Unit[]>();

  add(unit: Unit): void {
    this.all = [...this.all, unit];
    if (structureTypes.has(unit.type())) this.structureUnits = [...this.structureUnits, unit];
    this.byType.set(unit.type(), [...this.ofType(unit.type()), unit]);
  }

  remove(unit: Unit): void {
    const isOther = (other: Unit) => other !== unit;
    this.all = this.all.filter(isOther);
    if (structureTypes.has(unit.type())) this.structureUnits = this.structureUnits.filter(isOther);
    this.byType.set(unit.type(), this.ofType(unit.type()).filter(isOther));
  }

  /** Returns all units if `types` is empty. */
  ofTypes(types: readonly UnitType[]): readonly Unit[] {
    if (types.length === 0) return this.all;
    if (types.length === 1) return this.ofType(types[0]);
    return this.all.filter((unit) => types.includes(unit.type()));
  }

  structures(): readonly Unit[] {
    return this.structureUnits;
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
