import type { PlayerProfile } from "../../../protocol/match/workerMessages";
import { Relation } from "../../../protocol/vocabulary";
import type { PlayerView } from "../../session/view/PlayerView";

/** The relations of one player to all others, as last loaded from the simulation. */
export class PlayerRelations {
  private player: PlayerView | null = null;
  private profile: PlayerProfile | null = null;

  constructor(private readonly onLoad: () => void) {}

  forget(): void {
    this.player = null;
    this.profile = null;
  }

  async load(player: PlayerView): Promise<void> {
    if (this.player !== player) this.profile = null;
    this.player = player;
    const profile = await player.profile();
    if (this.player !== player) return;
    this.profile = profile;
    this.onLoad();
  }

  /** What `player` thinks of `other`. Null until the relations of `player` are loaded. */
  towards(other: PlayerView, player: PlayerView): Relation | null {
    if (!this.profile || this.player !== player) return null;
    return this.profile.relations[other.smallID()] ?? Relation.Neutral;
  }
}
