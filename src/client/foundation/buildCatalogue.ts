import { type BuildableType, UnitType } from "../../protocol/vocabulary";
import type { KeybindAction } from "./settings/keybinds";
import type { TextKeyPart } from "./text/textKeys";

export interface CatalogueEntry {
  /** The part that the keys of the unit's texts share, such as "city" in `unit_type.city`. */
  readonly text: TextKeyPart<"unit_type."> &
    TextKeyPart<"build_menu.desc."> &
    TextKeyPart<"user_setting.build_"> &
    TextKeyPart<"user_setting.build_", "_desc">;
  /** The name of the unit's picture in /images, without ".svg". */
  readonly icon: string;
  /** The action of the key that builds the unit. */
  readonly action: KeybindAction;
}

/** All units that players build or launch, in the order of the build bar and of its keys. */
export const buildCatalogue: Readonly<Record<BuildableType, CatalogueEntry>> = {
  [UnitType.City]: { text: "city", icon: "CityIconWhite", action: "buildCity" },
  [UnitType.Factory]: { text: "factory", icon: "FactoryIconWhite", action: "buildFactory" },
  [UnitType.Port]: { text: "port", icon: "PortIcon", action: "buildPort" },
  [UnitType.DefensePost]: {
    text: "defense_post",
    icon: "ShieldIconWhite",
    action: "buildDefensePost",
  },
  [UnitType.MissileSilo]: {
    text: "missile_silo",
    icon: "MissileSiloIconWhite",
    action: "buildMissileSilo",
  },
  [UnitType.SAMLauncher]: {
    text: "sam_launcher",
    icon: "SamLauncherIconWhite",
    action: "buildSamLauncher",
  },
  [UnitType.Warship]: { text: "warship", icon: "BattleshipIconWhite", action: "buildWarship" },
  [UnitType.AtomBomb]: { text: "atom_bomb", icon: "NukeIconWhite", action: "buildAtomBomb" },
  [UnitType.HydrogenBomb]: {
    text: "hydrogen_bomb",
    icon: "MushroomCloudIconWhite",
    action: "buildHydrogenBomb",
  },
  [UnitType.MIRV]: { text: "mirv", icon: "MIRVIcon", action: "buildMIRV" },
};

/** The rows of the build menu. */
export const menuRows = arrange([
  UnitType.AtomBomb,
  UnitType.MIRV,
  UnitType.HydrogenBomb,
  UnitType.Warship,
  UnitType.Port,
  UnitType.MissileSilo,
  UnitType.SAMLauncher,
  UnitType.DefensePost,
  UnitType.City,
  UnitType.Factory,
]);

/** The build buttons at both edges of a touch screen, from top to bottom. */
export const [leftRail, rightRail] = arrange(
  [UnitType.City, UnitType.Factory, UnitType.Port, UnitType.DefensePost, UnitType.SAMLauncher],
  [UnitType.Warship, UnitType.MissileSilo, UnitType.AtomBomb, UnitType.HydrogenBomb, UnitType.MIRV],
);

/** The units that a host can disable for a match. */
export const [unitTypeOptions] = arrange([
  UnitType.City,
  UnitType.DefensePost,
  UnitType.Port,
  UnitType.Warship,
  UnitType.TransportShip,
  UnitType.MissileSilo,
  UnitType.SAMLauncher,
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.MIRV,
  UnitType.Factory,
]);

/** If two units have the same key, the key builds the first of them in this list. */
export const [keyOrder] = arrange([
  UnitType.City,
  UnitType.Factory,
  UnitType.Port,
  UnitType.DefensePost,
  UnitType.MissileSilo,
  UnitType.SAMLauncher,
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.Warship,
  UnitType.MIRV,
]);

/** Returns the rows. The compiler reports every buildable unit that is missing in them. */
function arrange<const Rows extends readonly (readonly UnitType[])[]>(
  ...rows: Rows & Readonly<Record<Exclude<BuildableType, Rows[number][number]>, unknown>>
): Rows {
  return rows;
}

/** The unit types that are keys of the table, in its order. */
export function typesOf<Type extends UnitType>(table: Readonly<Record<Type, unknown>>): Type[] {
  return Object.keys(table) as Type[];
}
