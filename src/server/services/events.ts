import type { ActiveEventsResponse } from "../../protocol/services/events";
import type { Services } from "../http/openServices";

/** Nobody has announced an event yet. */
export function addEvents(services: Services): void {
  services.get("/events/active", (): ActiveEventsResponse => ({ event: null }));
}
