import {
  ImmunityBarVisibilityEvent,
  SpawnBarVisibilityEvent,
} from "../../session/events/screenEvents";
import type { Subscribe } from "../panel/MatchElement";
import { TOP_BAR_PX } from "./TopBar";

/** How far the bars at the top edge push down a panel that hangs from there. */
export class TopBarOffset {
  private isSpawnBarShown = false;
  private isImmunityBarShown = false;

  /** Calls `move` with the pixels whenever they change. */
  constructor(private readonly move: (pixels: number) => void) {}

  subscribe(on: Subscribe): void {
    on(SpawnBarVisibilityEvent, ({ visible }) => {
      this.isSpawnBarShown = visible;
      this.update();
    });
    on(ImmunityBarVisibilityEvent, ({ visible }) => {
      this.isImmunityBarShown = visible;
      this.update();
    });
  }

  private update(): void {
    const bars = Number(this.isSpawnBarShown) + Number(this.isImmunityBarShown);
    this.move(bars * TOP_BAR_PX);
  }
}
