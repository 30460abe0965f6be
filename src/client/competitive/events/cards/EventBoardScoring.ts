/*
 * Draws a fixed list of five ways to score, each with a picture, a caption and a value. The card
 * has no properties of its own: the numbers are constants, formatted with localNumber and then
 * either given a plus sign or put into a translated text. Each row goes through the same helper,
 * which keeps the markup alike.
 */
import { html, type TemplateResult } from "lit";
import { customElement } from "lit/decorators.js";
import { localNumber } from "../../../foundation/text/numberTexts";
import { leftToRight } from "../../../foundation/text/textDirection";
import type { TextKeyPart } from "../../../foundation/text/textKeys";
import { captionTextClass } from "../../../foundation/text/textStyles";
import { translate } from "../../../foundation/text/translate";
import { EventCard } from "./EventCard";
import { renderClockIcon, renderCrossedSwordsIcon, renderTrophyIcon } from "./icons";
import { renderMedal } from "./medal";
import "./EventBoardSectionTitle";

/**
 * These five values are only displayed here, and no score is computed from them. Changing one
 * changes what players read in this card.
 */
const EVENT_POINTS_VICTORY = 100;
const EVENT_POINTS_SECOND_PLACE = 50;
const EVENT_POINTS_THIRD_PLACE = 25;
const EVENT_POINTS_PER_ELIMINATION = 10;
const EVENT_POINTS_PER_SURVIVAL_MINUTE = 1;

/** How players get points in a match. */
@customElement("event-board-scoring")
export class EventBoardScoring extends EventCard {
  override render() {
    // The sign is added before leftToRight is applied, so sign and digits are handled as one
    // piece: 100 becomes a plus sign followed by the formatted 100.
    const plain = (points: number) => leftToRight(`+${localNumber(points)}`);
    // Here the translation decides where the number stands and what surrounds it, so the plain
    // plus form is not used.
    const each = (key: TextKeyPart<"events_board.">, points: number) =>
      translate(`events_board.${key}`, { n: localNumber(points) });
    return html`
      <section class="event-card">
        <event-board-section-title
          .label=${translate("events_board.scoring_system")}
        ></event-board-section-title>
        <div class="event-scoring">
          ${this.scoringItem(
            html`<span class="text-amber-400">${renderTrophyIcon()}</span>`,
            "scoring_victory",
            plain(EVENT_POINTS_VICTORY),
          )}
          ${this.scoringItem(
            renderMedal(2, localNumber(2), 28),
            "scoring_second",
            plain(EVENT_POINTS_SECOND_PLACE),
          )}
          ${this.scoringItem(
            renderMedal(3, localNumber(3), 28),
            "scoring_third",
            plain(EVENT_POINTS_THIRD_PLACE),
          )}
          ${this.scoringItem(
            html`<span class="text-red-400">${renderCrossedSwordsIcon()}</span>`,
            "scoring_elimination",
            each("scoring_elimination_value", EVENT_POINTS_PER_ELIMINATION),
          )}
          ${this.scoringItem(
            html`<span class="text-sky-400">${renderClockIcon(24)}</span>`,
            "scoring_survival",
            each("scoring_survival_value", EVENT_POINTS_PER_SURVIVAL_MINUTE),
          )}
        </div>
      </section>
    `;
  }

  /**
   * The caption comes as a key and is translated here, but the value comes as finished text
   * because the rows format it in two different ways. The picture is a template, so each row
   * chooses its own colour and size.
   */
  private scoringItem(
    picture: TemplateResult,
    captionKey: TextKeyPart<"events_board.">,
    value: string,
  ) {
    return html`
      <div class="event-scoring-item">
        <span class="event-scoring-picture">${picture}</span>
        <span class=${captionTextClass()}>${translate(`events_board.${captionKey}`)}</span>
        <b>${value}</b>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-scoring": EventBoardScoring;
  }
}
