/*
 * Builds the top row of a page from a back button, a title and optional content at the far end.
 * The options are first turned into class names and then placed in a single template. No state is
 * kept, and a press of the button only calls `onBack`.
 */
import { html, nothing, type TemplateResult } from "lit";
import { currentLanguage, translate } from "../../foundation/text/translate";
import { icon } from "../icons";

export interface ModalHeaderOptions {
  /**
   * Rendered as an `h1` with a `tabindex`, which `BaseModal` looks for to focus an opened page. A
   * `titleContent` needs such a heading of its own to receive that focus.
   */
  title?: string;
  /** Shown instead of the title. */
  titleContent?: TemplateResult;
  onBack?: () => void;
  /** The label of the back button for screen readers. */
  ariaLabel?: string;
  rightContent?: TemplateResult;
  leftClassName?: string;
  buttonClassName?: string;
  titleClassName?: string;
  /**
   * False removes the padding altogether, while `compact` still affects the gap, the button and
   * the title.
   */
  padded?: boolean;
  showDivider?: boolean;
  compact?: boolean;
}

export function renderModalHeader({
  title,
  titleContent,
  onBack,
  ariaLabel = translate("common.back"),
  rightContent,
  leftClassName = "",
  buttonClassName = "",
  titleClassName = "",
  padded = true,
  showDivider = true,
  compact = false,
}: ModalHeaderOptions): TemplateResult {
  // `compact` saves space on narrow screens only: from `lg` on, both variants have the same
  // padding and gap.
  const padding = compact ? "px-3 py-2 lg:p-6" : "p-4 lg:p-6";
  const gap = compact ? "gap-2 lg:gap-4" : "gap-4";
  const buttonSize = compact ? "size-9 lg:size-10" : "size-11";
  // In a Persian title, capitals would change only the foreign words.
  const letterCase = currentLanguage() === "fa" ? "normal-case" : "uppercase";
  // Applies below `lg`, where `lg:text-2xl` takes over for both variants.
  const titleSize = compact ? "text-base" : "text-xl";
  // If the row is too narrow, the right content wraps onto a second line, where `ms-auto` keeps it
  // at the end.
  return html`
    <header
      class="flex w-full shrink-0 flex-wrap items-center justify-between gap-2 ${padded ? padding : ""} ${showDivider ? "frontier" : ""}"
    >
      <div class="flex min-w-0 flex-auto items-center text-start ${gap} ${leftClassName}">
        <button
          type="button"
          class="icon-button ${buttonSize} ${buttonClassName}"
          aria-label=${ariaLabel}
          @click=${() => onBack?.()}
        >
          ${icon("back", "size-5 rtl:-scale-x-100")}
        </button>
        ${
          titleContent ??
          html`
            <h1
              tabindex="-1"
              class="min-w-0 font-bold tracking-wide break-words sm:tracking-widest text-white outline-none hyphens-auto lg:text-2xl ${letterCase} ${titleSize} ${titleClassName}"
            >
              ${title}
            </h1>
          `
        }
      </div>
      ${
        rightContent
          ? html`<div class="ms-auto flex shrink-0 items-center justify-end">${rightContent}</div>`
          : nothing
      }
    </header>
  `;
}
