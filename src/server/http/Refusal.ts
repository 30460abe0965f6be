/** Ends a request with an answer that says why. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    /** For programs. */
    readonly code: string,
    /** For people. */
    message: string,
    readonly headers?: Readonly<Record<string, string>>,
  ) {
    super(message);
  }
}
