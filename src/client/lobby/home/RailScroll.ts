import type { ReactiveController, ReactiveControllerHost } from "lit";

/** A card that is this close to the middle of the rail has arrived there. */
const arrivalPx = 10;
/** Events that end a scroll to a card. Not all browsers send "scrollend". */
const scrollEnds = ["scrollend", "touchmove", "wheel"];

/** Tracks which card is in the middle of the rail, and scrolls other cards there. */
export class RailScroll implements ReactiveController {
  activeIndex = 0;
  /** Whether the rail scrolls to a chosen card. Cards that it passes do not become active. */
  isScrolling = false;
  /** False while the rail is hidden, until its active card is back in the middle. */
  private isPlaced = false;
  private rail: HTMLElement | null = null;
  private observer?: ResizeObserver;
  private pendingFrame = 0;

  constructor(private readonly host: ReactiveControllerHost & Element) {
    host.addController(this);
  }

  hostConnected(): void {
    if (this.rail) this.bind(this.rail);
  }

  hostDisconnected(): void {
    this.release();
  }

  bind(rail: HTMLElement): void {
    this.release();
    this.rail = rail;
    rail.addEventListener("scroll", this.requestSync, { passive: true });
    for (const end of scrollEnds) rail.addEventListener(end, this.endScroll, { passive: true });
    this.observer = new ResizeObserver(this.keepCard);
    this.observer.observe(rail);
  }

  private release(): void {
    this.rail?.removeEventListener("scroll", this.requestSync);
    for (const end of scrollEnds) this.rail?.removeEventListener(end, this.endScroll);
    this.observer?.disconnect();
    cancelAnimationFrame(this.pendingFrame);
  }

  readonly requestSync = (): void => {
    cancelAnimationFrame(this.pendingFrame);
    this.pendingFrame = requestAnimationFrame(() => this.sync());
  };

  private readonly endScroll = (): void => {
    this.isScrolling = false;
    this.requestSync();
  };

  /** Keeps the active card in the middle when the rail is resized, as on a turned phone. */
  private readonly keepCard = (): void => {
    this.isPlaced = !!this.rail?.clientWidth;
    this.scrollTo(this.activeIndex, { instant: true });
  };

  private get cards(): HTMLElement[] {
    return [...(this.rail?.querySelectorAll<HTMLElement>("[data-home-rail-card]") ?? [])];
  }

  /** The scroll position at which the card is in the middle of the rail. */
  private offsetOf(card: HTMLElement, rail: HTMLElement): number {
    return card.offsetLeft + card.offsetWidth / 2 - rail.clientWidth / 2;
  }

  private sync(): void {
    const { rail, cards } = this;
    // On a hidden page, the rail has no width.
    if (!this.isPlaced || !rail?.clientWidth || cards.length === 0) return;
    const distances = cards.map((card) => Math.abs(this.offsetOf(card, rail) - rail.scrollLeft));
    if (this.isScrolling && distances[this.activeIndex] > arrivalPx) return;
    this.isScrolling = false;
    const nearest = distances.indexOf(Math.min(...distances));
    if (nearest === this.activeIndex) return;
    this.activeIndex = nearest;
    this.host.requestUpdate();
  }

  scrollTo(index: number, { instant = false } = {}): void {
    const { rail, cards } = this;
    const card = cards[Math.min(cards.length - 1, Math.max(0, index))];
    if (!rail || !card) return;
    const isInstant = instant || matchMedia("(prefers-reduced-motion: reduce)").matches;
    this.activeIndex = cards.indexOf(card);
    this.isScrolling = true;
    this.host.requestUpdate();
    rail.scrollTo({ left: this.offsetOf(card, rail), behavior: isInstant ? "instant" : "smooth" });
    this.sync();
  }
}
