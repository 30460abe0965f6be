/*
 * Spends orders against a faked clock to check how `OrderBudget` caps savings and the whole match.
 */
import { afterEach, expect, test, vi } from "vitest";
import { OrderBudget } from "./OrderBudget";

afterEach(() => void vi.useRealTimers());

test("unused orders are saved up, but the orders in a match are limited", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const budget = new OrderBudget();
  const give = (orders: number) => Array.from({ length: orders }, () => budget.spend());
  const accepted = (orders: number) => give(orders).filter(Boolean).length;
  expect(accepted(400)).toBe(300);
  vi.advanceTimersByTime(2000);
  expect(accepted(100)).toBe(10);
  vi.advanceTimersByTime(3_600_000);
  expect(accepted(400)).toBe(300);
  let total = 610;
  // Each minute earns 300 orders, so 100 minutes would allow 30,000 if `maxInMatch` did not stop
  // the total at 20,000.
  for (let minute = 0; minute < 100; minute++) {
    vi.advanceTimersByTime(60_000);
    total += accepted(300);
  }
  expect(total).toBe(20_000);
});
