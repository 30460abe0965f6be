import type { ReactiveControllerHost } from "lit";

/** Receives the next press of the back button instead of the page's history. */
interface BackWatcher extends EventTarget {
  destroy(): void;
}

declare global {
  interface Window {
    /** Missing in older browsers. */
    readonly CloseWatcher?: new () => BackWatcher;
  }
}

/** Lets Android's back button close an open element, as it closes the browser's own dialogs. */
export function closeOnBack(
  host: ReactiveControllerHost,
  isOpen: () => boolean,
  close: () => void,
): void {
  const { CloseWatcher } = window;
  if (!CloseWatcher) return;
  let watcher: BackWatcher | null = null;
  host.addController({
    hostUpdated() {
      if (isOpen() === (watcher !== null)) return;
      watcher?.destroy();
      watcher = isOpen() ? new CloseWatcher() : null;
      watcher?.addEventListener("close", () => {
        // A watcher works only once. If the element stays open, its next update creates a new one.
        watcher = null;
        close();
      });
    },
  });
}
