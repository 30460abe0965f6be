import type { ClientAssumeNationMessage } from "../../protocol/connection/clientMessages";
import { isPaidFfaLobby, takeoverPrice } from "../../protocol/lobby/takeover";
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { Difficulty } from "../../protocol/vocabulary";
import type { Pot } from "./Pot";

interface Claim {
  nationId: string;
  /** A repeated request has the same key. */
  idempotencyKey?: string;
  isPaid: boolean;
}

/** The end of a text key that begins with "reincarnate." */
type Refusal =
  | "feature_unavailable"
  | "invalid_nation"
  | "already_used"
  | "payment_pending"
  | "nation_claimed"
  | "nation_claim_pending"
  | "insufficient_coins"
  | "payment_failed";

/**
 * Eliminated players buy a nation and play on as its leader. Each player and each nation only once.
 */
export class Takeovers {
  private readonly claims = new Map<string, Claim>();

  constructor(
    private readonly config: GameConfig,
    private readonly pot: Pot | undefined,
  ) {}

  /** Restores a purchase from the turns that an earlier process has written. */
  recall(playerId: string, nationId: string): void {
    this.claims.set(playerId, { nationId, isPaid: true });
  }

  isBuyer(playerId: string): boolean {
    return this.claims.has(playerId);
  }

  async buy(
    playerId: string,
    { nationId, idempotencyKey }: ClientAssumeNationMessage,
    nations: Promise<ReadonlyMap<string, Difficulty>>,
  ): Promise<"bought" | "repeated" | Refusal> {
    const { config, pot, claims } = this;
    if (!pot || !isPaidFfaLobby(config)) return "feature_unavailable";
    const own = claims.get(playerId);
    if (own?.idempotencyKey === idempotencyKey) return "repeated";
    if (own) return own.isPaid ? "already_used" : "payment_pending";
    const rival = [...claims.values()].find((claim) => claim.nationId === nationId);
    if (rival) return rival.isPaid ? "nation_claimed" : "nation_claim_pending";

    const claim: Claim = { nationId, idempotencyKey, isPaid: false };
    claims.set(playerId, claim);
    try {
      const difficulty = (await nations).get(nationId);
      if (!difficulty) return "invalid_nation";
      const coins = takeoverPrice(config.entryFee ?? 0, difficulty);
      claim.isPaid = await pot.pay({ playerId, purpose: "takeover", coins });
      return claim.isPaid ? "bought" : "insufficient_coins";
    } catch {
      return "payment_failed";
    } finally {
      if (!claim.isPaid) claims.delete(playerId);
    }
  }
}
