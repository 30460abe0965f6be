import type { GameView } from "../../session/view/GameView";
import type { LoggedUpdates } from "../../session/view/RecordLog";

/** In ticks. A page that catches up with the match shows no effects of older events. */
export const MAX_UPDATE_AGE = 10;

/** The reader returns the updates since its last call, without those older than `MAX_UPDATE_AGE`. */
export function createRecentUpdatesReader(game: GameView): () => readonly LoggedUpdates[] {
  const read = game.records.createReader();
  return () =>
    read()
      .ticks.filter(({ tick }) => game.ticks() - tick <= MAX_UPDATE_AGE)
      .map(({ updates }) => updates);
}
