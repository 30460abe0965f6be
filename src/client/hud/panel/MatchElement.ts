import { LitElement } from "lit";
import type { EventBus } from "../../foundation/EventBus";
import type { Layer } from "../../render/Layer";
import type { MatchContext } from "../../session/MatchContext";

/**
 * A panel of the match. It stands in the page for the whole run, while matches come and
 * go: each hands itself over before `init`, and the panel forgets the one before.
 */
export abstract class MatchElement extends LitElement implements Layer {
  /** Null until the first match. The last one stays, so that its result can be read. */
  protected match: MatchContext | null = null;
  private eventBus: EventBus | null = null;
  private listening = new AbortController();

  /** Panels wear the styles of the page. One that brings its own keeps them to itself. */
  override createRenderRoot(): HTMLElement | DocumentFragment {
    const { elementStyles } = this.constructor as typeof LitElement;
    return elementStyles.length > 0 ? super.createRenderRoot() : this;
  }

  /** When the renderer is ready. */
  init(): void {}

  enterMatch(match: MatchContext): void {
    this.match = match;
    this.forgetMatch();
    this.requestUpdate();
    this.listenOnce(match.eventBus);
  }

  /** Puts everything back that belonged to the last match. Choices of the player stay. */
  protected forgetMatch(): void {}

  /** To the events of all matches, until the signal is aborted. */
  protected listen(_eventBus: EventBus, _signal: AbortSignal): void {}

  /** One bus serves all matches; listening to it twice would double every command. */
  private listenOnce(eventBus: EventBus): void {
    if (this.eventBus === eventBus) return;
    this.listening.abort();
    this.listening = new AbortController();
    this.eventBus = eventBus;
    this.listen(eventBus, this.listening.signal);
  }
}
