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
import { wait } from "../../foundation/wait";
import { hideGameStartingModal } from "../../session/joining/gameStartingModal";

/** The duel service's unchecked data about a duel that begins. */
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

const maxWaitMs = 30_000;
const pollMs = 1000;
const requestCheckMs = 10_000;

/** A rematch against the last opponent, from a player's request to the start of the new match. */
export class Rematch {
  state: RematchState = "idle";
  isBusy = false;
  private pendingRequest: Promise<void> = Promise.resolve();
  /** Changes with each new step. Work that began with an earlier token has to stop. */
  private token = 0;

  constructor(
    private readonly gameID: string,
    private readonly onChange: () => void,
    /** Called when the rematch is about to start. */
    private readonly onStarting: () => void,
  ) {}

  request(): void {
    if (this.isBusy || this.state === "waiting" || this.state === "starting") return;
    this.pendingRequest = this.send();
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
      void this.watchRequest(token);
    } else if (answer.status === "starting") {
      this.launch(answer);
    }
    this.onChange();
  }

  /** The service forgets a request after a while, and its message about the start can get lost. */
  private async watchRequest(token: number): Promise<void> {
    const isWaiting = () => token === this.token && this.state === "waiting";
    while (isWaiting()) {
      await wait(requestCheckMs);
      const answer = isWaiting() && (await fetchRematchStatus(this.gameID));
      if (!answer || !isWaiting()) continue;
      if (answer.status === "starting") this.launch(answer);
      else this.state = answer.status;
      this.onChange();
    }
  }

  /**
   * Cancels the player's request, because the service holds the player's stake for it. Resolves
   * when the service has answered.
   */
  async withdraw(): Promise<void> {
    const { state, pendingRequest } = this;
    this.token++;
    this.state = "idle";
    this.isBusy = false;
    this.onChange();
    if (state === "waiting") await cancelRematch(this.gameID);
    else await pendingRequest;
  }

  /**
   * Also counts in the state "waiting": the service forgets a request after two minutes, and if it
   * still had the player's request, the rematch would have started.
   */
  receiveOpponentStatus(status: unknown): void {
    if (status !== "waiting" || this.state === "starting") return;
    this.state = "opponent-waiting";
    this.onChange();
  }

  receiveLaunch(launch: DuelLaunch): void {
    if (this.state === "waiting" || this.state === "opponent-waiting") this.launch(launch);
  }

  /** Called when the page could not join the announced match. */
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

  /** Asks for the id of the new match, because the service's message had none. */
  private async pollRematchGameId(
    token: number,
    challengeId: string | undefined,
    slot: DeploymentSlot | null,
  ): Promise<void> {
    const sources = [
      async () => challengeId !== undefined && syncDuelChallenge(challengeId),
      async () => fetchRematchStatus(this.gameID),
      async () => {
        const inbox = await fetchDuelInbox();
        const duel = inbox && (inbox.activeGame ?? inbox.active);
        return duel ? { ...duel, challengeId: duel.id } : false;
      },
    ];
    const deadline = Date.now() + maxWaitMs;
    while (Date.now() < deadline) {
      for (const fetchDuel of sources) {
        const found: Partial<Record<keyof DuelLaunch, string | null>> = (await fetchDuel()) || {};
        if (token !== this.token) return;
        if (!found.gameId) continue;
        join({
          gameId: found.gameId,
          challengeId: found.challengeId || challengeId,
          deploymentSlot: slot ?? toDeploymentSlot(found.deploymentSlot),
        });
        return;
      }
      await wait(pollMs);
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
