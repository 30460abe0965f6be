import { type MenuElement, type MenuElementParams, resolveMenuItemColor } from "../MenuElement";

const FALLBACK_COLOR = "#333333";

/** The current look of a menu item. */
export interface Slice {
  readonly item: MenuElement;
  readonly isDisabled: boolean;
  readonly color: string;
  /** The fraction of the item's time that is left, from 1 down to 0. */
  readonly timer: number | null;
  /** Whole seconds until the item can be used again. Null if there is no need to wait. */
  readonly cooldown: number | null;
  /** Whether the player and the ally have agreed to extend the alliance, in this order. */
  readonly agreed: readonly boolean[];
}

export interface Ring {
  readonly level: number;
  slices: readonly Slice[];
}

export function createRing(
  level: number,
  items: readonly MenuElement[],
  params: MenuElementParams,
): Ring {
  return { level, slices: items.map((item) => createSlice(item, params)) };
}

/** Updates the look of the items. An item without a cooldown at the start never gets one. */
export function refreshRing(ring: Ring, params: MenuElementParams): void {
  ring.slices = ring.slices.map(({ item, cooldown }) => {
    const slice = createSlice(item, params);
    return cooldown === null ? { ...slice, cooldown } : slice;
  });
}

function createSlice(item: MenuElement, params: MenuElementParams): Slice {
  const seconds = Math.ceil(item.cooldown?.(params) ?? 0);
  const alliance = params.playerActions.interaction?.allianceInfo;
  return {
    item,
    color: resolveMenuItemColor(item, params) ?? FALLBACK_COLOR,
    isDisabled: params.game.inSpawnPhase() || item.disabled(params),
    timer: item.timerFraction?.(params) ?? null,
    cooldown: seconds > 0 ? seconds : null,
    agreed: [alliance?.myPlayerAgreedToExtend ?? false, alliance?.otherAgreedToExtend ?? false],
  };
}
