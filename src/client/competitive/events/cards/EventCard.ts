import { LitElement } from "lit";

/** A part of the events board. It shows what the board tells it, and knows nothing else. */
export abstract class EventCard extends LitElement {
  override createRenderRoot(): this {
    return this;
  }
}
