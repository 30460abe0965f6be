declare global {
  interface Window {
    /** The page router puts it here. */
    showPage?: (pageId: string) => void;
    /** The page that the router has shown last. */
    currentPageId?: string;
  }
  interface WindowEventMap {
    /** Another page is on screen; the detail is its id. */
    showPage: CustomEvent<string>;
  }
}

/** Shows one of the client's pages, as soon as there is a page router. */
export function showPage(pageId: string): void {
  window.showPage?.(pageId);
}
