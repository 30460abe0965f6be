import type { NameViewData } from "../../../protocol/match/gameUpdates";
import { formatTroops } from "../../../simulation/basics/formatNumber";
import type { SeededRandom } from "../../../simulation/basics/SeededRandom";
import { getCosmetics } from "../../api/cosmetics/catalogCache";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import { renderPlayerFlag } from "./renderPlayerFlag";
import { StatusIcons } from "./StatusIcons";

/**
 * Labels are laid out larger by this factor, and then scaled down. Browsers may refuse a font
 * size of 4 pixels, place small letters inexactly, and blur icons that they enlarge.
 */
const LAYOUT_SCALE = 16;
const MAX_ICON_SIZE = 48;
const MAX_SCALE = 3;

const REFRESH_MS = 500;
/** A random delay, so that the labels are not all refreshed at once. */
const REFRESH_JITTER_MS = 100;

/** A player's name on the map, with the flag, the troops and the icons around it. */
export class NameLabel {
  readonly element = document.createElement("div");
  private readonly name = document.createElement("span");
  private readonly troops = document.createElement("div");
  private readonly icons: StatusIcons;
  private freshUntil = 0;

  constructor(
    private readonly match: MatchContext,
    private readonly player: PlayerView,
    private readonly random: SeededRandom,
  ) {
    this.icons = new StatusIcons(match, player);
    const nameBox = document.createElement("div");
    nameBox.className = "player-name";
    this.name.className = "player-name-span";
    const { flag } = player.cosmetics;
    if (flag) nameBox.append(createFlag(flag));
    nameBox.append(this.name);
    this.troops.className = "player-troops";
    this.troops.translate = false;
    this.element.className = "player-label";
    this.element.append(this.icons.row, nameBox, this.troops);
  }

  /** Position and texts are only refreshed about every half second. */
  show(place: NameViewData, firstPlace: PlayerView | null, now: number): void {
    this.element.hidden = false;
    if (now <= this.freshUntil) return;
    this.freshUntil = now + REFRESH_MS + this.random.nextInt(0, REFRESH_JITTER_MS);

    const { player, element } = this;
    const theme = this.match.game.config().theme();
    const size = labelSize(place);
    const fontSize = Math.max(4, Math.floor(size * 0.4));
    const scale = Math.min(size * 0.25, MAX_SCALE) / LAYOUT_SCALE;
    Object.assign(element.style, {
      color: theme.textColor(player),
      fontFamily: `"Persian Map Names", ${theme.font()}`,
      fontSize: `${fontSize * LAYOUT_SCALE}px`,
      transform: `translate(${Math.floor(place.x)}px, ${Math.floor(place.y)}px) scale(${scale})`,
    });
    setText(this.name, player.name());
    setText(this.troops, formatTroops(player.troops()));
    this.icons.update(firstPlace, Math.min(fontSize * 1.5, MAX_ICON_SIZE) * LAYOUT_SCALE);
  }
}

/** In tiles. */
export function labelSize({ size }: NameViewData): number {
  return Math.max(1, Math.floor(size));
}

function setText(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/** An unknown code gets the picture of an unknown flag. */
export function createFlag(code: string): HTMLElement {
  if (code.startsWith("!")) {
    const frame = document.createElement("div");
    frame.className = "player-flag";
    const flag = document.createElement("div");
    frame.append(flag);
    void getCosmetics().then((cosmetics) => renderPlayerFlag(code, flag, cosmetics));
    return frame;
  }
  const flag = document.createElement("img");
  flag.className = "player-flag";
  flag.alt = "";
  flag.src = `/flags/${encodeURIComponent(code)}.svg`;
  const showUnknown = () => {
    flag.src = "/flags/xx.svg";
  };
  flag.addEventListener("error", showUnknown, { once: true });
  return flag;
}
