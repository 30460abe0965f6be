import type { TileRef } from "../../protocol/match/terrain";
import type { BuildableUnit } from "../../protocol/match/workerMessages";
import { BuildUnitIntentEvent, SendUpgradeStructureIntentEvent } from "./events/intentEvents";
import type { MatchContext } from "./MatchContext";
import { isAimedBomb } from "./UiState";

/** Sends the order that the simulation allows at the tile. Prefers an upgrade to a new unit. */
export function buildOrUpgrade(
  { eventBus, uiState }: Pick<MatchContext, "eventBus" | "uiState">,
  { type, canBuild, canUpgrade }: BuildableUnit,
  tile: TileRef,
): void {
  if (canUpgrade !== false) {
    eventBus.emit(new SendUpgradeStructureIntentEvent(canUpgrade, type));
  } else if (canBuild !== false) {
    const direction = isAimedBomb(type) ? uiState.rocketDirectionUp : undefined;
    eventBus.emit(new BuildUnitIntentEvent(type, tile, direction));
  }
}
