/*
 * Keeps a player's row of status icons in step with the match. `update` asks `getPlayerIcons`
 * which icons apply, removes the elements of the others and hands each current icon to `show`,
 * which creates its element on first use and reuses it later. The map of elements by icon id links
 * one update to the next.
 */
import { clamp } from "../../../simulation/basics/numbers";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import { createAllianceIcon, createIconImage, updateAllianceIcon } from "./allianceIcon";
import { getPlayerIcons, type PlayerIcon } from "./playerIcons";

/** In these last seconds, the traitor icon flashes faster and faster. */
const FLASH_SECONDS = 15;

/** The row of icons above a name. An icon keeps its element and its place while it is shown. */
export class StatusIcons {
  readonly row = document.createElement("div");
  private readonly elements = new Map<PlayerIcon["id"], HTMLElement>();

  constructor(
    private readonly match: MatchContext,
    private readonly player: PlayerView,
  ) {
    this.row.className = "player-icons";
  }

  update(firstPlace: PlayerView | null, size: number): void {
    const { match, player } = this;
    const icons = getPlayerIcons({
      game: match.game,
      player,
      includeAllianceIcon: true,
      firstPlace,
    });
    for (const [id, element] of this.elements) {
      if (icons.some((icon) => icon.id === id)) continue;
      element.remove();
      this.elements.delete(id);
    }
    for (const icon of icons) this.show(icon, size);
  }

  private show(icon: PlayerIcon, size: number): void {
    let element = this.elements.get(icon.id);
    if (!element) {
      element = this.create(icon);
      this.elements.set(icon.id, element);
      // New icons go to the end, so the row follows the order of appearance, not that of
      // `getPlayerIcons`.
      this.row.append(element);
    }
    if (icon.kind === "emoji") {
      if (element.textContent !== icon.text) element.textContent = icon.text;
      element.style.fontSize = `${size}px`;
    } else if (icon.id === "alliance") {
      const { left, isExtensionRequested } = this.alliance();
      updateAllianceIcon(element, size, left, isExtensionRequested);
    } else {
      // The `src` property would return the resolved URL, which differs from a path such as
      // `/images/CrownIcon.svg`, so the attribute is compared.
      if (element.getAttribute("src") !== icon.src) element.setAttribute("src", icon.src);
      element.style.width = element.style.height = `${size}px`;
    }
    if (icon.id === "traitor") {
      element.style.setProperty("--flash-period", flashPeriod(this.player));
    }
  }

  private create(icon: PlayerIcon): HTMLElement {
    const darkMode = this.match.userSettings.darkMode();
    // The zeros last only until `show` passes the real size and time.
    if (icon.id === "alliance") return createAllianceIcon(0, 0, false, darkMode);
    const element =
      icon.kind === "emoji" ? document.createElement("div") : createIconImage(icon.src, darkMode);
    element.dataset.icon = icon.id;
    return element;
  }

  private alliance(): { left: number; isExtensionRequested: boolean } {
    const { game } = this.match;
    const alliance = game
      .myPlayer()
      ?.alliances()
      .find(({ other }) => other === this.player.id());
    if (!alliance) return { left: 0, isExtensionRequested: false };
    // Prevents a division by zero. With 150 of 600 ticks left, `left` becomes 0.25.
    const duration = Math.max(1, game.config().allianceDuration());
    return {
      left: clamp((alliance.expiresAt - game.ticks()) / duration, 0, 1),
      isExtensionRequested: alliance.hasExtensionRequest,
    };
  }
}

/** The duration of a flash for CSS. Empty while the icon doesn't flash. */
export function flashPeriod(traitor: PlayerView): string {
  // Ten ticks are a second. Rounding to half seconds keeps the period from changing with every
  // tick: 152 ticks give 15.
  const seconds = Math.round((traitor.getTraitorRemainingTicks() / 10) * 2) / 2;
  if (seconds > FLASH_SECONDS) return "";
  // The period shrinks slowly at first and steeply at the end. For 75 ticks, `calm` is 1 - 0.5 **
  // 3 = 0.875, which gives 0.90 s.
  const calm = 1 - (1 - seconds / FLASH_SECONDS) ** 3;
  return `${(0.2 + 0.8 * calm).toFixed(2)}s`;
}
