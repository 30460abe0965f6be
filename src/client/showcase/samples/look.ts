/*
 * Builds the showcase's samples of text sizes, colors and modal headers. The lists of class names
 * drive the first two samples, and swatch draws one color for either list.
 */
import { html } from "lit";
import { renderModalHeader } from "../../kit/modal/renderModalHeader";
import { localText, sample } from "./sample";

/**
 * From large to small. The first four, down to text-lg, are shown as bold white headings, and the
 * rest as plain text.
 */
const typeScale = ["text-3xl", "text-2xl", "text-xl", "text-lg", "text-base", "text-sm", "text-xs"];

/**
 * Whole class names, because Tailwind finds classes by searching the source for them. The eleven
 * entries fill one row of the wide layout's grid, so a new one needs another column there.
 */
const colors = [
  "bg-page",
  "bg-card",
  "bg-raised",
  "bg-line",
  "bg-accent-deep",
  "bg-accent",
  "bg-accent-bright",
  "bg-gold",
  "bg-safe",
  "bg-warn",
  "bg-danger",
];

/**
 * Eight entries, to match the eight columns of their own grid.
 */
const flagColors = [
  "flag-color-rainbow",
  "flag-color-bright-rainbow",
  "flag-color-copper-glow",
  "flag-color-silver-glow",
  "flag-color-gold-glow",
  "flag-color-neon",
  "flag-color-lava",
  "flag-color-water",
];

/**
 * The box uses the full class, while the label drops the prefix: "flag-color-lava" is shown as
 * "lava", and "bg-accent-deep" as "accent-deep".
 */
const swatch = (color: string) => html`
  <div class="min-w-0 text-xs break-words">
    <div class="mb-1 h-12 rounded-lg border border-white/10 ${color}"></div>
    <span class="ltr-number">${color.replace(/^(bg|flag-color)-/, "")}</span>
  </div>
`;

export function look() {
  return [
    sample(
      localText("Type", "نوشته"),
      typeScale.map(
        (size, index) => html`
          <p class="${size} ${index < 4 ? "font-bold text-white" : ""}">
            ${localText("Hold the border, then push the front.", "مرز را نگه دار، بعد جبهه را جلو ببر.")}
          </p>
        `,
      ),
    ),
    sample(
      localText("Colours", "رنگ‌ها"),
      html`
        <div class="grid grid-cols-4 gap-3 lg:grid-cols-11">${colors.map(swatch)}</div>
        <div class="grid grid-cols-4 gap-3 lg:grid-cols-8">${flagColors.map(swatch)}</div>
      `,
    ),
    sample(
      localText("Heads of pages", "سرصفحه‌ها"),
      html`
        <div class="-mx-4 -my-4 lg:-m-6">
          ${renderModalHeader({ title: localText("Settings", "تنظیمات") })}
          ${renderModalHeader({
            title: localText(
              "Counterintelligence headquarters of the northern front",
              "ستاد ضداطلاعات جبههٔ شمالی و نیروهای پشتیبان",
            ),
            rightContent: html`<copy-button lobby-id="fR7kQ2zA"></copy-button>`,
          })}
          ${renderModalHeader({
            title: localText("Compact", "فشرده"),
            compact: true,
            showDivider: false,
            rightContent: html`<span class="ltr-number font-bold text-gold">1,250</span>`,
          })}
        </div>
      `,
    ),
  ];
}
