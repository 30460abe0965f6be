import { nothing, type TemplateResult } from "lit";
import { property } from "lit/decorators.js";
import type { GameView } from "../../session/view/GameView";
import { MatchElement } from "../panel/MatchElement";

/** A table of players or teams. It is updated once a second, and only while it is visible. */
export abstract class Board extends MatchElement {
  @property({ type: Boolean }) visible = false;

  getTickIntervalMs(): number {
    return 1000;
  }

  tick(): void {
    if (this.visible) this.requestUpdate();
  }

  protected abstract renderBoard(game: GameView): TemplateResult;

  override render(): TemplateResult | typeof nothing {
    return this.visible && this.match ? this.renderBoard(this.match.game) : nothing;
  }
}

export function suppressMenu(event: Event): void {
  event.preventDefault();
}
