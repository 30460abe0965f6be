export function errorText(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

/** Whether no answer came at all. Every browser has its own words for that. */
export function isNetworkFailure(error: unknown): boolean {
  if (error instanceof DOMException) return /^(Abort|Timeout|Network)Error$/.test(error.name);
  return error instanceof TypeError;
}
