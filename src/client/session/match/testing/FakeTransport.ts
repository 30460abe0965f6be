/*
 * Stands in for the client's transport in tests: it sends nothing and records most calls as Vitest
 * mocks. `connect` keeps the caller's two callbacks as `open` and `receive`, which the test then
 * calls to simulate a connection or a message. The newest instance is found through the static
 * `latest`.
 */
import { vi } from "vitest";
import type { ServerMessage } from "../../../../protocol/connection/serverMessages";
import type { ConnectHandler, MessageHandler, Transport } from "../../connection/Transport";

/** A transport without a connection. The test plays the server with `open` and `receive`. */
export class FakeTransport implements Pick<Transport, keyof Transport> {
  static latest: FakeTransport;
  readonly isLocal = false;
  open: ConnectHandler = () => {};
  receive: (message: ServerMessage) => void = () => {};

  constructor() {
    FakeTransport.latest = this;
  }

  connect(onconnect: ConnectHandler, onmessage: MessageHandler): void {
    // Stored before `onconnect` runs, so code started by that handler already finds the new
    // callbacks in `open` and `receive`.
    this.updateCallback(onconnect, onmessage);
    onconnect();
  }

  updateCallback(onconnect: ConnectHandler, onmessage: MessageHandler): void {
    this.open = onconnect;
    this.receive = onmessage;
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
