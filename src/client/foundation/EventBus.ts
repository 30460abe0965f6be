type EventClass<E extends object> = abstract new (...args: never[]) => E;
type Handler = (event: object) => void;

/** The handlers of one event class. A handler removed during an emission is replaced by null. */
interface HandlerList {
  handlers: (Handler | null)[];
  runningEmissions: number;
}

/**
 * Sends events between parts of the page that don't import each other. `emit` calls the handlers
 * of exactly the event's class, synchronously and in the order of their registration. A handler
 * that is added during an emission is called in it, too.
 */
export class EventBus {
  private readonly handlerLists = new Map<unknown, HandlerList>();

  /** The handler is removed when the signal is aborted. */
  on<E extends object>(
    eventClass: EventClass<E>,
    handler: (event: E) => void,
    signal?: AbortSignal,
  ): void {
    if (signal?.aborted) return;
    let list = this.handlerLists.get(eventClass);
    if (!list) {
      list = { handlers: [], runningEmissions: 0 };
      this.handlerLists.set(eventClass, list);
    }
    // The cast is safe: `emit` passes only events of this class.
    list.handlers.push(handler as Handler);
    signal?.addEventListener("abort", () => this.off(eventClass, handler));
  }

  /** Removes the first registration of the handler. */
  off<E extends object>(eventClass: EventClass<E>, handler: (event: E) => void): void {
    const list = this.handlerLists.get(eventClass);
    if (!list) return;
    const index = list.handlers.indexOf(handler as Handler);
    if (index < 0) return;
    if (list.runningEmissions > 0) list.handlers[index] = null;
    else list.handlers.splice(index, 1);
  }

  emit(event: object): void {
    const list = this.handlerLists.get(event.constructor);
    if (!list) return;
    list.runningEmissions++;
    try {
      for (const handler of list.handlers) handler?.(event);
    } finally {
      list.runningEmissions--;
      if (list.runningEmissions === 0 && list.handlers.includes(null)) {
        list.handlers = list.handlers.filter((handler) => handler !== null);
      }
    }
  }
}
