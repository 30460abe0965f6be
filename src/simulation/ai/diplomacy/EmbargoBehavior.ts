import { Relation } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

const GRUDGE = 20;

/** With whom a nation trades, and what it thinks of those who do not trade with it. */
export class EmbargoBehavior {
  private readonly embargoMalusApplied = new Set<Player>();

  constructor(
    private readonly game: Game,
    private readonly player: Player,
    /** The relation from which on it trades again; null for never. */
    private readonly forgivesFrom: Relation | null,
  ) {}

  updateRelationsFromEmbargos(): void {
    const { player, embargoMalusApplied } = this;
    for (const other of this.game.players()) {
      if (other === player) continue;
      const isEmbargoed = other.hasEmbargoAgainst(player);
      if (isEmbargoed === embargoMalusApplied.has(other)) continue;
      player.updateRelation(other, isEmbargoed ? -GRUDGE : GRUDGE);
      if (isEmbargoed) embargoMalusApplied.add(other);
      else embargoMalusApplied.delete(other);
    }
  }

  handleEmbargoesToHostileNations(): void {
    const { player, forgivesFrom } = this;
    for (const other of this.game.players()) {
      if (other === player) continue;
      const relation = player.relation(other);
      if (!player.hasEmbargoAgainst(other)) {
        if (relation === Relation.Hostile && !player.isOnSameTeam(other)) {
          player.addEmbargo(other, false);
        }
      } else if (forgivesFrom !== null && relation >= forgivesFrom) {
        player.stopEmbargo(other);
      }
    }
  }
}
