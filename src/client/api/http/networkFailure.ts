export function errorText(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

/** Whether there was no response. Checks the error's type, since messages differ by browser. */
export function isNetworkFailure(error: unknown): boolean {
  if (error instanceof DOMException) return /^(Abort|Timeout|Network)Error$/.test(error.name);
  return error instanceof TypeError;
}
