/*
 * Opens a round menu at a clicked point, leads the player through submenus and back, and runs the
 * action of the chosen item. The open rings form a stack: an item with a submenu pushes a ring,
 * the center button pops it, and an empty stack means a closed menu. Input handlers change this
 * state and then redraw the whole menu through `draw`, which does nothing while the menu is
 * closed. `init` attaches the overlay to the page, and `setParams` has to come before
 * `showRadialMenu`, which otherwise returns at once.
 */
import { html, nothing, render } from "lit";
import { repeat } from "lit/directives/repeat.js";
import type { EventBus } from "../../../foundation/EventBus";
import { CloseMenusEvent } from "../../../session/events/inputEvents";
import { CloseRadialMenuEvent } from "../../../session/events/screenEvents";
import type { CenterButtonElement, MenuElement, MenuElementParams, RootMenu } from "../MenuElement";
import { type CenterAppearance, renderCenter } from "./renderCenter";
import { poseOf, renderRing } from "./renderRing";
import { renderTooltip, type Tooltip } from "./renderTooltip";
import { createRing, type Ring, refreshRing } from "./ring";
import { type Point, placeRing, ringRadii } from "./ringGeometry";

/** A second click on the map, soon after the first has closed the menu, must not open it again. */
const REOPEN_COOLDOWN_MS = 300;
/** How long the rings move. Clicks are ignored meanwhile, since the items have just changed. */
const RING_CHANGE_MS = 240;
export const BACK_ICON = "/images/BackIconWhite.svg";
const CENTER_COLOR = "#2c3e50";
const CENTER_ICON_SIZE = 48;
/**
 * Has room for the largest ring: its outer radius is 140, and half of the drawing is 150.
 */
const DRAWING_SIZE = 300;

/** Rings of menu items around a center button, at the point where the player clicked. */
export class RadialMenu {
  private readonly overlay = document.createElement("div");
  private params: MenuElementParams | null = null;
  /** All open rings. The last one is in use. Empty while the menu is closed. */
  private rings: Ring[] = [];
  /**
   * The ring that `goBack` has just closed. It is no longer in `rings`, but is drawn until the
   * ring change ends.
   */
  private leavingRing: Ring | null = null;
  /**
   * Defined exactly while the rings move, so it also serves as the flag that blocks clicks.
   */
  private ringChangeTimer: ReturnType<typeof setTimeout> | undefined;
  /** The items that opened the second ring and later ones. */
  private path: MenuElement[] = [];
  /**
   * Where the player clicked, which may differ from the middle of the menu: `draw` works that out
   * anew, because it depends on the level and the window size.
   */
  private anchor: Point = { x: 0, y: 0 };
  /**
   * Minus infinity makes the time since the last closing infinite, so the cooldown can't block the
   * first opening.
   */
  private lastHideTime = -Infinity;
  /**
   * Whether a pointer has gone down on the overlay since the menu opened.
   */
  private wasPressed = false;
  private isCenterWide = false;
  private tooltip: Tooltip | null = null;
  private centerAppearance = { icon: "", color: CENTER_COLOR, iconSize: CENTER_ICON_SIZE };

  constructor(
    private readonly eventBus: EventBus,
    private readonly rootMenu: RootMenu,
    private readonly centerButtonElement: CenterButtonElement,
  ) {}

  init(signal: AbortSignal): void {
    const { overlay } = this;
    overlay.className = "radial-menu";
    overlay.hidden = true;
    overlay.addEventListener("pointerdown", this.notePress);
    // Runs in the capture phase, before the listeners of the slices and the center button, so a
    // stopped click reaches none of them.
    overlay.addEventListener("click", this.ignoreMapClick, { capture: true });
    overlay.addEventListener("click", this.clickOutside);
    overlay.addEventListener("contextmenu", this.rightClick);
    document.body.append(overlay);
    this.eventBus.on(CloseMenusEvent, this.hideRadialMenu, signal);
  }

