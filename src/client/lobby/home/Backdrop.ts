import { html } from "lit";
import { repeat } from "lit/directives/repeat.js";

/** The picture behind the cards. The old picture stays below the new one, which fades in. */
export class Backdrop {
  private pictures: readonly string[] = [];

  render(picture?: string) {
    if (picture && picture !== this.pictures.at(-1)) {
      this.pictures = [...this.pictures.filter((shown) => shown !== picture), picture].slice(-2);
    }
    return html`
      <div class="home-backdrop ${picture ? "" : "bare"}" aria-hidden="true">
        ${repeat(
          this.pictures,
          (shown) => shown,
          (shown) => html`<img loading="lazy" src=${shown} alt="" />`,
        )}
      </div>
    `;
  }
}
