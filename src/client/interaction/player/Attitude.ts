/*
 * Fetches a player's profile and answers from it how that player stands to others. `ask` has to be
 * answered before `towards` returns a relation, and the callback tells the owner to read again.
 */
import type { PlayerProfile } from "../../../protocol/match/workerMessages";
import { Relation } from "../../../protocol/vocabulary";
import type { PlayerView } from "../../session/view/PlayerView";

/** How one player stands to the others, as the simulation last told it. */
export class Attitude {
  private player: PlayerView | null = null;
  private profile: PlayerProfile | null = null;

  constructor(private readonly onAnswer: () => void) {}

  forget(): void {
    this.player = null;
    this.profile = null;
  }

  async ask(player: PlayerView): Promise<void> {
    // The old answer stays in use while the same player is asked again.
    if (this.player !== player) this.profile = null;
    this.player = player;
    const profile = await player.profile();
    // Drops a late answer after `forget` or a question about someone else.
    if (this.player !== player) return;
    this.profile = profile;
    this.onAnswer();
  }

  /** Null until it is known. */
  towards(other: PlayerView, player: PlayerView): Relation | null {
    if (!this.profile || this.player !== player) return null;
    return this.profile.relations[other.smallID()] ?? Relation.Neutral;
  }
}
