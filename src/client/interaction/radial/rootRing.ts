/*
 * Defines the items of the first ring and chooses which of them a tile gets. The choice depends on
 * who owns the tile, whether that player is an ally or a friend, and whether the alliance can be
 * extended. The items hold no state: each method works from the parameters it is given, so the
 * same objects serve every tile. Most actions send an order through the action handler and then
 * close the menu, while others open a further ring or a window.
 */
import { nukeAndWarshipTypes, structureTypes, UnitType } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import type { TextKey } from "../../foundation/text/textKeys";
import { buildEntriesOf } from "../../hud/building/buildTable";
import type { UnitView } from "../../session/view/UnitView";
import { buildUnitSubMenu } from "./buildUnitSubMenu";
import type { MenuElement, MenuElementParams, RootMenu, TooltipItem } from "./MenuElement";
import { radialMenuColors as colors } from "./radialMenuColors";

/** The largest Manhattan distance from the clicked tile, in tiles. */
const DELETE_RANGE = 5;

function isSelectedFriendly({ selected, myPlayer }: MenuElementParams): boolean {
  // In a team match, `isFriendly` is also true for the player's own land.
  return selected !== null && !selected.isMe() && selected.isFriendly(myPlayer);
}

/**
 * Land without an owner counts as not disconnected.
 */
function isSelectedDisconnected({ selected }: MenuElementParams): boolean {
  return selected?.isDisconnected() ?? false;
}

/** Friends who have disconnected get no help, and can be attacked. */
export function canHelpSelected(params: MenuElementParams): boolean {
  // The center button uses this test too, so helping with gold and helping with troops are offered
  // for the same players.
  return isSelectedFriendly(params) && !isSelectedDisconnected(params);
}

const descriptions = (...keys: TextKey[]): TooltipItem[] =>
  keys.map((key) => ({ key, className: "description" }));

const infoElement: MenuElement = {
  id: "info",
  icon: "/images/InfoIcon.svg",
  color: colors.info,
  tooltipItems: descriptions("help_modal.radial_info"),
  // There is nobody to show on land without an owner.
  disabled: ({ selected, game }) => !selected || game.inSpawnPhase(),
  action: ({ playerPanel, playerActions, tile }) => playerPanel.show(playerActions, tile),
};

const allyRequestElement: MenuElement = {
  id: "ally_request",
  icon: "/images/AllianceIconWhite.svg",
  color: colors.ally,
  tooltipItems: descriptions("help_modal.info_alliance"),
  // `interaction` may be absent, and the negated optional chain then disables the item. The other
  // alliance items rely on the same pattern.
  disabled: ({ playerActions }) => !playerActions.interaction?.canSendAllianceRequest,
  action({ playerActionHandler, myPlayer, selected, closeMenu }) {
    if (selected) playerActionHandler.handleAllianceRequest(myPlayer, selected);
    closeMenu();
  },
};

const allyExtendElement: MenuElement = {
  id: "ally_extend",
  icon: "/images/AllianceIconWhite.svg",
  color: colors.ally,
  tooltipItems: descriptions("events_display.renew_alliance"),
  renderType: "allyExtend",
  disabled: ({ playerActions }) => !playerActions.interaction?.allianceInfo?.canExtend,
  action({ playerActionHandler, selected, closeMenu }) {
    if (selected) playerActionHandler.handleExtendAlliance(selected);
    closeMenu();
  },
  // The prompt period is the full length of the timer. With a period of 300 ticks, an alliance
  // that ends at tick 1000 gives 0.5 at tick 850. At tick 600 the quotient is above 1 and is
  // clamped. Without an alliance the timer is full, and the minimum of 1 prevents a division by
  // zero.
  timerFraction({ playerActions, game }) {
    const alliance = playerActions.interaction?.allianceInfo;
    if (!alliance) return 1;
    const period = Math.max(1, game.config().allianceExtensionPromptOffset());
    return clamp((alliance.expiresAt - game.ticks()) / period, 0, 1);
  },
};

const allyBreakElement: MenuElement = {
  id: "ally_break",
  icon: "/images/TraitorIconWhite.svg",
  color: (params) =>
    params.selected?.isTraitor() || isSelectedDisconnected(params)
      ? colors.breakAllyNoDebuff
      : colors.breakAlly,
  tooltipItems: descriptions("help_modal.ally_betray"),
  disabled: ({ playerActions }) => !playerActions.interaction?.canBreakAlliance,
  action({ playerActionHandler, myPlayer, selected, closeMenu }) {
    if (selected) playerActionHandler.handleBreakAlliance(myPlayer, selected);
    closeMenu();
  },
};

const boatElement: MenuElement = {
  id: "boat",
  icon: "/images/BoatIconWhite.svg",
  color: colors.boat,
  tooltipItems: descriptions("help_modal.radial_boat"),
  // `canBuild` is compared with `false` explicitly because it can hold a tile, and a tile numbered
  // 0 would be falsy.
  disabled: ({ playerActions }) =>
    !playerActions.buildableUnits.some(
      ({ type, canBuild }) => type === UnitType.TransportShip && canBuild !== false,
    ),
  action({ playerActionHandler, myPlayer, tile, closeMenu }) {
    playerActionHandler.handleBoatAttack(myPlayer, tile);
    closeMenu();
  },
};

