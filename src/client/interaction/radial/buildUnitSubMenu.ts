/*
 * Creates the items of the ring for buildings or the ring for nukes and warships. A unit gets an
 * item if the match allows it, it suits the owner of the clicked land and it belongs to the
 * requested kind. Price, count and availability come from the build menu, so its buildables must
 * be set for the tile before the ring is created.
 */
import { nukeAndWarshipTypes, structureTypes, type UnitType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import { translate } from "../../foundation/text/translate";
import { type BuildTableEntry, buildEntries } from "../../hud/building/buildTable";
import type { MatchRules } from "../../session/view/MatchRules";
import type { MenuElement, MenuElementParams, TooltipItem } from "./MenuElement";
import { radialMenuColors } from "./radialMenuColors";

type Kind = "build" | "attack";

/**
 * Links each kind of ring to its unit types and the colour of its items.
 */
const kinds = {
  build: { types: structureTypes, color: radialMenuColors.building },
  attack: { types: nukeAndWarshipTypes, color: radialMenuColors.attack },
};

/** Buildings on the player's own land, nukes and warships everywhere else. */
function submenuUnitTypes(isOwnLand: boolean, rules: MatchRules): Set<UnitType> {
  const { types } = (isOwnLand ? kinds.build : kinds.attack).types;
  return new Set(types.filter((type) => !rules.isUnitDisabled(type)));
}

/** The items for all units of this kind. They are enabled or disabled once, when the ring opens. */
export function buildUnitSubMenu(kind: Kind, params: MenuElementParams): MenuElement[] {
  // Land without an owner counts as foreign, so it gets the attack types.
  const allowed = submenuUnitTypes(params.selected?.isMe() ?? false, params.game.config());
  return buildEntries
    .filter(({ unitType }) => allowed.has(unitType) && kinds[kind].types.has(unitType))
    .map((entry) => unitElement(kind, entry, params));
}

function unitElement(
  kind: Kind,
  entry: BuildTableEntry,
  { buildMenu }: MenuElementParams,
): MenuElement {
  // Read once and shared by `disabled` and `action`, so both agree for as long as the item exists.
  const isEnabled = buildMenu.canBuildOrUpgrade(entry);
  return {
    id: `${kind}_${entry.unitType}`,
    icon: entry.icon,
    color: kinds[kind].color,
    tooltipItems: describe(entry, buildMenu),
    disabled: () => !isEnabled,
    action({ playerActions, tile, closeMenu }) {
      // Looks the unit up by type in the parameters of the click. If the type isn't listed, the
      // menu stays open and nothing is sent.
      const unit = playerActions.buildableUnits.find(({ type }) => type === entry.unitType);
      if (!unit) return;
      if (isEnabled) buildMenu.sendBuildOrUpgrade(unit, tile);
      closeMenu();
    },
  };
}

function describe(entry: BuildTableEntry, buildMenu: MenuElementParams["buildMenu"]) {
  const lines: TooltipItem[] = [
    { key: entry.key, className: "title" },
    { key: entry.description, className: "description" },
    {
      text: translate("radial_menu.price", { amount: formatNumber(buildMenu.cost(entry)) }),
      className: "cost",
    },
  ];
  // Units that aren't countable get no line for their number.
  if (entry.countable) lines.push({ text: `${buildMenu.count(entry)}x`, className: "count" });
  return lines;
}
