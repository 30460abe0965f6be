import type { Ledger } from "../coins/Ledger";
import { Pot } from "../coins/Pot";
import type { Database } from "../data/openDatabase";
import type { DecidedMatch } from "../matches/DecidedMatch";
import type { Matches } from "../matches/Matches";
import { beReady, type Duel, end, liveStatuses, sideOf, stake, undoStart } from "./Duel";
import type { Duels } from "./Duels";
import { openMatchOfTwo } from "./matchOfTwo";

type Failure = "insufficient_funds" | "invalid_state" | "player_busy";

/** Opens the matches of duels. Both players pay a stake, and the winner gets both. */
export class DuelMatches {
  constructor(
    private readonly duels: Duels,
    private readonly matches: Matches,
    private readonly database: Database,
    private readonly ledger: Ledger,
  ) {}

  /**
   * Opens the match when the second player is ready. For a rematch, the result of `afterMatch` need
   * not be known yet.
   */
  async beReady(id: string, playerId: string, afterMatch?: string): Promise<Duel | Failure> {
    if ((await this.ledger.wallet(playerId)).balance < stake) return "insufficient_funds";
    const live = await this.duels.liveOf(playerId);
    const isBusy = live && live.id !== id && (!afterMatch || live.gameId !== afterMatch);
    if (isBusy) return "player_busy";
    const prompted = afterMatch ? undefined : await this.duels.find(id);
    // A player who has just closed the page would lose the stake.
    if (prompted && !(await this.duels.areBothPresent(prompted))) return "invalid_state";
    const duel = await this.duels.change(id, (duel) => beReady(sideOf(duel, playerId))(duel));
    if (!duel) return "invalid_state";
    return duel.status === "starting" ? this.begin(duel, playerId) : duel;
  }

  /** Call this when a match is decided. */
  async close({ config, players }: DecidedMatch): Promise<void> {
    const { challengeId } = config;
    if (!challengeId) return;
    const winner = players.find(({ hasWon }) => hasWon);
    await this.duels.change(
      challengeId,
      end(liveStatuses, "completed", winner ? "won" : "undecided"),
    );
  }

  private async begin(duel: Duel, playerId: string): Promise<Duel | Failure> {
    const playerIds = Object.values(duel.players);
    const match = await openMatchOfTwo(this.matches, playerIds, {
      challengeId: duel.id,
      entryFee: stake,
      prepaidEntry: true,
      guaranteedWinnerNetPrize: 2 * stake,
    });
    const { gameID } = match;
    const pot = new Pot(this.database, gameID);
    for (const payer of playerIds) {
      if (await pot.pay({ playerId: payer, purpose: "entry fee", coins: stake })) continue;
      // Closing a match before its start refunds the stakes.
      match.close(1002, "insufficient_funds");
      await this.duels.change(duel.id, undoStart);
      return payer === playerId ? "insufficient_funds" : "invalid_state";
    }
    const begun = await this.duels.change(duel.id, ({ status }) =>
      status === "starting" ? { gameId: gameID } : undefined,
    );
    if (!begun) match.callOff();
    return begun ?? "invalid_state";
  }
}
