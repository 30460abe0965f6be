import { html } from "lit";

const widths = [390, 1440];
const languages = ["fa", "en"];

/** The UI elements on a phone and a desktop, in a right-to-left and a left-to-right language. */
export function allViews() {
  return html`
    <div class="flex h-full items-start gap-6 overflow-auto p-6">
      ${languages.flatMap((language) =>
        widths.map(
          (width) => html`
            <iframe
              class="h-full shrink-0 rounded-2xl border border-line"
              style="width: ${width}px"
              title="${language}, ${width} px"
              src="#${language}"
            ></iframe>
          `,
        ),
      )}
    </div>
  `;
}