  destroy(): void {
    this.hideRadialMenu();
    this.overlay.remove();
  }

  isMenuVisible(): boolean {
    return this.rings.length > 0;
  }

  /** The menu uses the new values when it opens, and at the next `refresh`. */
  setParams(params: MenuElementParams): void {
    this.params = params;
  }

  getDefaultCenterIconSize(): number {
    return CENTER_ICON_SIZE;
  }

  /**
   * The look is kept when the menu closes, so it can be set before the menu opens.
   */
  setCenterButtonAppearance(icon: string, color = CENTER_COLOR, iconSize = CENTER_ICON_SIZE): void {
    this.centerAppearance = { icon, color, iconSize };
    this.draw();
  }

  // Opening and closing the menu.

  showRadialMenu(x: number, y: number): void {
    const { params } = this;
    // A menu closed at 5000 ms refuses to open at 5200 ms and opens again from 5300 ms on.
    if (!params || performance.now() - this.lastHideTime < REOPEN_COOLDOWN_MS) return;
    this.reset();
    this.anchor = { x, y };
    this.rings = [createRing(0, this.rootMenu.subMenu(params), params)];
    this.isCenterWide = this.isCenterEnabled();
    this.wasPressed = false;
    this.overlay.hidden = false;
    this.draw();
    // The browser registers the same function only once, so opening an open menu again adds no
    // second listener.
    addEventListener("resize", this.draw);
  }

  readonly hideRadialMenu = (): void => {
    // Without this check, hiding a closed menu would restart the cooldown and block the next
    // opening.
    if (!this.isMenuVisible()) return;
    this.reset();
    this.lastHideTime = performance.now();
    this.overlay.hidden = true;
    render(nothing, this.overlay);
    removeEventListener("resize", this.draw);
  };

  private reset(): void {
    // A ring change left unfinished would make a newly opened menu ignore clicks.
    this.endRingChange();
    this.rings = [];
    this.path = [];
    this.tooltip = null;
  }

  /**
   * Updates only the ring in use. The rings behind it keep their old look until `goBack` returns
   * to them.
   */
  refresh(): void {
    const ring = this.rings.at(-1);
    if (!ring || !this.params) return;
    refreshRing(ring, this.params);
    this.draw();
  }

  // Input from the player.

  private readonly notePress = (): void => {
    this.wasPressed = true;
  };

  /** Ignores a late click that belongs to the touch on the map which opened the menu. */
  private readonly ignoreMapClick = (event: Event): void => {
    if (!this.wasPressed) event.stopPropagation();
  };

  /**
   * Slices and the center button stop their clicks from bubbling, so only clicks beside them
   * arrive here.
   */
  private readonly clickOutside = (): void => {
    if (!this.isChangingRing()) this.dismiss();
  };

  private readonly rightClick = (event: Event): void => {
    event.preventDefault();
    this.dismiss();
  };

  /**
   * Closes the menu without a choice and announces it. `choose` also closes the menu, but emits no
   * `CloseRadialMenuEvent`.
   */
  private dismiss(): void {
    this.hideRadialMenu();
    this.eventBus.emit(new CloseRadialMenuEvent());
  }

  private readonly choose = (item: MenuElement): void => {
    const { params } = this;
    if (!params || this.isChangingRing() || item.disabled(params)) return;
    // An empty submenu counts as none, so the item's action runs instead of an empty ring opening.
    const items = item.subMenu?.(params) ?? [];
    if (items.length > 0) {
      this.openRing(item, createRing(this.rings.length, items, params));
    } else {
      item.action?.(params);
      this.hideRadialMenu();
    }
  };

  /**
   * On the first ring, the menu stays open unless the center button's own action closes it.
   */
  private readonly pressCenter = (): void => {
    if (this.isChangingRing()) return;
    if (this.rings.length > 1) this.goBack();
    else if (this.params && this.isCenterEnabled()) this.centerButtonElement.action(this.params);
  };

