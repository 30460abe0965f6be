import { customElement } from "lit/decorators.js";
import { GameMode } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import { ImmunityBarVisibilityEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import { type BarSegment, TOP_BAR_PX, TopBar } from "./TopBar";

/** How long nobody may attack a player yet, in matches that give more than a moment for it. */
@customElement("immunity-timer")
export class ImmunityTimer extends TopBar {
  protected override measure({ game }: MatchContext): readonly BarSegment[] {
    const rules = game.config();
    const isRunning =
      rules.hasExtendedSpawnImmunity() && !game.inSpawnPhase() && game.isSpawnImmunityActive();
    if (!isRunning) return [];
    const passed = game.ticks() - rules.numSpawnPhaseTurns();
    const share = clamp(passed / rules.spawnImmunityDuration(), 0, 1);
    return [{ share, color: "rgba(255, 165, 0, 0.9)" }];
  }

  /** In a match of teams, their shares of the land have the place at the edge. */
  protected override get top(): number {
    const mode = this.match?.game.config().gameConfig().gameMode;
    return mode === GameMode.Team ? TOP_BAR_PX : 0;
  }

  protected override announcement(visible: boolean): ImmunityBarVisibilityEvent {
    return new ImmunityBarVisibilityEvent(visible);
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "immunity-timer": ImmunityTimer;
  }
}
