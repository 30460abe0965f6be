/*
 * Draws what a player can do after a match: ask for a rematch or take over a nation. Both
 * functions hold no state of their own. They render what they are given, return nothing if there
 * is nothing to offer, and pass clicks on to rematch.request or assumeNation, so the caller has to
 * render again for a change to show.
 */
import { html, nothing, type TemplateResult } from "lit";
import { repeat } from "lit/directives/repeat.js";
import { difficultyName } from "../../foundation/text/matchLabels";
import { translate } from "../../foundation/text/translate";
import type { ListedOffer } from "./nationTakeover";
import type { Rematch } from "./Rematch";

const labels = {
  idle: "win_modal.rematch",
  waiting: "win_modal.rematch_waiting",
  "opponent-waiting": "win_modal.rematch_opponent_waiting",
} as const;

export function renderRematchButton(rematch: Rematch): TemplateResult | typeof nothing {
  const { state, isBusy } = rematch;
  // The labels have no entry for this state. Returning here also narrows the type, which lets the
  // lookup by state compile below.
  if (state === "starting") return nothing;
  return html`
    <button
      type="button"
      class="result-button rematch"
      ?disabled=${isBusy || state === "waiting"}
      @click=${() => rematch.request()}
    >
      ${translate(labels[state])}
    </button>
  `;
}

/**
 * Rows are keyed by nation id, so lit moves a row along with its nation instead of reusing it for
 * another one; the ids must be unique within the offers. The row whose id equals busyNationId is
 * disabled and shows the sending text. An unavailable row is dimmed and disabled but still drawn,
 * so the rows below it don't shift.
 */
export function renderNationOffers(
  offers: readonly ListedOffer[],
  busyNationId: string | null,
  assumeNation: (nationId: string) => void,
): TemplateResult | typeof nothing {
  if (offers.length === 0) return nothing;
  return html`
    <section class="nation-offers">
      <h3>${translate("win_modal.reincarnation_title")}</h3>
      <p>${translate("win_modal.reincarnation_subtitle")}</p>
      <ul>
        ${repeat(
          offers,
          ({ nation }) => nation.id(),
          ({ nation, difficulty, cost, isAvailable }) => {
            const isBusy = nation.id() === busyNationId;
            const level = difficultyName(difficulty);
            const price = translate("win_modal.reincarnation_cost", { cost });
            return html`
              <li style="--land: ${nation.territoryColor().toRgbString()}">
                <div class=${isAvailable ? "" : "opacity-50"}>
                  <b><bdi>${nation.displayName()}</bdi></b>
                  <span>${[level, price].join(" · ")}</span>
                </div>
                <button
                  type="button"
                  class="result-button"
                  ?disabled=${isBusy || !isAvailable}
                  @click=${() => assumeNation(nation.id())}
                >
                  ${translate(`win_modal.reincarnation_${isBusy ? "sending" : "cta"}`)}
                </button>
              </li>
            `;
          },
        )}
      </ul>
    </section>
  `;
}
