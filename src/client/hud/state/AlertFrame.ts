/*
 * Draws a blinking frame when `showAlert` is called and the player's settings allow it. The end of
 * the CSS animation removes the frame again, so no timer is needed. A new match also clears it.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { MatchElement } from "../panel/MatchElement";

/** A frame around the screen, which blinks when the player is betrayed or attacked. */
@customElement("alert-frame")
export class AlertFrame extends MatchElement {
  @state() private isActive = false;
  /**
   * Also serves as the CSS class of the frame, so the two names must match the style sheet.
   */
  @state() private alertType: "betrayal" | "land-attack" = "betrayal";
  private readonly userSettings = new UserSettings();

  protected override resetForMatch(): void {
    this.dismissAlert();
  }

  /** While a frame blinks, another alert only changes its colour. */
  showAlert(kind: string): void {
    if (!this.userSettings.alertFrame()) return;
    // Two kinds lead to the frame for attacks. Any other kind, even an unknown one, is shown as a
    // betrayal.
    const isLandAttack = kind === "incoming-attack" || kind === "land-attack";
    this.alertType = isLandAttack ? "land-attack" : "betrayal";
    this.isActive = true;
  }

  /**
   * Leaves `alertType` alone, since the next alert sets it before the frame appears again.
   */
  readonly dismissAlert = (): void => {
    this.isActive = false;
  };

  override render(): TemplateResult | typeof nothing {
    if (!this.isActive) return nothing;
    return html`<div class="alert-frame ${this.alertType}" @animationend=${this.dismissAlert}></div>`;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "alert-frame": AlertFrame;
  }
}
