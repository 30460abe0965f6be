/*
 * Lays out the skins as a grid of pattern-button elements, after a first button that has no
 * pattern. It keeps no state: the selection, the sign-in and the running purchase come in as
 * parameters, and choices go out through the callbacks. The key from skinKey lets lit keep a
 * button with its skin when the list changes.
 */
import { html, type TemplateResult } from "lit";
import { repeat } from "lit/directives/repeat.js";
import type {
  ColorPalette,
  PatternInfo,
  PlayerPattern,
} from "../../../protocol/cosmetics/cosmetics";
import { type Skin, skinKey } from "./skins";
import "./PatternButton";

export interface SkinGridParams {
  skins: readonly Skin[];
  selected: PlayerPattern | null;
  isSignedIn: boolean;
  /** The key of the skin whose purchase is running. */
  purchasing: string | null;
  onSelect(pattern: PlayerPattern | null): void;
  onPurchase(pattern: PatternInfo, palette: ColorPalette | null): void;
}

/** A button for "no pattern", and all skins with their prices for this player. */
export function renderSkinGrid(params: SkinGridParams): TemplateResult {
  return html`
    <div class="skin-grid">
      <pattern-button
        .selected=${params.selected === null}
        .onSelect=${params.onSelect}
      ></pattern-button>
      ${repeat(
        params.skins,
        ({ pattern, palette }) => skinKey(pattern, palette),
        (skin) => renderSkin(skin, params),
      )}
    </div>
  `;
}

function renderSkin(
  { pattern, palette, state }: Skin,
  { selected, isSignedIn, purchasing, onSelect, onPurchase }: SkinGridParams,
) {
  // Palettes are compared by name. Without a palette both sides are undefined, which counts as
  // equal. With no selection the first comparison already fails.
  const isSelected =
    selected?.name === pattern.name && selected.colorPalette?.name === palette?.name;
  // A signed-out player is asked to log in, even for a purchasable skin.
  return html`
    <pattern-button
      .pattern=${pattern}
      .colorPalette=${palette}
      .requiresPurchase=${isSignedIn && state === "purchasable"}
      .selectionLocked=${state === "blocked"}
      .loginRequired=${!isSignedIn}
      .selected=${isSelected}
      .purchasing=${purchasing === skinKey(pattern, palette)}
      .onSelect=${onSelect}
      .onPurchase=${onPurchase}
    ></pattern-button>
  `;
}
