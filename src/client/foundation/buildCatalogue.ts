import { type BuildableType, UnitType } from "../../protocol/vocabulary";
import type { KeybindAction } from "./settings/keybinds";
import type { TextKeyPart } from "./text/textKeys";

export interface CatalogueEntry {
  /** What its texts are called. */
  readonly text: TextKeyPart<"unit_type."> &
    TextKeyPart<"build_menu.desc."> &
    TextKeyPart<"user_setting.build_"> &
    TextKeyPart<"user_setting.build_", "_desc">;
  /** The name of its picture in /images. */
  readonly icon: string;
  /** What its key does. */
  readonly action: KeybindAction;
}

/** What players build and launch, in the order of the bar and of its keys. */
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

/** The build menu, row by row. */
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

/** At the edges of a touch screen, from the top down. */
export const [leftRail, rightRail] = arrange(
  [UnitType.City, UnitType.Factory, UnitType.Port, UnitType.DefensePost, UnitType.SAMLauncher],
  [UnitType.Warship, UnitType.MissileSilo, UnitType.AtomBomb, UnitType.HydrogenBomb, UnitType.MIRV],
);

/** What a host can leave out of a match. */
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

/** Where two share a key, the first one wins. */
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

/** Rows in an order of their own. The compiler names whatever has no place in them. */
function arrange<const Rows extends readonly (readonly UnitType[])[]>(
  ...rows: Rows & Readonly<Record<Exclude<BuildableType, Rows[number][number]>, unknown>>
): Rows {
  return rows;
}

/** In the order in which a table names them. */
export function typesOf<Type extends UnitType>(table: Readonly<Record<Type, unknown>>): Type[] {
  return Object.keys(table) as Type[];
}
