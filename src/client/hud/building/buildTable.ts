import { type BuildableType, NUKE_UNIT_TYPES } from "../../../protocol/vocabulary";
import { buildCatalogue, menuRows } from "../../foundation/buildCatalogue";
import type { TextKey } from "../../foundation/text/textKeys";

export interface BuildTableEntry {
  readonly unitType: BuildableType;
  /** A picture in /images. */
  readonly icon: string;
  readonly key: TextKey;
  readonly description: TextKey;
  /** Whether it tells how many of them the player has. */
  readonly countable: boolean;
}

function entryOf(unitType: BuildableType): BuildTableEntry {
  const { text, icon } = buildCatalogue[unitType];
  return {
    unitType,
    icon: `/images/${icon}.svg`,
    key: `unit_type.${text}`,
    description: `build_menu.desc.${text}`,
    countable: !NUKE_UNIT_TYPES.has(unitType),
  };
}

/** What can be built, row by row, as the build menu shows it. */
export const buildTable: readonly (readonly BuildTableEntry[])[] = menuRows.map((row) =>
  row.map(entryOf),
);

export const buildEntries: readonly BuildTableEntry[] = buildTable.flat();

/** The entries of some types, in the order of the types. */
export function buildEntriesOf(types: readonly BuildableType[]): BuildTableEntry[] {
  return types.map(entryOf);
}
