import {
  type DuelEventMessage,
  DuelEventMessageSchema,
  type DuelHeartbeat,
} from "../../../protocol/services/duelEvents";
import { apiSocketUrl } from "../../api/routing/serviceUrls";
import { getVerifiedJwt } from "../../api/session/session";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { isDuelPromptSnoozed } from "../joining/duelPrompts";
import { CommitmentWatch } from "./CommitmentWatch";

const heartbeatMs = 15_000;
/** After a longer connection, failures are counted from 0 again. */
const minStableMs = 15_000;
const reconnectDelaysMs = [1000, 2000, 5000, 10_000, 20_000, 30_000];
/** No event tells the page that the service is back after a long outage. */
const checkConnectionMs = 120_000;

const commitmentWatch = new CommitmentWatch();

let socket: WebSocket | null = null;
let heartbeatTimer: ReturnType<typeof setInterval> | undefined;
let reconnectTimer: ReturnType<typeof setTimeout> | undefined;
/** The number of attempts since the last stable connection. */
let reconnectAttempts = 0;
let wasFailureShown = false;
let openedAt = 0;
let isConnecting = false;
let isListening = false;
/** Increased by each connect and disconnect, which stops an earlier attempt to connect. */
let latestAttempt = 0;

/** Receives events about the player's duels from the service. Does nothing for a guest. */
export async function connectDuelEvents(): Promise<void> {
  listenToPage();
  if (!hasParityCapability("challengeDuels") || isConnecting) return;
  isConnecting = true;
  const attempt = ++latestAttempt;
  closeSocket();
  try {
    const jwt = await getVerifiedJwt();
    if (jwt && attempt === latestAttempt) openSocket(jwt);
  } catch {
    // The next "network-recovered" or "session-recovered" event starts another attempt.
  } finally {
    if (attempt === latestAttempt) isConnecting = false;
  }
}

export function disconnectDuelEvents(): void {
  // Also stops an attempt to connect that is still waiting for its token.
  latestAttempt++;
  isConnecting = false;
  clearTimeout(reconnectTimer);
  closeSocket();
}

/** While `inGame` is true, no duel calls the player away from the match. */
export function setDuelEventsInGame(inGame: boolean): void {
  commitmentWatch.isPaused = inGame;
  sendDuelHeartbeat();
}

function listenToPage(): void {
  if (isListening) return;
  isListening = true;
  document.addEventListener("network-recovered", reconnect);
  document.addEventListener("session-recovered", reconnect);
  setInterval(reconnect, checkConnectionMs);
  // There were no prompts during the match. The check waits until all listeners know of its end.
  document.addEventListener("leave-lobby", () => {
    if (socket) queueMicrotask(() => void commitmentWatch.checkActiveCommitment());
  });
}

function reconnect(): void {
  if (socket?.readyState !== WebSocket.OPEN) void connectDuelEvents();
}

function closeSocket(): void {
  commitmentWatch.stop();
  clearInterval(heartbeatTimer);
  socket?.close();
  socket = null;
}

/** Never log this URL, which contains the token. */
function openSocket(jwt: string): void {
  const opened = new WebSocket(apiSocketUrl(`/duels/events?token=${encodeURIComponent(jwt)}`));
  socket = opened;
  const whileCurrent =
    <EventType extends Event>(handler: (event: EventType) => void) =>
    (event: EventType) => {
      if (socket === opened) handler(event);
    };
  opened.addEventListener("open", whileCurrent(handleOpen));
  opened.addEventListener("message", whileCurrent(handleMessage));
  opened.addEventListener("close", whileCurrent(handleClose));
}

function handleOpen(): void {
  openedAt = Date.now();
  sendDuelHeartbeat();
  clearInterval(heartbeatTimer);
  heartbeatTimer = setInterval(() => {
    resetFailuresIfStable();
    sendDuelHeartbeat();
  }, heartbeatMs);
  commitmentWatch.start();
}

export function sendDuelHeartbeat(): void {
  if (socket?.readyState !== WebSocket.OPEN) return;
  const heartbeat: DuelHeartbeat = { type: "heartbeat", inGame: commitmentWatch.isPaused };
  socket.send(JSON.stringify(heartbeat));
}

function handleClose(): void {
  clearInterval(heartbeatTimer);
  resetFailuresIfStable();
  openedAt = 0;
  scheduleDuelEventsReconnect();
}

function resetFailuresIfStable(): void {
  if (openedAt === 0 || Date.now() - openedAt <= minStableMs) return;
  reconnectAttempts = 0;
  wasFailureShown = false;
}

export function scheduleDuelEventsReconnect(): void {
  clearTimeout(reconnectTimer);
  const delay = reconnectDelaysMs[reconnectAttempts];
  if (delay === undefined) {
    if (!wasFailureShown) showMessage(translate("error_modal.connection_error"), "yellow", 8000);
    wasFailureShown = true;
    return;
  }
  reconnectAttempts++;
  const jitter = Math.floor(Math.random() * Math.min(400, delay / 4 + 50));
  reconnectTimer = setTimeout(reconnect, delay + jitter);
}

function handleMessage({ data }: MessageEvent): void {
  const message = parseMessage(data);
  if (message) dispatchMessage(message);
}

/** Null for unknown messages, which a newer service may send. */
function parseMessage(data: unknown): DuelEventMessage | null {
  try {
    return DuelEventMessageSchema.parse(JSON.parse(String(data)));
  } catch {
    return null;
  }
}

function dispatchMessage(message: DuelEventMessage): void {
  switch (message.type) {
    case "duel-ready-prompt":
      if (!isDuelPromptSnoozed(message.challengeId)) {
        dispatchDocumentEvent("duel-challenge-prompt", message);
      }
      break;
    case "duel-ready-dismiss":
    case "duel-forfeited":
      dispatchDocumentEvent("duel-challenge-dismiss", { challengeId: message.challengeId });
      break;
    case "duel-join-aborted": {
      const { challengeId, gameId } = message;
      // When the player has left the duel for another match, no window shows the duel any more.
      showMessage(translate("duel_challenge.join_aborted"), "red", 4000);
      dispatchDocumentEvent("duel-challenge-aborted", { challengeId, gameId });
      dispatchDocumentEvent("duel-inbox-updated");
      break;
    }
    case "match-assignment": {
      const { challengeId, gameId, deploymentSlot } = message;
      dispatchDocumentEvent("duel-challenge-launch", { challengeId, gameId, deploymentSlot });
      break;
    }
    case "duel-inbox-updated":
      dispatchDocumentEvent("duel-inbox-updated");
      break;
    case "rematch-waiting":
      dispatchDocumentEvent("duel-rematch-status", { status: "waiting", matchId: message.matchId });
  }
}