  private isCenterEnabled(): boolean {
    if (this.rings.length > 1) return true;
    return this.params !== null && !this.centerButtonElement.disabled(this.params);
  }

  private readonly hoverCenter = (isOver: boolean): void => {
    this.isCenterWide = isOver && this.isCenterEnabled();
    this.draw();
  };

  private readonly showTooltip = (tooltip: Tooltip | null): void => {
    this.tooltip = tooltip;
    this.draw();
  };

  // Changing from ring to ring.

  private openRing(item: MenuElement, ring: Ring): void {
    // Keeps `path[n]` the item of ring n that opened ring n + 1, which `draw` relies on to mark
    // the open item.
    this.path.push(item);
    this.rings.push(ring);
    this.startRingChange();
  }

  private goBack(): void {
    this.path.pop();
    // The ring has to be popped before `refresh`, which updates the last ring: here, the one that
    // comes back into use.
    this.leavingRing = this.rings.pop() ?? null;
    this.refresh();
    this.startRingChange();
  }

  private startRingChange(): void {
    this.isCenterWide = false;
    this.tooltip = null;
    // No earlier timer can be pending here, because `choose` and `pressCenter` do nothing during a
    // ring change.
    this.ringChangeTimer = setTimeout(() => {
      this.endRingChange();
      this.draw();
    }, RING_CHANGE_MS);
    this.draw();
  }

  private isChangingRing(): boolean {
    return this.ringChangeTimer !== undefined;
  }

  private endRingChange(): void {
    clearTimeout(this.ringChangeTimer);
    this.ringChangeTimer = undefined;
    this.leavingRing = null;
  }

  // Drawing the menu.

  private readonly draw = (): void => {
    const { rings, leavingRing, path, tooltip } = this;
    if (!this.isMenuVisible()) return;
    const level = rings.length - 1;
    // The menu can move when a ring opens. For a click at x = 50, the first ring needs 95 + 10
    // pixels and is placed at 105, a later ring needs 140 + 10 and is placed at 150.
    const { x, y } = placeRing(level, this.anchor, { width: innerWidth, height: innerHeight });
    const half = DRAWING_SIZE / 2;
    // Later rings are larger, so they are drawn first, behind the others.
    const shownRings = [...rings, ...(leavingRing ? [leavingRing] : [])];
    // The ring itself is the key for `repeat`, so its SVG elements are kept while its pose
    // changes. This works because `refreshRing` changes the ring in place.
    render(
      html`
        <svg
          width=${DRAWING_SIZE}
          height=${DRAWING_SIZE}
          viewBox="${-half} ${-half} ${DRAWING_SIZE} ${DRAWING_SIZE}"
          style="translate: ${x - half}px ${y - half}px"
        >
          ${repeat(
            shownRings.reverse(),
            (ring) => ring,
            (ring) =>
              renderRing(ring, {
                pose: poseOf(ring.level, level),
                isChangingRing: this.isChangingRing(),
                openItem: path[ring.level],
                choose: this.choose,
                showTooltip: this.showTooltip,
              }),
          )}
          ${renderCenter(this.centerAppearanceAt(level), this.pressCenter, this.hoverCenter)}
        </svg>
        ${tooltip ? renderTooltip(tooltip, { x, y, radius: ringRadii(level).outer }) : nothing}
      `,
      this.overlay,
    );
  };

  /**
   * On later rings, the button leads back and ignores the look set by `setCenterButtonAppearance`.
   */
  private centerAppearanceAt(level: number): CenterAppearance {
    const isEnabled = this.isCenterEnabled();
    const isWide = this.isCenterWide;
    if (level === 0) return { ...this.centerAppearance, isEnabled, isWide, isBack: false };
    const iconSize = 0.8 * CENTER_ICON_SIZE;
    return { icon: BACK_ICON, color: CENTER_COLOR, iconSize, isEnabled, isWide, isBack: true };
  }
}