const attackElement: MenuElement = {
  id: "attack",
  icon: "/images/SwordIconWhite.svg",
  color: colors.attack,
  // Names nukes and warships, because attacks with troops have the same icon in the center button.
  tooltipItems: descriptions(...buildEntriesOf(nukeAndWarshipTypes.types).map(({ key }) => key)),
  // Stays enabled even if no unit can be afforded, since the items of the next ring are disabled
  // one by one.
  disabled: ({ game }) => game.inSpawnPhase(),
  subMenu: (params) => buildUnitSubMenu("attack", params),
};

/** Replaces `attackElement` on the land of friends. */
const donateGoldElement: MenuElement = {
  id: "attack",
  icon: "/images/DonateGoldIconWhite.svg",
  color: colors.donateGold,
  tooltipItems: descriptions("help_modal.radial_donate_gold"),
  disabled: ({ game, playerActions }) =>
    game.inSpawnPhase() || !playerActions.interaction?.canDonateGold,
  action({ playerPanel, playerActions, tile, selected }) {
    // The amount is chosen in the modal, so no gold is sent from here.
    if (selected) playerPanel.openSendGoldModal(playerActions, tile, selected);
  },
};

const buildElement: MenuElement = {
  id: "build",
  icon: "/images/BuildIconWhite.svg",
  color: colors.build,
  tooltipItems: descriptions("help_modal.radial_build"),
  disabled: ({ game }) => game.inSpawnPhase(),
  subMenu: (params) => buildUnitSubMenu("build", params),
};

const deleteUnitElement: MenuElement = {
  id: "delete",
  icon: "/images/XIcon.svg",
  color: colors.delete,
  tooltipItems: [
    { key: "radial_menu.delete_unit_title", className: "title" },
    { key: "radial_menu.delete_unit_description", className: "description" },
  ],
  cooldown: ({ myPlayer }) => myPlayer.deleteUnitCooldown(),
  // `every` is true for an empty list, so the item is disabled both when no building is in range
  // and when all of those in range are still under construction.
  disabled: (params) =>
    params.game.inSpawnPhase() ||
    !isOwnLand(params, params.tile) ||
    params.myPlayer.deleteUnitCooldown() > 0 ||
    deletableNearby(params).every((unit) => unit.isUnderConstruction()),
  action(params) {
    // The list is sorted by distance, so its first entry is the building nearest to the click. It
    // is searched afresh at the click and may be empty by then.
    const [unit] = deletableNearby(params);
    if (unit) params.playerActionHandler.handleDeleteUnit(unit.id());
    params.closeMenu();
  },
};

/**
 * The player's buildings near the clicked tile, the nearest first. The simulation deletes only
 * units on the player's own land.
 */
function deletableNearby(params: MenuElementParams): UnitView[] {
  const { game, myPlayer, tile } = params;
  const distance = (unit: UnitView) => game.manhattanDist(tile, unit.tile());
  // Distances add the steps along both axes: a building 2 tiles across and 3 down is at 5 and
  // counts, one at 3 and 3 is at 6 and doesn't. Buildings already marked for deletion are skipped,
  // so a second order goes to the next one. Sorting works on the filtered copy and leaves the
  // player's own list in its order.
  return myPlayer
    .units(...structureTypes.types)
    .filter((unit) => unit.markedForDeletion() === false && isOwnLand(params, unit.tile()))
    .filter((unit) => distance(unit) <= DELETE_RANGE)
    .sort((a, b) => distance(a) - distance(b));
}

/**
 * Owners are compared by the small number that the map stores for each tile, not by the player's
 * id.
 */
function isOwnLand({ game, myPlayer }: MenuElementParams, tile: number): boolean {
  return game.isLand(tile) && game.ownerID(tile) === myPlayer.smallID();
}

export const rootMenuElement: RootMenu = {
  subMenu(params) {
    const { selected, myPlayer, playerActions } = params;
    // Own land returns early, because a boat, an attack or a donation makes no sense against
    // oneself.
    if (selected?.isMe()) return [infoElement, deleteUnitElement, allyRequestElement, buildElement];
    // An ally who has disconnected is handled like a stranger here: the ring offers a boat and an
    // attack in place of breaking the alliance and giving gold.
    const isAllied = selected?.isAlliedWith(myPlayer) && !isSelectedDisconnected(params);
    const isExtending = playerActions.interaction?.allianceInfo?.inExtensionWindow;
    // `attackElement` and `donateGoldElement` share an id, which stays unique because only one of
    // them is ever in the ring.
    return [
      infoElement,
      isAllied ? allyBreakElement : boatElement,
      isExtending ? allyExtendElement : allyRequestElement,
      canHelpSelected(params) ? donateGoldElement : attackElement,
    ];
  },
};

/**
 * `MainRadialMenu` preloads the icons gathered from this list, so an item added to the first ring
 * belongs here as well. Otherwise its image is requested only when it is first needed.
 */
const rootElements = [
  infoElement,
  deleteUnitElement,
  allyRequestElement,
  allyExtendElement,
  allyBreakElement,
  boatElement,
  attackElement,
  donateGoldElement,
  buildElement,
];

/** The icons of all items that the first ring can have. */
export const rootIcons = rootElements.flatMap(({ icon }) => icon ?? []);
