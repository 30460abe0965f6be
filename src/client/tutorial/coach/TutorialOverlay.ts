/*
 * Shows the card with the current instruction, hint and buttons, and connects the step controller
 * to the match. Events of the learner become activities for the controller, and each tick lets it
 * compare the orders with the state of the match. The controller answers with snapshots, from
 * which this element renders the card, marks controls of the HUD, saves the progress and ends the
 * tutorial. The order of calls is `enterMatch`, `init`, then `tick` repeatedly, and `destroy` at
 * the end.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { UnitType } from "../../../protocol/vocabulary";
import { localizeDigits } from "../../foundation/text/numberTexts";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { currentLanguage, translate } from "../../foundation/text/translate";
import { AttackRatioEvent, PanEvent, ZoomEvent } from "../../session/events/inputEvents";
import {
  BuildUnitIntentEvent,
  SendAttackIntentEvent,
  SendBoatAttackIntentEvent,
  SendSpawnIntentEvent,
} from "../../session/events/intentEvents";
import type { MatchContext } from "../../session/MatchContext";
import { isTutorialReplay } from "../../session/match/tutorialMode";
import { isTouchLayout } from "../../session/UiState";
import { persistTutorialStep } from "../gate/tutorialState";
import { finishTutorialMatch, restartTutorialMatch } from "../runTutorialMatch";
import { TUTORIAL_STEPS } from "../tutorialMatch";
import {
  type TutorialActivity,
  type TutorialSnapshot,
  TutorialStepController,
} from "./TutorialStepController";

/**
 * Set on elements that belong to other components, so `destroy` has to search the whole document
 * to take it away again.
 */
const activeClass = "tutorial-target-active";

/** Tells the learner what to do in a tutorial match, and checks what the learner does. */
@customElement("tutorial-overlay")
export class TutorialOverlay extends LitElement {
  /**
   * Public because the highlight layer reads the same controller. Thus the ring on the map and the
   * card agree on the step. It must stay above `snap`, since fields are initialized in their
   * order.
   */
  readonly controller = new TutorialStepController();
  @state() private snap: TutorialSnapshot = this.controller.snapshot();
  private match: MatchContext | null = null;
  private inactivityTimer: ReturnType<typeof setInterval> | undefined;

  /**
   * Renders into the element itself instead of a shadow root, so that the style sheets of the
   * page, with their utility classes, apply to the card.
   */
  override createRenderRoot(): this {
    return this;
  }

  /**
   * Must come before `init`, which listens to the learner only if a match is set.
   */
  enterMatch(match: MatchContext): void {
    this.match = match;
  }

  /**
   * Subscribing calls `follow` at once, so the first step is marked and saved without waiting for
   * an action. The timer checks once per second, so a hint may appear up to about a second after
   * its delay has passed.
   */
  init(): void {
    this.controller.subscribe(this.follow);
    if (this.match) this.listen(this.match);
    this.inactivityTimer = setInterval(() => this.controller.tickInactivity(), 1000);
  }

  tick(): void {
    if (this.match) this.controller.confirmFromGameView(this.match.game);
    // Panels appear and disappear during the match, and differ between layouts.
    this.syncHudHighlights();
  }

  /**
   * The listeners from `listen` are registered with the signal of the match, so only the
   * subscription, the timer and the marks are cleaned up here.
   */
  destroy(): void {
    this.controller.destroy();
    clearInterval(this.inactivityTimer);
    for (const marked of document.querySelectorAll(`.${activeClass}`)) {
      marked.classList.remove(activeClass);
    }
  }

  /**
   * An arrow function keeps `this` when the controller calls it. It also runs when only the hint
   * changes, so the same step may be saved more than once.
   */
  private readonly follow = (snapshot: TutorialSnapshot): void => {
    const { step, stepIndex, completed, skipped } = snapshot;
    this.snap = snapshot;
    this.syncHudHighlights();
    // The end of the tutorial is reported with the step at which it came. Progress is saved only
    // while the tutorial still runs, and not in a replay.
    if (completed) finishTutorialMatch("completed", step);
    else if (skipped) finishTutorialMatch("skipped", step);
    else if (!isTutorialReplay()) void persistTutorialStep(stepIndex);
  };

  private listen({ eventBus, signal }: MatchContext): void {
    // The capture phase lets this listener see the input even if a handler further down stops the
    // event.
    document.addEventListener("input", this.onHudInput, { capture: true, signal });
    // Connects a class of events to an activity. The `never[]` parameters accept classes with any
    // constructor, and a result of null means that the event does not count.
    const on = <E extends object>(
      eventClass: abstract new (...args: never[]) => E,
      activityOf: (event: E) => TutorialActivity | null,
    ) => {
      const handler = (event: E) => {
        const activity = activityOf(event);
        if (activity) this.controller.observe(activity);
      };
      eventBus.on(eventClass, handler, signal);
    };
    on(SendSpawnIntentEvent, () => ({ type: "spawn" }));
    on(PanEvent, () => ({ type: "pan" }));
    on(ZoomEvent, () => ({ type: "zoom" }));
    on(AttackRatioEvent, () => ({ type: "attack_ratio" }));
    on(SendAttackIntentEvent, () => ({ type: "attack" }));
    on(SendBoatAttackIntentEvent, () => ({ type: "boat" }));
    // Other buildings give null and never reach the controller, so they do not restart the wait
    // for the hint either.
    on(BuildUnitIntentEvent, ({ unit }) =>
      unit === UnitType.City || unit === UnitType.Port ? { type: "build", unit } : null,
    );
  }

