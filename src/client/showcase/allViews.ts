import { html } from "lit";

const widths = [390, 1440];
const languages = ["fa", "en"];

/** The building blocks as a phone and a desktop show them, in both directions. */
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
