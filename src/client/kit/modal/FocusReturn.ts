/** Returns the focus to the element that had it before a page or a frame opened. */
export class FocusReturn {
  private focusedBefore: Element | null = null;

  remember(): void {
    this.focusedBefore = document.activeElement;
  }

  /** Does nothing if the player has already moved the focus out of the closed element. */
  restoreFrom(closed: Element): void {
    const focused = document.activeElement;
    const isLost = !focused || focused === document.body || closed.contains(focused);
    if (isLost && this.focusedBefore instanceof HTMLElement) {
      this.focusedBefore.focus({ preventScroll: true });
    }
    this.focusedBefore = null;
  }
}
