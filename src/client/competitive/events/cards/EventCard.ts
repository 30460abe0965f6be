import { LitElement } from "lit";

/** A part of the event page. It gets all of its data from that page. */
export abstract class EventCard extends LitElement {
  override createRenderRoot(): this {
    return this;
  }
}
