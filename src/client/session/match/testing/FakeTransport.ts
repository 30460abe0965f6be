import { vi } from "vitest";
import type { ServerMessage } from "../../../../protocol/connection/serverMessages";
import type { ConnectHandler, MessageHandler, Transport } from "../../connection/Transport";

/** A connection whose other end is the test. */
export class FakeTransport implements Pick<Transport, keyof Transport> {
  static latest: FakeTransport;
  readonly isLocal = false;
  open: ConnectHandler = () => {};
  say: (message: ServerMessage) => void = () => {};

  constructor() {
    FakeTransport.latest = this;
  }

  connect(onconnect: ConnectHandler, onmessage: MessageHandler): void {
    this.updateCallback(onconnect, onmessage);
    onconnect();
  }

  updateCallback(onconnect: ConnectHandler, onmessage: MessageHandler): void {
    this.open = onconnect;
    this.say = onmessage;
  }

  joinGame = vi.fn(async () => {});
  rejoinGame = vi.fn(async (_lastTurn: number) => {});
  resyncOrReconnect = vi.fn();
  handleSiteFailover = vi.fn(async (_nextTurn: number, _epoch: number) => {});
  leaveGame = vi.fn();
  sendIntent = vi.fn();
  sendRejoinChunkAck = vi.fn();
  turnComplete = vi.fn();
  setInActiveGame = vi.fn();
  stopReconnect = vi.fn();
  reconnect = vi.fn();
  reconnectNow = vi.fn();
  resetReconnectBudget = vi.fn();
  isSocketOpen = () => true;
  isSocketConnecting = () => false;
  getLastInboundAt = () => 0;
  hasExhaustedReconnects = () => false;
  isReconnectInFlight = () => false;
}
