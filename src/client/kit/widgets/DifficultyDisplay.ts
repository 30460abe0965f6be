/*
 * Shows a difficulty as icons: three skulls of which some are lit, or one large icon for keys that
 * are not in the table.
 */
import { html, LitElement } from "lit";
import { customElement, property } from "lit/decorators.js";
import { type IconName, icon } from "../icons";

const litSkulls = new Map([
  ["Easy", 1],
  ["Medium", 2],
  ["Hard", 3],
]);

@customElement("difficulty-display")
export class DifficultyDisplay extends LitElement {
  @property() difficultyKey = "";

  override createRenderRoot(): this {
    return this;
  }

  override render() {
    return html`<div class="difficulty">${this.renderIcons()}</div>`;
  }

  private renderIcons() {
    const lit = litSkulls.get(this.difficultyKey);
    if (lit !== undefined) {
      // The result always has three skulls, so the width does not depend on the level. "Medium"
      // gives 2, so places 0 and 1 are lit and place 2 is not.
      return [0, 1, 2].map((place) => renderIcon("skull", "size-4", place < lit));
    }
    // An empty or unknown key ends here too and gets the question mark.
    const name = this.difficultyKey === "Impossible" ? "flamingSkull" : "question";
    return renderIcon(name, "size-10", true);
  }
}

function renderIcon(name: IconName, size: string, isLit: boolean) {
  return icon(name, isLit ? `${size} lit` : size);
}

declare global {
  interface HTMLElementTagNameMap {
    "difficulty-display": DifficultyDisplay;
  }
}
