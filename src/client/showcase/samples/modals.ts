/*
 * Renders a row of buttons and, apart from it, the modals that they open. The two halves are
 * linked only by the modals' ids, so the output of modalFrames must be in the document before a
 * button is pressed.
 */
import { html } from "lit";
import { translate } from "../../foundation/text/translate";
import type { LangSelector } from "../../i18n/LangSelector";
import type { DemoModal } from "../DemoModal";
import "../DemoModal";
import { localText, sample } from "./sample";

/**
 * Returns a click handler that looks for the modal when pressed, not when rendered. An id without
 * an element makes the click throw.
 */
const open = (id: string) => () => document.querySelector<DemoModal>(`#${id}`)!.open();

const button = (title: string, onClick: () => void) => html`
  <o-button secondary .title=${title} @click=${onClick}></o-button>
`;

/**
 * The last button opens the language picker of the given selector, and not one of the demo modals.
 */
export function modals(selector: LangSelector) {
  return sample(
    localText("Modals", "پنجره‌ها"),
    html`
      <div class="flex flex-wrap gap-3">
        ${button(localText("Short", "کوتاه"), open("short-modal"))}
        ${button(localText("Long", "بلند"), open("long-modal"))}
        ${button(localText("Stubborn", "لجباز"), open("stubborn-modal"))}
        ${button(localText("Loading", "بارگذاری"), open("loading-modal"))}
        ${button(translate("select_lang.title"), () => selector.openLanguagePicker())}
      </div>
    `,
  );
}

/** Modals cover the page, so they are rendered outside of its samples. */
export function modalFrames() {
  // One template serves both modals: once in the short one, and 40 times in the long one.
  const paragraph = html`<p>${translate("help_modal.troubleshooting_desc")}</p>`;
  // The short modal's button opens the long one without closing the first. The stubborn modal's
  // button lifts the refusal, closes the modal and then sets the refusal again, so that it is just
  // as stubborn when it is next opened.
  return html`
    <demo-modal
      id="short-modal"
      .heading=${localText("A short one", "یک پنجرهٔ کوتاه")}
      .content=${html`
        <div class="space-y-4 p-[1.4rem] lg:p-0">
          ${paragraph}${button(localText("One more", "یکی دیگر"), open("long-modal"))}
        </div>
      `}
    ></demo-modal>
    <demo-modal
      id="long-modal"
      .heading=${localText("A long one", "یک پنجرهٔ بلند")}
      .content=${html`<div class="space-y-4 p-[1.4rem] lg:p-0">${Array(40).fill(paragraph)}</div>`}
    ></demo-modal>
    <demo-modal
      id="loading-modal"
      loading
      .heading=${localText("Loading the map", "در حال بارگذاری نقشه")}
    ></demo-modal>
    <demo-modal
      id="stubborn-modal"
      refusesToClose
      .heading=${localText("It stays until it may go", "تا اجازه نگیرد نمی‌رود")}
      .content=${html`
        <div class="p-[1.4rem] lg:p-0">
          ${button(localText("Let it go", "بگذار برود"), () => {
            const modal = document.querySelector<DemoModal>("#stubborn-modal")!;
            modal.refusesToClose = false;
            modal.close();
            modal.refusesToClose = true;
          })}
        </div>
      `}
    ></demo-modal>
  `;
}
