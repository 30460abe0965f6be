/*
 * Checks both readers of a payment's outcome: one takes it out of the address and shows a message,
 * the other turns parameters into a typed result. The module is imported inside the tests, after
 * the fake page is in place.
 */
import { afterEach, expect, test, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ["https://game.test/?payment=success&tab=2#x", "/?tab=2#x", "wallet.purchase_coins_ok"],
  ["/?payment=failed", "/", "wallet.zarinpal_payment_failed"],
  ["https://game.test//x?payment=success", "//x", "wallet.purchase_coins_ok"],
  ["/?payment=pending", undefined, undefined],
  ["https://", undefined, undefined],
])("the address %s becomes %s", async (url, path, message) => {
  openFakePage();
  const replaceState = vi.fn();
  vi.stubGlobal("history", { replaceState });
  const onMessage = vi.fn();
  window.addEventListener("show-message", ({ detail }) => onMessage(detail.message));
  const { handlePaymentReturn } = await import("./paymentReturn");
  expect(handlePaymentReturn(url)).toBe(path !== undefined);
  // The full address matters for `//x`, which a browser would otherwise read as the host `x`.
  expect(replaceState.mock.calls.map((call) => call[2])).toEqual(
    path === undefined ? [] : [`https://game.test${path}`],
  );
  expect(onMessage.mock.calls.flat()).toEqual(message === undefined ? [] : [message]);
});

test.each([
  ["status=true&product=coins&pattern=hex_grid", { type: "coins_success" }],
  ["status=TRUE&product=coins", { type: "failed" }],
  ["status=true", { type: "invalid" }],
  [
    "status=true&pattern=hex_grid&palette=%20",
    {
      type: "cosmetic_success",
      patternName: "hex_grid",
      colorPaletteName: null,
      loginToken: null,
    },
  ],
])("reads the outcome of a purchase from %s", async (params, result) => {
  openFakePage();
  const { parsePurchaseCompletedParams } = await import("./paymentReturn");
  expect(parsePurchaseCompletedParams(new URLSearchParams(params))).toEqual(result);
});
