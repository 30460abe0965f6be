/*
 * Covers the page with an alert and a countdown while this tab is under a penalty. In the first
 * tick of a match that isn't exempt, `tick` creates the lock and hands it a callback. From then on
 * the lock decides when `show` runs, and a timer counts the seconds down until it calls `hide`.
 * The lock outlives the match, so `show` checks again whether there is a living player. `init`
 * must run before the first alert, since the address and the fingerprint are blank until then.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { GameEnv } from "../../../protocol/site/serverConfig";
import { GameType } from "../../../protocol/vocabulary";
import { translate } from "../../foundation/text/translate";
import { MatchElement } from "../panel/MatchElement";
import { MultiTabLock } from "./MultiTabLock";

/**
 * Blocks the page for some seconds if the player has a match in two tabs. It looks like a
 * report of cheating, but its data are invented, and nothing is sent.
 */
@customElement("multi-tab-modal")
export class MultiTabModal extends MatchElement {
  /** In milliseconds. */
  @property({ type: Number }) duration = 5000;
  /**
   * Whole seconds left. `show` sets it from the duration, and the timer lowers it.
   */
  @state() private countdown = 5;
  @state() private isVisible = false;
  private fakeIp = "";
  private deviceFingerprint = "";
  /** Created in the first match that needs it, and kept until the page is closed. */
  private lock: MultiTabLock | null = null;
  private countdownTimer: ReturnType<typeof setInterval> | undefined;

  /**
   * Without this, the timer would go on after the element has left the page, and would still send
   * "penalty-complete" at its end.
   */
  override disconnectedCallback(): void {
    clearInterval(this.countdownTimer);
    super.disconnectedCallback();
  }

  override init(): void {
    // Drawn here and not in `render`, which runs again each second of the countdown and would show
    // other values every time.
    this.fakeIp = generateFakeIp();
    this.deviceFingerprint = generateDeviceFingerprint();
  }

  tick(): void {
    // There must be only one lock in a tab. A second one would have its own id, so each would take
    // the other for a foreign tab and demand penalties.
    if (this.lock || !this.match) return;
    const { game } = this.match;
    const rules = game.config();
    // Checked again in each tick until it is false, so in a multiplayer match monitoring begins in
    // the first tick after the spawn phase.
    const isExempt =
      game.inSpawnPhase() ||
      rules.gameConfig().gameType === GameType.Singleplayer ||
      rules.isReplay() ||
      rules.serverConfig().env() === GameEnv.Dev;
    if (isExempt) return;
    this.lock = new MultiTabLock();
    // This writes the lock at once, so the tab opened last takes it over, and a tab that held it
    // before gets the penalty.
    this.lock.startMonitoring((durationMs) => this.show(durationMs));
  }

  /** Without a match, this tab may stay open beside others. */
  destroy(): void {
    this.match = null;
    // `hide` announces the end of a penalty, so it must not run if none is shown.
    if (this.isVisible) this.hide();
  }

  /** Only living players are blocked. */
  show(durationMs: number): void {
    // Without a match or a player the chain yields undefined, so this also returns then.
    if (!this.match?.game.myPlayer()?.isAlive()) return;
    this.duration = durationMs;
    // Rounds up, so that a started second counts: 10000 ms give 10, and 2500 ms would give 3.
    this.countdown = Math.ceil(durationMs / 1000);
    this.isVisible = true;
    // A new penalty may start while the last one is still shown. If the old timer stayed, two
    // would lower the countdown, and only the newer could be stopped.
    clearInterval(this.countdownTimer);
    this.countdownTimer = setInterval(() => {
      this.countdown--;
      if (this.countdown <= 0) this.hide();
    }, 1000);
  }

  hide(): void {
    this.isVisible = false;
    clearInterval(this.countdownTimer);
    // `composed` lets the event leave shadow roots, and `bubbles` lets ancestors hear it.
    this.dispatchEvent(new CustomEvent("penalty-complete", { bubbles: true, composed: true }));
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.isVisible) return nothing;
    // The names complete the keys of the labels, such as `multi_tab.ip`, so a changed name needs a
    // changed key in the translation tables.
    const facts = [
      ["ip", this.fakeIp],
      ["fingerprint", this.deviceFingerprint],
      ["reported", translate("multi_tab.reported_yes")],
    ] as const;
    // The width of the bar in percent. With a duration of 10000 ms and 7 seconds left, it is 7 /
    // 10 * 100 = 70. The transition of the bar lasts as long as one step of the timer, so it
    // shrinks without jumps.
    const left = (this.countdown / (this.duration / 1000)) * 100;
    return html`
      <div
        role="alertdialog"
        aria-modal="true"
        aria-labelledby="multi-tab-title"
        class="fixed inset-0 z-[10001] flex items-center justify-center overflow-y-auto bg-red-950/85 p-4"
      >
        <div class="hud-panel rtl-lang m-auto flex w-full max-w-lg flex-col gap-4 border-red-500/60 p-5">
          <div class="flex items-center justify-between gap-4">
            <h2 id="multi-tab-title" class="text-xl font-bold text-red-400">
              ${translate("multi_tab.warning")}
            </h2>
            <span class="animate-pulse rounded-lg bg-red-600 px-2 py-0.5 text-xs font-bold">
              ${translate("multi_tab.recording")}
            </span>
          </div>
          <p>${translate("multi_tab.detected")}</p>
          <dl class="rounded-xl bg-black/40 p-3 font-mono text-xs">
            ${facts.map(
              ([name, value]) => html`
                <div class="flex justify-between gap-4 py-0.5">
                  <dt class="shrink-0 text-white/60">${translate(`multi_tab.${name}`)}</dt>
                  <dd class="text-end break-all text-red-300">${value}</dd>
                </div>
              `,
            )}
          </dl>
          <p>
            ${translate("multi_tab.please_wait")}
            <b class="hud-figure px-1 text-2xl">${this.countdown}</b>
            ${translate("multi_tab.seconds", { count: this.countdown })}
          </p>
          <div class="h-2 overflow-hidden rounded-full bg-white/15">
            <div
              class="h-full bg-red-500 transition-[width] duration-1000 ease-linear"
              style="width: ${left}%"
            ></div>
          </div>
          <p class="text-sm text-white/80">${translate("multi_tab.explanation")}</p>
          <p class="text-xs text-white/60">${translate("multi_tab.suspension")}</p>
        </div>
      </div>
    `;
  }
}

/**
 * `Math.random()` stays below 1, so each of the four parts is from 0 to 254.
 */
function generateFakeIp(): string {
  return Array.from({ length: 4 }, () => Math.floor(Math.random() * 255)).join(".");
}

/**
 * Joins 32 random hexadecimal digits, each from 0 to f.
 */
function generateDeviceFingerprint(): string {
  return Array.from({ length: 32 }, () => Math.floor(Math.random() * 16).toString(16)).join("");
}

declare global {
  interface HTMLElementTagNameMap {
    "multi-tab-modal": MultiTabModal;
  }
}
