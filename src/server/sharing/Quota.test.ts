import { expect, test, vi } from "vitest";
import { Quota } from "./Quota";

test("all addresses of an IPv6 network together have four times the quota of one address", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const quota = new Quota(10);
  const spendAll = (owner: string) => {
    let spent = 0;
    try {
      for (; spent < 1000; spent++) quota.spend(owner);
    } catch {}
    return spent;
  };
  expect(spendAll("2001:db8:1:100")).toBe(10);
  expect(spendAll("2001:db8:1:200")).toBe(10);
  for (let part = 3; part < 9; part++) spendAll(`2001:db8:1:${part}00`);
  expect(spendAll("2001:db8:1:9900")).toBe(0);
  for (const other of ["2001:db8:2:100", "1.2.3.4", "1.2.3.5"]) expect(spendAll(other)).toBe(10);
  vi.advanceTimersByTime(60_000);
  expect(spendAll("2001:db8:1:9900")).toBe(10);
  vi.useRealTimers();
});
