import { UnitType } from "../../../protocol/vocabulary";

export interface BuildTableEntry {
  readonly unitType: UnitType;
  /** A picture in /images. */
  readonly icon: string;
  /** The keys of the texts. */
  readonly key: string;
  readonly description: string;
  /** Whether it tells how many of them the player has. */
  readonly countable: boolean;
}

function entry(
  unitType: UnitType,
  name: string,
  icon: string,
  { countable = true } = {},
): BuildTableEntry {
  return {
    unitType,
    icon: `/images/${icon}.svg`,
    key: `unit_type.${name}`,
    description: `build_menu.desc.${name}`,
    countable,
  };
}

/** What can be built, row by row, as the build menu shows it. */
export const buildTable: readonly (readonly BuildTableEntry[])[] = [
  [
    entry(UnitType.AtomBomb, "atom_bomb", "NukeIconWhite", { countable: false }),
    entry(UnitType.MIRV, "mirv", "MIRVIcon", { countable: false }),
    entry(UnitType.HydrogenBomb, "hydrogen_bomb", "MushroomCloudIconWhite", { countable: false }),
    entry(UnitType.Warship, "warship", "BattleshipIconWhite"),
    entry(UnitType.Port, "port", "PortIcon"),
    entry(UnitType.MissileSilo, "missile_silo", "MissileSiloIconWhite"),
    entry(UnitType.SAMLauncher, "sam_launcher", "SamLauncherIconWhite"),
    entry(UnitType.DefensePost, "defense_post", "ShieldIconWhite"),
    entry(UnitType.City, "city", "CityIconWhite"),
    entry(UnitType.Factory, "factory", "FactoryIconWhite"),
  ],
];

export const buildEntries: readonly BuildTableEntry[] = buildTable.flat();

/** The entries of some types, in the order of the types. */
export function buildEntriesOf(types: readonly UnitType[]): BuildTableEntry[] {
  return types.flatMap((type) => buildEntries.filter((entry) => entry.unitType === type));
}
