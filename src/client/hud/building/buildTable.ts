import { type BuildableType, NUKE_UNIT_TYPES } from "../../../protocol/vocabulary";
import { buildCatalogue, menuRows } from "../../foundation/buildCatalogue";
import type { TextKey } from "../../foundation/text/textKeys";

export interface BuildTableEntry {
  readonly unitType: BuildableType;
  /** The path of a picture in /images. */
  readonly icon: string;
  readonly key: TextKey;
  readonly description: TextKey;
  /** Whether the menus show how many of them the player has. */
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

/** The rows of the build menu. */
export const buildTable: readonly (readonly BuildTableEntry[])[] = menuRows.map((row) =>
  row.map(entryOf),
);

export const buildEntries: readonly BuildTableEntry[] = buildTable.flat();

/** The entries of some types, in the order of the types. */
export function buildEntriesOf(types: readonly BuildableType[]): BuildTableEntry[] {
  return types.map(entryOf);
}
