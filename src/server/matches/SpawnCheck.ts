import type { Pot, Stake } from "../coins/Pot";
import type { ReplayResult } from "../replay/replayMatch";
import type { MatchReplays } from "./MatchReplays";
import type { NationSales } from "./NationSales";
import type { Play } from "./Play";
import type { Seats } from "./seats/Seats";

/** After this many turns the spawn phase is over, and no further player can spawn. */
export const spawnTurns = 305;

/** Replays the spawn phase, and gives players who could not spawn their entry fees back. */
export class SpawnCheck {
  private isDone: boolean;

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly matchReplays: MatchReplays,
    private readonly nationSales: NationSales,
    private readonly onTeams: (teams: Record<string, string>) => void,
  ) {
    // Only matches for coins or a rank need to know who has spawned.
    this.isDone = !play.winners.isRefereed;
  }

  /** Called for every turn. */
  update(): void {
    if (this.isDone || this.play.turns.length < spawnTurns) return;
    void this.matchReplays.run("spawns", async () => {
      const result = await this.matchReplays.replayOrVoid("verdicts", { turns: spawnTurns });
      if (result) await this.settle(result);
    });
  }

  /**
   * Accepts the result of each replay that includes the spawn phase. If the refund fails, the next
   * replay tries again, at the latest the replay that decides who has won.
   */
  async settle({ unplaced, teams, nations }: ReplayResult): Promise<void> {
    if (this.isDone) return;
    this.onTeams(teams);
    this.nationSales.open(nations);
    const players = this.seats.playersOf(unplaced);
    if (players.length > 0) {
      const isUnusedFee = ({ playerId, purpose }: Stake) =>
        purpose === "entry fee" && players.includes(playerId);
      await this.pot?.giveBack(isUnusedFee, { spawnRefundsAt: Date.now() });
    }
    this.isDone = true;
  }
}
