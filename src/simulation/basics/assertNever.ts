/** Closes a switch over an enumeration: the compiler points here when a case is missing. */
export function assertNever(value: never): never {
  throw new Error(`Unexpected value: ${value}`);
}
