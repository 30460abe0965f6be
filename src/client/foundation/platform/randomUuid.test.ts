/*
 * Calls `randomUuid` twenty times in each of three environments and checks that the results differ
 * and have the form of version 4.
 */
import { afterEach, expect, it, vi } from "vitest";
import { randomUuid } from "./randomUuid";

afterEach(() => vi.unstubAllGlobals());

it("makes valid UUIDs with all, some or no functions of `crypto`", () => {
  // Bound to the real `crypto`, because the method throws with a plain object as its receiver.
  const getRandomValues = crypto.getRandomValues.bind(crypto);
  for (const available of [crypto, { getRandomValues }, undefined]) {
    vi.stubGlobal("crypto", available);
    const uuids = Array.from({ length: 20 }, randomUuid);
    expect(new Set(uuids).size).toBe(20);
    for (const uuid of uuids) {
      expect(uuid).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
    }
  }
});
