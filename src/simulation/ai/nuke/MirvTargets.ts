/*
 * Picks candidates for a nation's MIRV from the current state of the game, without storing
 * anything between calls. One selector looks for attackers, one for a player close to winning, and
 * one for a player far ahead in cities. They share the same test for valid targets and return null
 * if nobody fits. Recent hits are not considered here, which is left to the caller.
 */
import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import { landOfTeams } from "../../execution/player/WinCheckExecution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import { largest } from "../strength";

export class MirvTargets {
  constructor(
    private readonly game: Game,
    private readonly player: Player,
  ) {}

  /** The largest player whose MIRV is flying to the nation's land. */
  selectCounterMirvTarget(): Player | null {
    return largest(this.validTargetPlayers().filter((other) => this.isInboundMIRVFrom(other)));
  }

  /**
   * Goes by who owns the target tile now, so a MIRV stops counting if that tile changes hands
   * during the flight.
   */
  private isInboundMIRVFrom(other: Player): boolean {
    const { game, player } = this;
    return other.units(UnitType.MIRV).some((mirv) => {
      const target = mirv.targetTile();
      return target !== undefined && game.ownerID(target) === player.smallID();
    });
  }

  /** The player who is about to win. If a team is, its largest member. */
  selectVictoryDenialTarget(): Player | null {
    const { game } = this;
    const land = game.numLandTiles();
    // Avoids a division by zero in the shares below.
    if (land === 0) return null;
    const teamShare = this.forDifficulty(0.9, 0.8, 0.7, 0.6);
    const individualShare = this.forDifficulty(0.75, 0.65, 0.55, 0.4);
    const teamLand = landOfTeams(game);
    // Returns 0 for anyone who is no candidate. A team's share goes to its largest member alone,
    // so the other members get 0. If that member is not a valid target, the team yields none.
    const winningShareOf = (other: Player): number => {
      const team = other.team();
      if (team === null) {
        const share = other.numTilesOwned() / land;
        return share >= individualShare ? share : 0;
      }
      const share = (teamLand.get(team) ?? 0) / land;
      if (share < teamShare) return 0;
      const members = game.players().filter((player) => player.team() === team);
      return largest(members) === other ? share : 0;
    };

    let target: Player | null = null;
    let largestShare = 0;
    for (const other of this.validTargetPlayers()) {
      const share = winningShareOf(other);
      // Drops the zeros as well, and on equal shares keeps the player who came first.
      if (share <= largestShare) continue;
      target = other;
      largestShare = share;
    }
    return target;
  }

  /** The player who has far more cities than any other player. */
  selectSteamrollStopTarget(): Player | null {
    // The leader is sought among all players, including bots and the nation itself. Validity is
    // tested at the end, so an invalid leader means no target, not the runner-up.
    let leader: Player | null = null;
    let mostCities = 0;
    let secondMostCities = 0;
    const players = this.game.players();
    if (players.length < 2) return null;
    for (const other of players) {
      const cities = other.unitCount(UnitType.City);
      if (leader === null || cities > mostCities) {
        // The old maximum moves down to second place. With counts 5, 12 and 9, the pair goes from
        // 5 and 0 to 12 and 5, then to 12 and 9.
        secondMostCities = mostCities;
        mostCities = cities;
        leader = other;
      } else if (cities > secondMostCities) {
        secondMostCities = cities;
      }
    }
    if (mostCities <= this.forDifficulty(15, 10, 10, 8)) return null;
    // Reaching the factor exactly is enough: on Hard, 12 cities against 10 pass, since 10 * 1.2 =
    // 12.
    if (mostCities < secondMostCities * this.forDifficulty(1.5, 1.3, 1.2, 1.15)) return null;
    return leader !== null && this.isValidTarget(leader) ? leader : null;
  }

  private validTargetPlayers(): Player[] {
    return this.game.players().filter((other) => this.isValidTarget(other));
  }

  private isValidTarget(other: Player): boolean {
    const { player } = this;
    return other !== player && other.type() !== PlayerType.Bot && !player.isOnSameTeam(other);
  }

  /**
   * The values must be in the order from easy to impossible, because the choice goes by position.
   */
  private forDifficulty(easy: number, medium: number, hard: number, impossible: number): number {
    const { difficulty } = this.game.config().gameConfig();
    return byDifficulty(difficulty, [easy, medium, hard, impossible]);
  }
}
