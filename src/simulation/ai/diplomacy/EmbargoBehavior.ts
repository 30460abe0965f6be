/*
 * Keeps a nation's relations and embargoes in step. Embargoes against it lower its relation to the
 * sender, and a hostile relation makes it start an embargo of its own.
 */
import { Relation } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

const RELATION_PENALTY = 20;

export class EmbargoBehavior {
  /**
   * Remembers whose embargo has already been charged, so repeated calls don't lower the relation
   * again.
   */
  private readonly embargoMalusApplied = new Set<Player>();

  constructor(
    private readonly game: Game,
    private readonly player: Player,
    /** The relation at which the nation stops its embargo. Null if it never does. */
    private readonly endsEmbargoAt: Relation | null,
  ) {}

  updateRelationsFromEmbargos(): void {
    const { player, embargoMalusApplied } = this;
    for (const other of this.game.players()) {
      if (other === player) continue;
      const isEmbargoed = other.hasEmbargoAgainst(player);
      if (isEmbargoed === embargoMalusApplied.has(other)) continue;
      // Lifting the embargo gives back the same 20 points that it cost.
      player.updateRelation(other, isEmbargoed ? -RELATION_PENALTY : RELATION_PENALTY);
      if (isEmbargoed) embargoMalusApplied.add(other);
      else embargoMalusApplied.delete(other);
    }
  }

  handleEmbargoesToHostileNations(): void {
    const { player, endsEmbargoAt } = this;
    for (const other of this.game.players()) {
      if (other === player) continue;
      const relation = player.relation(other);
      if (!player.hasEmbargoAgainst(other)) {
        if (relation === Relation.Hostile && !player.isOnSameTeam(other)) {
          // Teammates are left out, however bad the relation. An embargo ends only if
          // endsEmbargoAt is set and the relation has reached it.
          player.addEmbargo(other, false);
        }
      } else if (endsEmbargoAt !== null && relation >= endsEmbargoAt) {
        player.stopEmbargo(other);
      }
    }
  }
}
