/**
 * Runs `work` under the lock and resolves to its result.
 */
export function lockCheckout<Result>(
  work: (lock?: number) => Result | Promise<Result>,
): Promise<Result>;
