import { UnitType } from "../../../protocol/vocabulary";
import { buildCatalogue, type CatalogueEntry } from "../buildCatalogue";
import type { TextKey } from "./textKeys";
import { translate } from "./translate";

const buildable: Partial<Record<string, CatalogueEntry>> = buildCatalogue;
/** Units without a place in the build menu. They appear in lobby settings and messages. */
const otherKeys: Partial<Record<string, TextKey>> = {
  [UnitType.TransportShip]: "unit_type.boat",
  [UnitType.TradeShip]: "player_stats_table.unit.trade",
  [UnitType.MIRVWarhead]: "player_stats_table.unit.mirvw",
  [UnitType.Train]: "unit_type.train",
};

/** Translates a unit type, whose value is its English name. */
export function unitName(type: string): string {
  const entry = buildable[type];
  const key: TextKey | undefined = entry ? `unit_type.${entry.text}` : otherKeys[type];
  return key ? translate(key) : type;
}
