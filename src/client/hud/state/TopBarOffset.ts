import type { EventBus } from "../../foundation/EventBus";
import {
  ImmunityBarVisibilityEvent,
  SpawnBarVisibilityEvent,
} from "../../session/events/screenEvents";
import { TOP_BAR_PX } from "./TopBar";

/** Moves a panel at the top edge down by the height of the visible bars. */
export class TopBarOffset {
  private isSpawnBarShown = false;
  private isImmunityBarShown = false;

  /** Calls `move` with the pixels whenever they change. */
  constructor(private readonly move: (pixels: number) => void) {}

  listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(SpawnBarVisibilityEvent, this.onSpawnBar, signal);
    eventBus.on(ImmunityBarVisibilityEvent, this.onImmunityBar, signal);
  }

  private readonly onSpawnBar = ({ visible }: SpawnBarVisibilityEvent): void => {
    this.isSpawnBarShown = visible;
    this.update();
  };

  private readonly onImmunityBar = ({ visible }: ImmunityBarVisibilityEvent): void => {
    this.isImmunityBarShown = visible;
    this.update();
  };

  private update(): void {
    const bars = Number(this.isSpawnBarShown) + Number(this.isImmunityBarShown);
    this.move(bars * TOP_BAR_PX);
  }
}
