/*
 * Checks that `ensure` restores a missing session before it judges the fee, and does so only while
 * the balance is not known.
 */
import { afterEach, expect, test, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";

afterEach(() => {
  vi.doUnmock("../../api/services/wallet");
  vi.doUnmock("../../session/recovery/connectivity");
  vi.unstubAllGlobals();
});

test("a guest without a session at the start can pay once the servers can be reached", async () => {
  openFakePage();
  const fetchWalletMeCached = vi.fn().mockResolvedValue({ ok: false, reason: "no_auth" });
  // Only the recovery makes the wallet available, so the payment can succeed only if `ensure`
  // refreshes after it.
  const requestRecovery = vi.fn(async () => {
    fetchWalletMeCached.mockResolvedValue({ ok: true, wallet: { balance: 10 } });
  });
  vi.doMock("../../api/services/wallet", () => ({ fetchWalletMeCached }));
  vi.doMock("../../session/recovery/connectivity", () => ({ requestRecovery }));
  // `doMock` affects only later imports, so the wallet must be loaded here and not at the top.
  const { HomeWallet } = await import("./HomeWallet");
  const wallet = new HomeWallet({
    isConnected: true,
    updateComplete: Promise.resolve(true),
    addController: () => {},
    removeController: () => {},
    requestUpdate: () => {},
  });

  await wallet.refresh();
  expect(wallet.canPay(10)).toBe(false);
  expect(await wallet.ensure(10)).toBe(true);
  expect(await wallet.ensure(11)).toBe(false);
  // The refusal of 11 coins came from the loaded balance of 10, without a second recovery.
  expect(requestRecovery).toHaveBeenCalledTimes(1);
});
