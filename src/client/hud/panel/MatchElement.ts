import { LitElement } from "lit";
import type { EventBus } from "../../foundation/EventBus";
import type { Layer } from "../../render/Layer";
import type { MatchContext } from "../../session/MatchContext";

/**
 * A panel of the match. It stays on the page from match to match: each match calls `enterMatch`
 * before `init`, and the panel forgets the match before.
 */
export abstract class MatchElement extends LitElement implements Layer {
  /** Null until the first match. Kept after a match, so that the player can read its result. */
  protected match: MatchContext | null = null;
  private eventBus: EventBus | null = null;
  private listening = new AbortController();

  /** Panels use the styles of the page. Only those with their own styles get a shadow root. */
  override createRenderRoot(): HTMLElement | DocumentFragment {
    const { elementStyles } = this.constructor as typeof LitElement;
    return elementStyles.length > 0 ? super.createRenderRoot() : this;
  }

  /** Called when the renderer is ready. */
  init(): void {}

  enterMatch(match: MatchContext): void {
    this.match = match;
    this.resetForMatch();
    this.requestUpdate();
    this.listenOnce(match.eventBus);
  }

  /** Resets what belonged to the last match. Choices of the player are kept. */
  protected resetForMatch(): void {}

  /** Adds listeners for the events of all matches, until the signal is aborted. */
  protected listen(_eventBus: EventBus, _signal: AbortSignal): void {}

  /** All matches use the same event bus. Listening twice would run every command twice. */
  private listenOnce(eventBus: EventBus): void {
    if (this.eventBus === eventBus) return;
    this.listening.abort();
    this.listening = new AbortController();
    this.eventBus = eventBus;
    this.listen(eventBus, this.listening.signal);
  }
}
