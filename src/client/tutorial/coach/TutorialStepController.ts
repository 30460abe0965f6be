/*
 * Holds the state of the tutorial and moves it from step to step. Actions arrive through
 * `observe`, and the state of the match through `confirmFromGameView`, because an order to spawn
 * or build may take effect later or not at all. `tickInactivity` must be called regularly for the
 * hint to appear by itself. Subscribers receive a fresh snapshot of the step, hint, highlight and
 * end.
 */
import { UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import { TUTORIAL_HINT_DELAY_MS, TUTORIAL_STEPS, type TutorialStep } from "../tutorialMatch";

/** An action of the learner, which the match may still have to carry out. */
export type TutorialActivity =
  | { type: "spawn" | "pan" | "zoom" | "attack_ratio" | "attack" | "boat" | "readiness_ack" }
  | { type: "build"; unit: UnitType.City | UnitType.Port };

/** What the learner should look at. */
export type TutorialHighlight =
  | { kind: "spawn" | "opponent" | "coastal" | "none" }
  | { kind: "hud"; target: "hud-attack-ratio" | "hud-build-city" | "hud-build-port" };

export interface TutorialSnapshot {
  step: TutorialStep;
  stepIndex: number;
  hintVisible: boolean;
  completed: boolean;
  skipped: boolean;
  highlight: TutorialHighlight;
}

type Subscriber = (snapshot: TutorialSnapshot) => void;

/** Leads the learner through the steps, and decides when each step is done. */
export class TutorialStepController {
  private stepIndex = 0;
  /**
   * These two flags outlast a change of step, so moving the map during the spawn step already
   * counts for "pan_zoom".
   */
  private panned = false;
  private zoomed = false;
  /**
   * An intent means that the learner gave the order, and a confirmation that the match then showed
   * such a building. Both are needed, here and for the port.
   */
  private cityIntent = false;
  private cityConfirmed = false;
  private portIntent = false;
  private portConfirmed = false;
  private hintVisible = false;
  private completed = false;
  private skipped = false;
  private lastActivityAt: number;
  private readonly listeners = new Set<Subscriber>();

  /**
   * The clock can be replaced, which lets tests control the time.
   */
  constructor(private readonly now: () => number = Date.now) {
    this.lastActivityAt = now();
  }

  /** Calls the subscriber at once, and after each change. Returns a function to unsubscribe. */
  subscribe(subscriber: Subscriber): () => void {
    this.listeners.add(subscriber);
    subscriber(this.snapshot());
    return () => void this.listeners.delete(subscriber);
  }

  destroy(): void {
    this.listeners.clear();
  }

  snapshot(): TutorialSnapshot {
    const { stepIndex, hintVisible, completed, skipped } = this;
    const step = this.currentStep();
    return { step, stepIndex, hintVisible, completed, skipped, highlight: this.highlight() };
  }

  currentStep(): TutorialStep {
    return TUTORIAL_STEPS[this.stepIndex];
  }

  private highlight(): TutorialHighlight {
    switch (this.currentStep()) {
      case "spawn":
        return { kind: "spawn" };
      case "hud_ratio":
        return { kind: "hud", target: "hud-attack-ratio" };
      case "attack":
        return { kind: "opponent" };
      case "build_city":
        return { kind: "hud", target: "hud-build-city" };
      case "port_boat":
        // This step has two parts: the button for the port is marked until the port stands, then
        // the coast for the boat.
        return this.portConfirmed ? { kind: "coastal" } : { kind: "hud", target: "hud-build-port" };
      case "pan_zoom":
      case "readiness":
        return { kind: "none" };
    }
  }

  private get isOver(): boolean {
    return this.completed || this.skipped;
  }

  private emit(): void {
    const snapshot = this.snapshot();
    for (const listener of this.listeners) listener(snapshot);
  }

  /**
   * Each change of step passes through here, so a new step starts without a hint and with the full
   * delay before one.
   */
  private goTo(stepIndex: number): void {
    this.stepIndex = stepIndex;
    this.hintVisible = false;
    this.lastActivityAt = this.now();
    this.emit();
  }

  private advance(): void {
    this.goTo(Math.min(this.stepIndex + 1, TUTORIAL_STEPS.length - 1));
  }

  observe(activity: TutorialActivity): void {
    // After the end, late events from the match must not change the state.
    if (this.isOver) return;
    this.lastActivityAt = this.now();
    // Without `emit`, the hint stays on screen until the next step: the learner may read it.
    this.hintVisible = false;
    // Must come before `completesStep`, which reads the flags. Otherwise the zoom that completes
    // the pair would not count.
    this.remember(activity);
    if (this.completesStep(activity)) this.advance();
    else if (activity.type === "readiness_ack" && this.currentStep() === "readiness") {
      // The index stays at the last step, so the final snapshot still names it.
      this.completed = true;
      this.emit();
    }
  }

  /** Remembers actions that also count for later steps. */
  private remember(activity: TutorialActivity): void {
    if (activity.type === "pan") this.panned = true;
    else if (activity.type === "zoom") this.zoomed = true;
    else if (activity.type === "build") {
      if (activity.unit === UnitType.City) this.cityIntent = true;
      else this.portIntent = true;
    }
  }

  private completesStep({ type }: TutorialActivity): boolean {
    switch (this.currentStep()) {
      case "spawn":
        return type === "spawn";
      case "pan_zoom":
        // The type is checked too, so with both flags set from earlier, the step still waits for
        // one more pan or zoom.
        return (type === "pan" || type === "zoom") && this.panned && this.zoomed;
      case "hud_ratio":
        return type === "attack_ratio";
      case "attack":
        return type === "attack";
      case "port_boat":
        return type === "boat" && this.portConfirmed;
      // No action completes these two here: the city waits for `confirmFromGameView`, and
      // `observe` handles the end itself.
      case "build_city":
      case "readiness":
        return false;
    }
  }

  /** Completes steps that are done only once the match has carried out the learner's order. */
  confirmFromGameView(game: GameView): void {
    const me = game.myPlayer();
    if (this.isOver || !me) return;
    if (this.currentStep() === "spawn" && me.hasSpawned()) {
      this.advance();
      return;
    }
    // Once true, this stays true even if the city is lost. It is also set during earlier steps, so
    // a city built too soon still counts.
    this.cityConfirmed ||= this.cityIntent && me.units(UnitType.City).length > 0;
    if (this.currentStep() === "build_city" && this.cityConfirmed) this.advance();
    // Checking `portConfirmed` first limits this to one notification instead of one per tick. The
    // step does not change, only its highlight.
    if (!this.portConfirmed && this.portIntent && me.units(UnitType.Port).length > 0) {
      this.portConfirmed = true;
      this.emit();
    }
  }

  tickInactivity(): void {
    // A visible hint is not announced again. Only an action or a new step clears the flag and
    // allows another one.
    if (this.isOver || this.hintVisible) return;
    if (this.now() - this.lastActivityAt >= TUTORIAL_HINT_DELAY_MS) this.showHint();
  }

  showHint(): void {
    this.hintVisible = true;
    this.emit();
  }

  back(): void {
    // Stops at the first step and does nothing after the end. The remembered actions and
    // confirmations are kept.
    if (!this.isOver && this.stepIndex > 0) this.goTo(this.stepIndex - 1);
  }

  skip(): void {
    // The index is left alone, so subscribers learn at which step the learner gave up.
    this.skipped = true;
    this.hintVisible = false;
    this.emit();
  }
}
