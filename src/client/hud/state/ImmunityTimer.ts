import { customElement } from "lit/decorators.js";
import { GameMode } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import { ImmunityBarVisibilityEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import { type BarSegment, TOP_BAR_PX, TopBar } from "./TopBar";

/** Shows how long players can't be attacked yet, in matches with an extended immunity. */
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

  /** In a team match, this bar is below the one with the teams' shares of the land. */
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
