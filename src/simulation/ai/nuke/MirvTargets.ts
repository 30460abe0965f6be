import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import { landOfTeams, largest } from "../strength";

/** Against whom a player would use a MIRV, and for which reason. */
export class MirvTargets {
  constructor(
    private readonly game: Game,
    private readonly player: Player,
  ) {}

  /** The largest of those whose own MIRV is on its way to the player. */
  selectCounterMirvTarget(): Player | null {
    return largest(this.validTargetPlayers().filter((other) => this.isInboundMIRVFrom(other)));
  }

  private isInboundMIRVFrom(other: Player): boolean {
    const { game, player } = this;
    return other.units(UnitType.MIRV).some((mirv) => {
      const target = mirv.targetTile();
      return target !== undefined && game.ownerID(target) === player.smallID();
    });
  }

  /** Whoever is about to win. A team is struck at its largest member. */
  selectVictoryDenialTarget(): Player | null {
    const { game } = this;
    const land = game.numLandTiles();
    if (land === 0) return null;
    const teamShare = this.forDifficulty(0.9, 0.8, 0.7, 0.6);
    const individualShare = this.forDifficulty(0.75, 0.65, 0.55, 0.4);
    const teams = landOfTeams(game.players());
    const severityOf = (other: Player): number => {
      const team = other.team();
      if (team === null) {
        const share = other.numTilesOwned() / land;
        return share >= individualShare ? share : 0;
      }
      const side = teams.get(team);
      if (side === undefined || side.largest !== other) return 0;
      const share = side.tiles / land;
      return share >= teamShare ? share : 0;
    };

    let target: Player | null = null;
    let severest = 0;
    for (const other of this.validTargetPlayers()) {
      const severity = severityOf(other);
      if (severity <= severest) continue;
      target = other;
      severest = severity;
    }
    return target;
  }

  /** Whoever has far more cities than anybody else. */
  selectSteamrollStopTarget(): Player | null {
    let leader: Player | null = null;
    let most = 0;
    let second = 0;
    const players = this.game.players();
    if (players.length < 2) return null;
    for (const other of players) {
      const cities = other.unitCount(UnitType.City);
      if (leader === null || cities > most) {
        second = most;
        most = cities;
        leader = other;
      } else if (cities > second) {
        second = cities;
      }
    }
    if (most <= this.forDifficulty(15, 10, 10, 8)) return null;
    if (most < second * this.forDifficulty(1.5, 1.3, 1.2, 1.15)) return null;
    return leader !== null && this.isValidTarget(leader) ? leader : null;
  }

  private validTargetPlayers(): Player[] {
    return this.game.players().filter((other) => this.isValidTarget(other));
  }

  private isValidTarget(other: Player): boolean {
    const { player } = this;
    return other !== player && other.type() !== PlayerType.Bot && !player.isOnSameTeam(other);
  }

  private forDifficulty(easy: number, medium: number, hard: number, impossible: number): number {
    const { difficulty } = this.game.config().gameConfig();
    return byDifficulty(difficulty, [easy, medium, hard, impossible]);
  }
}
