/*
 * Checks that wrapped IPv4 addresses are unwrapped and IPv6 addresses cut to 56 bits.
 */
import type { IncomingMessage } from "node:http";
import { expect, test } from "vitest";
import { ipAddressOf } from "./sender";

// `2ff` and `200` differ only in the low byte, which is cleared. `::1` has nothing before `::`, so
// all groups become 0.
test.each([
  ["1.2.3.4", "1.2.3.4"],
  ["::ffff:1.2.3.4", "1.2.3.4"],
  ["2001:db8:1:2ff::9", "2001:db8:1:200"],
  ["2001:db8:1:200:5::", "2001:db8:1:200"],
  ["2001:db8:1:300::9", "2001:db8:1:300"],
  ["2001:db8::9", "2001:db8:0:0"],
  ["::1", "0:0:0:0"],
])("%s counts as %s", (remoteAddress, name) => {
  const request = { headers: {}, socket: { remoteAddress } } as IncomingMessage;
  expect(ipAddressOf(request, { apiBase: "", isBehindProxy: false })).toBe(name);
});
