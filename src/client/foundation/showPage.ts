declare global {
  interface Window {
    /** The page router puts it here. */
    showPage?: (pageId: string) => void;
  }
}

/** Shows one of the client's pages, as soon as there is a page router. */
export function showPage(pageId: string): void {
  window.showPage?.(pageId);
}
