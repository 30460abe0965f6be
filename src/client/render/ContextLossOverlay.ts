/** Covers the page while the browser restores a lost canvas context. */
export class ContextLossOverlay {
  /**
   * Null while hidden, so it also tells `show` that no second overlay may be added.
   */
  private element: HTMLElement | null = null;

  show(): void {
    if (this.element) return;
    this.element = document.createElement("div");
    this.element.id = "game-context-loss-overlay";
    this.element.role = "status";
    this.element.ariaLive = "polite";
    this.element.dir = "rtl";
    this.element.textContent = "در حال بازیابی تصویر…";
    Object.assign(this.element.style, {
      position: "fixed",
      inset: "0",
      zIndex: "55000",
      display: "flex",
      alignItems: "center",
      justifyContent: "center",
      background: "rgba(3,22,40,0.85)",
      color: "#e2e8f0",
      fontSize: "1rem",
      pointerEvents: "none",
    });
    document.body.append(this.element);
  }

  /**
   * May be called without a `show` before it, as `GameRenderer.destroy` does. Resetting the field
   * lets the next loss build a new overlay.
   */
  hide(): void {
    this.element?.remove();
    this.element = null;
  }
}
