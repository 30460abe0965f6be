/** Gives the focus back to whatever had it before a page or a frame took it. */
export class FocusReturn {
  private focusedBefore: Element | null = null;

  remember(): void {
    this.focusedBefore = document.activeElement;
  }

  /** Only from what has closed: a player who has moved on is left alone. */
  giveBackFrom(closed: Element): void {
    const focused = document.activeElement;
    const isLost = !focused || focused === document.body || closed.contains(focused);
    if (isLost && this.focusedBefore instanceof HTMLElement) {
      this.focusedBefore.focus({ preventScroll: true });
    }
    this.focusedBefore = null;
  }
}
