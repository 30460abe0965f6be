/*
 * Draws the voice controls and turns presses into events on the bus; it handles no sound or
 * connection itself. The state comes back as `voice-ui-state` events on the document, and each one
 * replaces `ui` as a whole and causes a render. The panel also moves itself between two places on
 * the page, depending on the layout and on whether voice chat is available. Moving it disconnects
 * and reconnects the element, so all listeners are set up in `connectedCallback` and dropped in
 * `disconnectedCallback`.
 */
import { css, html, LitElement, nothing, type PropertyValues, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { showMessage } from "../../foundation/page/showMessage";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { VoiceTransmitStartEvent, VoiceTransmitStopEvent } from "../../session/events/inputEvents";
import {
  EventsPanelVisibilityChangedEvent,
  VoiceEnableRequestEvent,
} from "../../session/events/screenEvents";
import { isTouchLayout } from "../../session/UiState";
import { requestMicrophonePermission } from "./microphonePermission";
import type { VoiceUiState } from "./VoiceUiState";
import { hasStoredConsent, storeConsent } from "./voiceConsent";
import { micDeniedKey } from "./voiceErrors";
import "./VoiceConsentModal";

const toastMs = 3500;
const pressVibrationMs = 20;

/**
 * The buttons for voice chat with the team. On a desktop they are a box beside the map, on a touch
 * screen one round button in the bar of match events.
 */
@customElement("voice-ptt-panel")
export class VoicePttPanel extends LitElement {
  /** The event bus of the running match. */
  static eventBus: EventBus | null = null;

  @state() private ui: VoiceUiState = {
    available: false,
    enabled: false,
    connected: false,
    transmitting: false,
    activeSpeakers: [],
    errorKey: null,
    connectPhase: "idle",
  };
  /**
   * The error of the latest state, so that repeated states with the same error show one toast. A
   * state without an error resets it, and the same error can then be shown again.
   */
  private lastErrorKey: TextKey | null = null;
  /**
   * True from a press on the talk button until its release. Talking with the key doesn't set it.
   */
  private userPttActive = false;
  private listening = new AbortController();

  override connectedCallback(): void {
    super.connectedCallback();
    // An aborted controller can't be used again, so each connection needs a new one. The bus has
    // to be set before the element is connected, or the listener for the bar is left out until the
    // next time.
    this.listening = new AbortController();
    const { signal } = this.listening;
    document.addEventListener("voice-ui-state", this.handleState, { signal });
    // The bar creates a new anchor for the button whenever it opens or closes.
    VoicePttPanel.eventBus?.on(EventsPanelVisibilityChangedEvent, this.mountSoon, signal);
    this.syncHostPlacement();
    this.mountSoon();
  }

  override disconnectedCallback(): void {
    this.listening.abort();
    super.disconnectedCallback();
  }

  private get connecting(): boolean {
    // Voice chat is switched on but the room isn't joined, which also covers a connection that was
    // lost.
    return this.ui.enabled && !this.ui.connected;
  }

  private readonly handleState = ({ detail: ui }: CustomEvent<VoiceUiState>): void => {
    const { errorKey } = ui;
    const isNewError = errorKey !== null && errorKey !== this.lastErrorKey;
    if (isNewError && isTouchLayout() && this.shouldToastError(ui)) showVoiceToast(errorKey);
    this.lastErrorKey = errorKey;
    this.ui = ui;
    if (isTouchLayout() && ui.available) this.mountSoon();
  };

  /** Shows no errors of connections that the page has started by itself. */
  private shouldToastError({ connectPhase }: VoiceUiState): boolean {
    // The phase "user" always allows a toast and "auto" never does, even during a press. In the
    // phase "idle", an error is shown only while the player holds the button.
    return connectPhase === "user" || (connectPhase !== "auto" && this.userPttActive);
  }

  // Position on the page.

  private syncHostPlacement(): void {
    const { available } = this.ui;
    // Hides the host element too, and not just its content, because the host has its own size and
    // position in the layout.
    this.hidden = !available;
    this.classList.toggle("mobile-events-slot", available && isTouchLayout());
    this.classList.toggle("desktop", available && !isTouchLayout());
  }

  private readonly mountSoon = (): void => {
    // Waits for the next frame, so that an anchor which is created in the current one can be
    // found.
    requestAnimationFrame(this.mountIntoEventsAnchor);
  };

  private readonly mountIntoEventsAnchor = (): void => {
    // The element may have been removed since the frame was requested. Without this check,
    // `append` would put it back on the page.
    if (!this.isConnected) return;
    const isInBar = isTouchLayout() && this.ui.available;
    const place = document.getElementById(isInBar ? "voice-ptt-anchor" : "voice-ptt-fallback");
    // Appending again to the same parent would also reconnect the element, and `connectedCallback`
    // asks for another mount, so this would repeat in each frame. If the place doesn't exist, the
    // panel stays where it is.
    if (place && this.parentElement !== place) place.append(this);
  };

  protected override willUpdate(changed: PropertyValues<this>): void {
    super.willUpdate(changed);
    // Runs before each render, so the classes that the styles depend on fit the content that is
    // about to appear.
    this.syncHostPlacement();
  }

  protected override updated(): void {
    this.mountSoon();
  }

  // Input from the player.

  private readonly onPttDown = (event: PointerEvent): void => {
    event.preventDefault();
    // By default, a touch keeps sending its events to the button. Without that capture,
    // `pointerleave` tells when the finger leaves the button.
    const { currentTarget, pointerId } = event;
    if (currentTarget instanceof Element && currentTarget.hasPointerCapture(pointerId)) {
      currentTarget.releasePointerCapture(pointerId);
    }
    if (!this.ui.available) return;
    // Set before the event goes out, so that an error which arrives during the press counts as an
    // answer to it.
    this.userPttActive = true;
    if (isTouchLayout()) navigator.vibrate?.(pressVibrationMs);
    // After a refused microphone, talking can't work, so the press asks for the permission again
    // instead of starting to transmit.
    if (this.ui.errorKey === micDeniedKey) void this.retryMicPermission();
    else VoicePttPanel.eventBus?.emit(new VoiceTransmitStartEvent());
  };

  /** The mouse may just cross the button while the player talks with the key. */
  private readonly onPttUp = (event: Event): void => {
    event.preventDefault();
    // One release can cause both `pointerup` and `pointerleave`. The first one clears the flag,
    // and the second one then sends no further stop event.
    if (!this.userPttActive) return;
    this.userPttActive = false;
    VoicePttPanel.eventBus?.emit(new VoiceTransmitStopEvent());
  };

  /**
   * A granted permission is also stored as consent, so the consent dialog won't ask again.
   */
  private async retryMicPermission(): Promise<void> {
    if (await requestMicrophonePermission()) {
      storeConsent();
      VoicePttPanel.eventBus?.emit(new VoiceEnableRequestEvent());
    } else {
      showVoiceToast("voice_ptt.onboarding_denied_hint");
    }
  }

  private readonly onEnable = async (): Promise<void> => {
    const consent = findElement("voice-consent-modal");
    // Without the dialog on the page nobody can be asked, so only an earlier consent counts.
    const isGiven = consent ? await consent.requestConsent() : hasStoredConsent();
    if (isGiven) VoicePttPanel.eventBus?.emit(new VoiceEnableRequestEvent());
  };

  // Rendering.

  override render(): TemplateResult | typeof nothing {
    if (!this.ui.available) return nothing;
    return isTouchLayout() ? this.renderMicrophone() : this.renderBox();
  }

  private renderMicrophone(): TemplateResult {
    const { transmitting, errorKey } = this.ui;
    // The order decides which state wins. With `enabled` true, `connected` false and an error set,
    // the button shows "connecting" and not "error". The names are also CSS classes of the button;
    // "idle" has no style of its own.
    const state = transmitting
      ? "active"
      : this.connecting
        ? "connecting"
        : errorKey
          ? "error"
          : "idle";
    const label = translate("voice_ptt.ptt_mobile");
    return this.renderTalkButton(
      state,
      label,
      html`
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <rect x="8.5" y="2.5" width="7" height="12" rx="3.5"></rect>
        <path d="M5 11.5a7 7 0 0 0 14 0M12 18.5v3"></path>
      </svg>
    `,
    );
  }

  private renderBox(): TemplateResult {
    const { enabled, transmitting, errorKey, activeSpeakers } = this.ui;
    const talk = translate("voice_ptt.ptt_desktop");
    // Part of a text key: with `enabled` true and `transmitting` false, the text is
    // `voice_ptt.hold_to_talk`.
    const status = transmitting ? "transmitting" : enabled ? "hold_to_talk" : "enable";
    return html`
      ${
        enabled
          ? this.renderTalkButton(transmitting ? "active" : "idle", talk, talk)
          : html`
            <button type="button" class="enable" @click=${this.onEnable}>
              ${translate("voice_ptt.enable")}
            </button>
          `
      }
      <p role="status" dir="auto">${translate(`voice_ptt.${status}`)}</p>
      ${errorKey ? html`<p class="failure" role="alert" dir="auto">${translate(errorKey)}</p>` : nothing}
      ${
        activeSpeakers.length > 0
          ? html`<p class="speaker" dir="auto">${translate("voice_ptt.teammate_speaking")}</p>`
          : nothing
      }
    `;
  }

  /**
   * Both layouts share these handlers. Leaving the button or a cancelled touch ends the message
   * just like a release, so the microphone doesn't stay on. The context menu is blocked because a
   * long press would open it.
   */
  private renderTalkButton(state: string, label: string, content: unknown): TemplateResult {
    return html`
      <button
        type="button"
        class="talk ${state}"
        aria-label=${label}
        aria-pressed=${this.ui.transmitting}
        @pointerdown=${this.onPttDown}
        @pointerup=${this.onPttUp}
        @pointerleave=${this.onPttUp}
        @pointercancel=${this.onPttUp}
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        ${content}
      </button>
    `;
  }

  /**
   * The host ignores the pointer and the buttons take it back, so clicks beside them reach the
   * page below. The host's own `display` would override the browser's rule for `hidden`, hence the
   * extra rule. `touch-action: none` on the talk button keeps the browser from turning a hold into
   * scrolling, which would cancel the pointer.
   */
  static override styles = css`
    :host {
      display: flex;
      flex-direction: column;
      gap: 0.25rem;
      align-items: center;
      pointer-events: none;
    }

    :host([hidden]) {
      display: none;
    }

    /* Stands above its parent, the list of match events, which must stay readable. */
    :host(.desktop) {
      position: absolute;
      right: max(0.25rem, env(safe-area-inset-right) - 0.5rem);
      bottom: max(7rem, 100% + 0.5rem);
      z-index: 960;
      width: max-content;
      max-width: min(9rem, 28vw);
    }

    :host(.mobile-events-slot) {
      position: relative;
      z-index: 140;
      align-items: flex-end;
      touch-action: manipulation;
    }

    button {
      font: inherit;
      font-weight: 700;
      color: white;
      cursor: pointer;
      pointer-events: auto;
      border: 0;
    }

    button:focus-visible {
      outline: 2px solid var(--color-accent-bright);
      outline-offset: 2px;
    }

    .enable {
      min-height: 2.5rem;
      padding: 0.25rem 0.75rem;
      background: var(--color-accent);
      border-radius: 0.75rem;
    }

    .talk {
      width: 4.5rem;
      height: 4.5rem;
      -webkit-user-select: none;
      user-select: none;
      background: #3b4654;
      border-radius: 50%;
      box-shadow: var(--shadow-raised);
      touch-action: none;
      -webkit-touch-callout: none;
    }

    :host(.mobile-events-slot) .talk {
      width: 2.75rem;
      height: 2.75rem;
      padding: 0;
    }

    .talk.active {
      background: #1f9457;
      box-shadow:
        0 0 0 3px rgb(60 196 124 / 0.6),
        0 0 1.25rem rgb(60 196 124 / 0.8);
    }

    .talk.error {
      background: #7a1f22;
      box-shadow: 0 0 0 2px var(--color-danger);
    }

    .talk.connecting {
      animation: waiting 1.2s ease-in-out infinite;
    }

    svg {
      width: 1.5rem;
      height: 1.5rem;
      vertical-align: middle;
      pointer-events: none;
      fill: white;
    }

    path {
      fill: none;
      stroke: white;
      stroke-width: 2;
      stroke-linecap: round;
    }

    p {
      margin: 0;
      font-size: 0.75rem;
      line-height: 1.35;
      color: white;
      text-align: center;
      text-shadow:
        0 0 3px black,
        0 1px 2px black;
    }

    .failure {
      color: #ffb0b0;
    }

    .speaker {
      color: #a5f0c4;
    }

    @keyframes waiting {
      50% {
        opacity: 0.55;
      }
    }
  `;
}

function showVoiceToast(key: TextKey): void {
  showMessage(translate(key), "red", toastMs);
}

declare global {
  interface HTMLElementTagNameMap {
    "voice-ptt-panel": VoicePttPanel;
  }
}
