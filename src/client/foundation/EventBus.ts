type EventClass<E extends object> = abstract new (...args: never[]) => E;
type Handler = (event: object) => void;

/** The handlers of one event class. One that leaves during an emission leaves a gap. */
interface Audience {
  handlers: (Handler | null)[];
  emissions: number;
}

/**
 * Lets the parts of the page talk without knowing each other. An event reaches
 * the handlers of its own class, at once and in the order of their registration;
 * a handler that joins during an emission is called in it, too.
 */
export class EventBus {
  private readonly audiences = new Map<unknown, Audience>();

  /** Until the signal is aborted, or for good. */
  on<E extends object>(
    eventClass: EventClass<E>,
    handler: (event: E) => void,
    signal?: AbortSignal,
  ): void {
    if (signal?.aborted) return;
    let audience = this.audiences.get(eventClass);
    if (!audience) {
      audience = { handlers: [], emissions: 0 };
      this.audiences.set(eventClass, audience);
    }
    // Only events of this very class reach the audience.
    audience.handlers.push(handler as Handler);
    signal?.addEventListener("abort", () => this.off(eventClass, handler));
  }

  /** Removes the first registration of the handler. */
  off<E extends object>(eventClass: EventClass<E>, handler: (event: E) => void): void {
    const audience = this.audiences.get(eventClass);
    if (!audience) return;
    const index = audience.handlers.indexOf(handler as Handler);
    if (index < 0) return;
    if (audience.emissions > 0) audience.handlers[index] = null;
    else audience.handlers.splice(index, 1);
  }

  emit(event: object): void {
    const audience = this.audiences.get(event.constructor);
    if (!audience) return;
    audience.emissions++;
    try {
      for (const handler of audience.handlers) handler?.(event);
    } finally {
      audience.emissions--;
      if (audience.emissions === 0 && audience.handlers.includes(null)) {
        audience.handlers = audience.handlers.filter((handler) => handler !== null);
      }
    }
  }
}
