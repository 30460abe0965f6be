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
  private unsubscribe: (() => void)[] = [];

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
    this.subscribeOnce(match.eventBus);
  }

  /** Puts everything back that belonged to the last match. Choices of the player stay. */
  protected forgetMatch(): void {}

  /** Calls `on` for each event that the panel hears. */
  protected subscribe(_on: Subscribe): void {}

  /** One bus serves all matches; a second subscription would double every command. */
  private subscribeOnce(eventBus: EventBus): void {
    if (this.eventBus === eventBus) return;
    for (const leave of this.unsubscribe) leave();
    this.unsubscribe = [];
    this.eventBus = eventBus;
    this.subscribe((eventClass, handler) => {
      eventBus.on(eventClass, handler);
      this.unsubscribe.push(() => eventBus.off(eventClass, handler));
    });
  }
}

export type Subscribe = <E extends object>(
  eventClass: abstract new (...args: never[]) => E,
  handler: (event: E) => void,
) => void;
