import { type MenuElement, type MenuElementParams, resolveMenuItemColor } from "../MenuElement";

const FALLBACK_COLOR = "#333333";

/** How an item looks at the moment. */
export interface Slice {
  readonly item: MenuElement;
  readonly isDisabled: boolean;
  readonly color: string;
  /** What is left of its time, from 1 to 0. */
  readonly timer: number | null;
  /** Whole seconds until it can be used again. */
  readonly cooldown: number | null;
  /** Who has agreed to extend the alliance, the player first. */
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
  return { level, slices: items.map((item) => lookAt(item, params)) };
}

/** What stands in a ring stays; only its looks follow the match. */
export function refreshRing(ring: Ring, params: MenuElementParams): void {
  ring.slices = ring.slices.map(({ item, cooldown }) => {
    const slice = lookAt(item, params);
    return cooldown === null ? { ...slice, cooldown } : slice;
  });
}

function lookAt(item: MenuElement, params: MenuElementParams): Slice {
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
