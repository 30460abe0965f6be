/** The default case of a switch: the compiler reports an error here if another case is missing. */
export function assertNever(value: never): never {
  throw new Error(`Unexpected value: ${value}`);
}
