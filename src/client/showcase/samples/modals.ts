import { html } from "lit";
import { translate } from "../../foundation/text/translate";
import type { LangSelector } from "../../i18n/LangSelector";
import type { DemoModal } from "../DemoModal";
import "../DemoModal";
import { sample, say } from "./sample";

const open = (id: string) => () => document.querySelector<DemoModal>(`#${id}`)!.open();

const button = (title: string, onClick: () => void) => html`
  <o-button secondary .title=${title} @click=${onClick}></o-button>
`;

export function modals(store: LangSelector) {
  return sample(
    say("Modals", "پنجره‌ها"),
    html`
      <div class="flex flex-wrap gap-3">
        ${button(say("Short", "کوتاه"), open("short-modal"))}
        ${button(say("Long", "بلند"), open("long-modal"))}
        ${button(say("Stubborn", "لجباز"), open("stubborn-modal"))}
        ${button(say("Loading", "بارگذاری"), open("loading-modal"))}
        ${button(translate("select_lang.title"), () => store.openLanguagePicker())}
      </div>
    `,
  );
}

/** They cover the page, so they stand beside it. */
export function modalFrames() {
  const paragraph = html`<p>${translate("help_modal.troubleshooting_desc")}</p>`;
  return html`
    <demo-modal
      id="short-modal"
      .heading=${say("A short one", "یک پنجرهٔ کوتاه")}
      .content=${html`
        <div class="space-y-4 p-[1.4rem] lg:p-0">
          ${paragraph}${button(say("One more", "یکی دیگر"), open("long-modal"))}
        </div>
      `}
    ></demo-modal>
    <demo-modal
      id="long-modal"
      .heading=${say("A long one", "یک پنجرهٔ بلند")}
      .content=${html`<div class="space-y-4 p-[1.4rem] lg:p-0">${Array(40).fill(paragraph)}</div>`}
    ></demo-modal>
    <demo-modal
      id="loading-modal"
      loading
      .heading=${say("Loading the map", "در حال بارگذاری نقشه")}
    ></demo-modal>
    <demo-modal
      id="stubborn-modal"
      refusesToClose
      .heading=${say("It stays until it may go", "تا اجازه نگیرد نمی‌رود")}
      .content=${html`
        <div class="p-[1.4rem] lg:p-0">
          ${button(say("Let it go", "بگذار برود"), () => {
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
