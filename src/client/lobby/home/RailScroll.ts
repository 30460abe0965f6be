import type { ReactiveController, ReactiveControllerHost } from "lit";

/** A card that is so near to its place has arrived there. */
const arrivalPx = 10;
/** Not every browser tells that a scroll has ended, but each tells of a hand on the rail. */
const travelEnds = ["scrollend", "touchmove", "wheel"];

/** Follows which card of the rail is in its middle, and brings others there. */
export class RailScroll implements ReactiveController {
  activeIndex = 0;
  /** On its way to the card that was chosen, past others that were not. */
  isTravelling = false;
  /** A rail that comes back stands anywhere until its card has been brought to the middle. */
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
    for (const end of travelEnds) rail.addEventListener(end, this.endTravel, { passive: true });
    this.observer = new ResizeObserver(this.keepCard);
    this.observer.observe(rail);
  }

  private release(): void {
    this.rail?.removeEventListener("scroll", this.requestSync);
    for (const end of travelEnds) this.rail?.removeEventListener(end, this.endTravel);
    this.observer?.disconnect();
    cancelAnimationFrame(this.pendingFrame);
  }

  readonly requestSync = (): void => {
    cancelAnimationFrame(this.pendingFrame);
    this.pendingFrame = requestAnimationFrame(() => this.sync());
  };

  private readonly endTravel = (): void => {
    this.isTravelling = false;
    this.requestSync();
  };

  /** The cards have other places on a phone that was turned, on this page or on another. */
  private readonly keepCard = (): void => {
    this.isPlaced = !!this.rail?.clientWidth;
    this.scrollTo(this.activeIndex, { instant: true });
  };

  private get cards(): HTMLElement[] {
    return [...(this.rail?.querySelectorAll<HTMLElement>("[data-home-rail-card]") ?? [])];
  }

  /** Where the rail would have to stand to have the card in its middle. */
  private offsetOf(card: HTMLElement, rail: HTMLElement): number {
    return card.offsetLeft + card.offsetWidth / 2 - rail.clientWidth / 2;
  }

  private sync(): void {
    const { rail, cards } = this;
    // A page that is hidden has no middle.
    if (!this.isPlaced || !rail?.clientWidth || cards.length === 0) return;
    const distances = cards.map((card) => Math.abs(this.offsetOf(card, rail) - rail.scrollLeft));
    if (this.isTravelling && distances[this.activeIndex] > arrivalPx) return;
    this.isTravelling = false;
    const nearest = distances.indexOf(Math.min(...distances));
    if (nearest === this.activeIndex) return;
    this.activeIndex = nearest;
    this.host.requestUpdate();
  }

  scrollTo(index: number, { instant = false } = {}): void {
    const { rail, cards } = this;
    const card = cards[Math.min(cards.length - 1, Math.max(0, index))];
    if (!rail || !card) return;
    const isStill = instant || matchMedia("(prefers-reduced-motion: reduce)").matches;
    this.activeIndex = cards.indexOf(card);
    this.isTravelling = true;
    this.host.requestUpdate();
    rail.scrollTo({ left: this.offsetOf(card, rail), behavior: isStill ? "instant" : "smooth" });
    this.sync();
  }
}
