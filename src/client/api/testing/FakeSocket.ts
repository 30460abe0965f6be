/** Replaces `WebSocket` in tests. Each test has to empty `opened` first. */
export class FakeSocket extends EventTarget {
  static readonly OPEN = 1;
  static opened: FakeSocket[] = [];
  readonly sent: unknown[] = [];
  /**
   * Uses the numbers of WebSocket: 0 while connecting, 1 when open, 3 when closed. Closing takes
   * effect at once, so 2 does not occur.
   */
  readyState = 0;

  constructor(readonly url: string) {
    super();
    FakeSocket.opened.push(this);
  }

  static get latest(): FakeSocket {
    return FakeSocket.opened.at(-1)!;
  }

  open(): void {
    this.readyState = 1;
    this.dispatchEvent(new Event("open"));
  }

  say(message: unknown): void {
    // A string is delivered as it is, so a test can also send malformed JSON.
    const data = typeof message === "string" ? message : JSON.stringify(message);
    this.dispatchEvent(new MessageEvent("message", { data }));
  }

  send(data: string): void {
    this.sent.push(JSON.parse(data));
  }

  close(): void {
    // A repeated close must not fire a second event.
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.dispatchEvent(new Event("close"));
  }
}
