declare global {
  interface Window {
    /** Set by the page router. */
    showPage?: (pageId: string) => void;
    /** The id of the page that the router showed last. */
    currentPageId?: string;
  }
  interface WindowEventMap {
    /** Sent when the router has changed the page. The detail is the id of the new page. */
    showPage: CustomEvent<string>;
  }
}

/** Does nothing until the page router exists. */
export function showPage(pageId: string): void {
  window.showPage?.(pageId);
}
