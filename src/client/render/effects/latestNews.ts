import type { GameView } from "../../session/view/GameView";
import type { LoggedUpdates } from "../../session/view/RecordLog";

/** In ticks. Nobody wants to see the effects of a past that was only caught up with. */
export const MAX_NEWS_AGE = 10;

/** Answers what happened since its last call and is still news. */
export function createNewsReader(game: GameView): () => readonly LoggedUpdates[] {
  const read = game.records.createReader();
  return () =>
    read()
      .ticks.filter(({ tick }) => game.ticks() - tick <= MAX_NEWS_AGE)
      .map(({ updates }) => updates);
}
