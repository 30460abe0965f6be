/*
 * Builds the showcase sections for buttons, copy buttons, difficulties and the player's look.
 * Loading the module also gives `PatternInput` a stand-alone wardrobe, so that its elements get
 * their answers here without an account. `widgets` then returns one framed section per group, with
 * headings chosen by `localText` in the current language.
 */
import { html, nothing } from "lit";
import { PatternInput } from "../../kit/widgets/PatternInput";
import "../../account/store/flags/FlagInput";
import "../../kit/widgets/CopyButton";
import "../../kit/widgets/DifficultyDisplay";
import "../../kit/widgets/OButton";
import { localText, sample } from "./sample";

/**
 * Counts the requests of all `pattern-input` elements together and is never reset. Requests 1 and
 * 2 resolve to an empty object, request 3 stays pending for good, and request 4 and later resolve
 * again.
 */
let cosmeticsRequests = 0;

// This static field is shared by all instances, so it is set while the module loads, before
// `widgets` can put an element on the page.
PatternInput.wardrobe = {
  // The third `pattern-input` gets no answer, and so keeps showing its loading state.
  resolvePlayerCosmetics: () =>
    ++cosmeticsRequests === 3 ? new Promise(() => {}) : Promise.resolve({}),
  // Ignores the pattern and draws the same picture for each one. Only the requested size has an
  // effect.
  renderPatternPreview: (_pattern, width, height) => html`
    <img src="/images/home/private-lobby-card.svg" width=${width} height=${height} alt="" />
  `,
};

/**
 * Each entry becomes one card. The five cards fill one row of the wide layout with its five
 * columns, and rows of three and two on smaller screens.
 */
const difficulties = ["Easy", "Medium", "Hard", "Impossible", ""];

/**
 * Returns an array, which Lit renders in its order. The texts are fixed during the call, so a
 * change of language needs a new call. `showVisibilityToggle` is bound as a property, because a
 * plain attribute could pass only a string and not the value `false`.
 */
export function widgets() {
  return [
    sample(
      localText("Buttons", "دکمه‌ها"),
      html`
        <div class="flex flex-wrap items-center gap-3">
          <o-button translationKey="private_lobby.join_lobby"></o-button>
          <o-button .title=${localText("Later", "بعداً")} secondary></o-button>
          <o-button .title=${localText("Not now", "الان نه")} disable></o-button>
        </div>
        <o-button
          block
          .title=${localText(
            "As wide as its place, with words that may take a second line on a phone",
            "به پهنای جای خودش، با نوشته‌ای که شاید روی گوشی به خط دوم برسد",
          )}
        ></o-button>
        <o-button blockDesktop .title=${localText("Half on a desktop", "نیم‌پهنا روی رایانه")}></o-button>
        <div class="h-20"><o-button fill .title=${localText("Fills its place", "همهٔ جا")}></o-button></div>
        <button type="button" class="app-primary-cta bg-accent text-white hover:bg-blue-700">
          ${localText("Play", "شروع بازی")}
        </button>
      `,
    ),
    sample(
      localText("Copy buttons", "دکمه‌های کپی"),
      html`
        <div class="flex flex-wrap items-center gap-3">
          <copy-button lobby-id="fR7kQ2zA"></copy-button>
          <copy-button lobby-id="fR7kQ2zA" .showVisibilityToggle=${false}></copy-button>
          <copy-button copy-text="a text that is longer than the button is wide"></copy-button>
          <copy-button></copy-button>
          <copy-button lobby-id="fR7kQ2zA" compact></copy-button>
          <copy-button compact display-text="fR7kQ2zA"></copy-button>
        </div>
      `,
    ),
    sample(
      localText("Difficulties", "سختی‌ها"),
      html`
        <div class="grid grid-cols-3 gap-3 lg:grid-cols-5">
          ${difficulties.map(
            (difficulty) => html`
              <div class="app-section-card">
                <difficulty-display .difficultyKey=${difficulty}></difficulty-display>
                <p class="text-center text-xs">${difficulty || nothing}</p>
              </div>
            `,
          )}
        </div>
      `,
    ),
    sample(
      localText("The player's look", "ظاهر بازیکن"),
      html`
        <div class="flex items-center gap-4">
          <pattern-input></pattern-input>
          <pattern-input show-select-label adaptive-size></pattern-input>
          <pattern-input></pattern-input>
          <flag-input></flag-input>
          <flag-input show-select-label></flag-input>
        </div>
      `,
    ),
  ];
}