  /** The slider for the attack ratio sends no event on the event bus. */
  private readonly onHudInput = ({ target }: Event): void => {
    if (target instanceof HTMLElement && target.dataset.tutorialTarget === "hud-attack-ratio") {
      this.controller.observe({ type: "attack_ratio" });
    }
  };

  /**
   * Runs on each snapshot and each tick. Without a HUD target, or after the end, `target` is null
   * and equals no attribute value, so the loop removes all marks.
   */
  private syncHudHighlights(): void {
    const { highlight, completed, skipped } = this.snap;
    const target = highlight.kind === "hud" && !completed && !skipped ? highlight.target : null;
    for (const element of document.querySelectorAll<HTMLElement>("[data-tutorial-target]")) {
      const isMeant = element.dataset.tutorialTarget === target;
      // An element that is not displayed has no client rects. If several layouts contain the same
      // control, only displayed ones are marked.
      element.classList.toggle(activeClass, isMeant && element.getClientRects().length > 0);
    }
  }

  override render() {
    const { step, stepIndex, hintVisible, completed, skipped } = this.snap;
    if (completed || skipped) return nothing;
    const layout = isTouchLayout() ? "mobile" : "desktop";
    const digits = (number: number) => localizeDigits(String(number), currentLanguage());
    // The index starts at 0, so index 0 is shown as step 1, in the digits of the current language.
    const progress = { current: digits(stepIndex + 1), total: digits(TUTORIAL_STEPS.length) };
    // The last text is no instruction, and slow readers would lose it to the hint.
    const isReplaceable = step !== "readiness";
    // The outer element covers the window but lets pointer events through to the map, and only the
    // card takes them. `isClear` relies on this too: `elementFromPoint` skips the outer element
    // and finds the canvas next to the card.
    return html`
      <div
        class="rtl-lang pointer-events-none fixed inset-0 z-[1002] pt-[env(safe-area-inset-top)]
          pr-[env(safe-area-inset-right)] pb-[env(safe-area-inset-bottom)]
          pl-[env(safe-area-inset-left)]"
      >
        <section
          class="hud-panel pointer-events-auto mx-2 mt-18 grid p-3 *:col-start-1 sm:mr-2 sm:ml-auto
            sm:w-min sm:min-w-[22rem] [body:has(replay-panel>*)_&]:mt-38"
          role="region"
          aria-label=${translate("tutorial.coach_label")}
        >
          <p class="text-xs font-bold text-sky-300">${translate("tutorial.progress", progress)}</p>
          <p
            class="row-start-2 mt-1 text-sm leading-snug font-bold text-white lg:text-base
              ${isReplaceable && hintVisible ? "low:invisible" : ""}"
            aria-live="polite"
          >
            ${translate(`tutorial.step_${step}_${layout}`)}
          </p>
          <div class="mt-2 flex flex-wrap gap-1">
            <!-- One row saves height on a phone held sideways. Its width sets that of the card. -->
            <div class="contents gap-1 whitespace-nowrap sm:flex">
              ${this.renderButton("back", () => this.controller.back(), stepIndex === 0)}
              ${this.renderButton("hint", () => this.controller.showHint())}
              ${this.renderButton("restart", restartTutorialMatch)}
              ${this.renderButton("skip", () => this.controller.skip())}
              ${
                step === "readiness"
                  ? this.renderButton("continue", () =>
                      this.controller.observe({ type: "readiness_ack" }),
                    )
                  : nothing
              }
            </div>
          </div>
          <!--
            The hint always takes its space, so that it does not move the build buttons. On a phone
            held sideways, it replaces the instruction, because the card would cover the controls.
          -->
          <p
            class="mt-2 text-sm leading-snug text-ink
              ${isReplaceable ? "low:row-start-2 low:mt-1" : ""}"
            aria-live="polite"
          >
            <span class=${hintVisible ? "" : "invisible"}>
              ${translate(`tutorial.hint_${step}_${layout}`)}
            </span>
          </p>
        </section>
      </div>
    `;
  }

  /**
   * The name selects both the text and the look: "hint" reads `tutorial.hint`, and only "continue"
   * gets the accent color.
   */
  private renderButton(name: TextKeyPart<"tutorial.">, onClick: () => void, isDisabled = false) {
    const look = name === "continue" ? "grow bg-accent text-white" : "bg-white/8";
    return html`
      <button
        type="button"
        class="hud-button min-h-11 min-w-11 px-3 text-sm font-bold ${look}"
        ?disabled=${isDisabled}
        @click=${onClick}
      >
        ${translate(`tutorial.${name}`)}
      </button>
    `;
  }
}

/**
 * Gives `querySelector` and `createElement` the right type for this tag.
 */
declare global {
  interface HTMLElementTagNameMap {
    "tutorial-overlay": TutorialOverlay;
  }
}
