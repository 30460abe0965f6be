import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import {
  cancelRematch,
  fetchDuelInbox,
  fetchRematchStatus,
  requestRematch,
  syncDuelChallenge,
} from "../../api/services/duels";
import { pollGameAndJoin } from "../../competitive/joining/pollGameAndJoin";
import { toDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { hideGameStartingModal } from "../../session/joining/gameStartingModal";

/** What the duel service tells the page, from outside. */
export interface DuelLaunch {
  challengeId?: unknown;
  gameId?: unknown;
  deploymentSlot?: unknown;
}

declare global {
  interface DocumentEventMap {
    "duel-rematch-status": CustomEvent<{ status?: unknown; matchId?: unknown }>;
    "duel-challenge-launch": CustomEvent<DuelLaunch>;
  }
}

type RematchState = "idle" | "waiting" | "opponent-waiting" | "starting";

interface FoundGame {
  gameId: string;
  challengeId?: string;
  deploymentSlot?: DeploymentSlot | null;
}

const patienceMs = 30_000;
const pauseMs = 1000;

/** Once more against the same opponent: from the wish of one of them to the new game. */
export class Rematch {
  state: RematchState = "idle";
  isBusy = false;
  private request: Promise<void> = Promise.resolve();
  /** Whatever began under an earlier one is over. */
  private token = 0;

  constructor(
    private readonly gameID: string,
    private readonly onChange: () => void,
    /** The old match makes room. */
    private readonly onStarting: () => void,
  ) {}

  ask(): void {
    if (this.isBusy || this.state === "waiting" || this.state === "starting") return;
    this.request = this.send();
  }

  private async send(): Promise<void> {
    const token = ++this.token;
    this.isBusy = true;
    this.onChange();
    const answer = await requestRematch(this.gameID);
    if (token !== this.token) {
      if (answer && answer.status === "waiting") await cancelRematch(this.gameID);
      return;
    }
    this.isBusy = false;
    if (!answer) {
      showMessage(translate("win_modal.rematch_failed"), "red", 4000);
    } else if (answer.status === "waiting") {
      this.state = "waiting";
    } else if (answer.status === "starting") {
      this.launch(answer);
    }
    this.onChange();
  }

  /**
   * Nobody waits for the rematch any more. The request is taken back, since it holds the stake
   * of the player; the promise is kept when the service knows.
   */
  async withdraw(): Promise<void> {
    const { state, request } = this;
    this.token++;
    this.state = "idle";
    this.isBusy = false;
    this.onChange();
    if (state === "waiting") await cancelRematch(this.gameID);
    else await request;
  }

  /**
   * Also while the player waits: the service forgets a request after two minutes, and would have
   * begun the rematch if it still knew the player's.
   */
  hearOpponent(status: unknown): void {
    if (status !== "waiting" || this.state === "starting") return;
    this.state = "opponent-waiting";
    this.onChange();
  }

  hearLaunch(launch: DuelLaunch): void {
    if (this.state === "waiting" || this.state === "opponent-waiting") this.launch(launch);
  }

  /** The new game was announced and never came. */
  giveUp(): void {
    if (this.state !== "starting") return;
    this.token++;
    this.state = "idle";
    hideGameStartingModal();
    showMessage(translate("duel_challenge.join_timeout"), "red", 4000);
    this.onChange();
  }

  private launch({ gameId, ...launch }: DuelLaunch): void {
    const challengeId = textOf(launch.challengeId);
    const deploymentSlot = toDeploymentSlot(launch.deploymentSlot);
    const token = ++this.token;
    this.state = "starting";
    this.isBusy = false;
    this.onStarting();
    const known = textOf(gameId);
    if (known) join({ gameId: known, challengeId, deploymentSlot });
    else void this.pollRematchGameId(token, challengeId, deploymentSlot);
  }

  /** The service has not named the new game, or its word was lost. */
  private async pollRematchGameId(
    token: number,
    challengeId: string | undefined,
    slot: DeploymentSlot | null,
  ): Promise<void> {
    const places = [
      async () => challengeId !== undefined && syncDuelChallenge(challengeId),
      async () => fetchRematchStatus(this.gameID),
      async () => {
        const inbox = await fetchDuelInbox();
        const duel = inbox && (inbox.activeGame ?? inbox.active);
        return duel ? { ...duel, challengeId: duel.id } : false;
      },
    ];
    const deadline = Date.now() + patienceMs;
    while (Date.now() < deadline) {
      for (const ask of places) {
        const found: Partial<Record<keyof DuelLaunch, string | null>> = (await ask()) || {};
        if (token !== this.token) return;
        if (!found.gameId) continue;
        join({
          gameId: found.gameId,
          challengeId: found.challengeId || challengeId,
          deploymentSlot: slot ?? toDeploymentSlot(found.deploymentSlot),
        });
        return;
      }
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
      if (token !== this.token) return;
    }
    this.giveUp();
  }
}

function join({ gameId, ...options }: FoundGame): void {
  void pollGameAndJoin(gameId, "challenge-duel", options);
}

function textOf(value: unknown): string | undefined {
  return typeof value === "string" && value !== "" ? value : undefined;
}
