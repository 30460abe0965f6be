import { UnitType } from "../../../protocol/vocabulary";
import { buildCatalogue, type CatalogueEntry } from "../buildCatalogue";
import type { TextKey } from "./textKeys";
import { translate } from "./translate";

const built: Partial<Record<string, CatalogueEntry>> = buildCatalogue;
/** What nobody builds, but a lobby can leave out or a message tell of. */
const otherKeys: Partial<Record<string, TextKey>> = {
  [UnitType.TransportShip]: "unit_type.boat",
  [UnitType.TradeShip]: "player_stats_table.unit.trade",
  [UnitType.MIRVWarhead]: "player_stats_table.unit.mirvw",
  [UnitType.Train]: "unit_type.train",
};

/** The simulation names its units in English. */
export function unitName(type: string): string {
  const entry = built[type];
  const key: TextKey | undefined = entry ? `unit_type.${entry.text}` : otherKeys[type];
  return key ? translate(key) : type;
}
