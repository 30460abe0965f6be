import type { ReactiveControllerHost } from "lit";

/** Hears of the next Back, in place of the page's history. */
interface BackWatcher extends EventTarget {
  destroy(): void;
}

declare global {
  interface Window {
    /** Missing in older browsers. */
    readonly CloseWatcher?: new () => BackWatcher;
  }
}

/** Android's Back closes an element that is open, like the browser's own dialogs. */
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
        // It serves only once: an element that refuses to close gets another one.
        watcher = null;
        close();
      });
    },
  });
}
