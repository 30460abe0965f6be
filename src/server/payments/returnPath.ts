import type { Payment } from "./Payments";

/** Where a buyer's browser goes afterwards. The page reads from it what has happened. */
export function returnPath({ status, flare }: Payment, loginToken?: string): string {
  const isPaid = status === "paid";
  if (!flare) return `/?payment=${isPaid ? "success" : "failed"}`;
  const params = new URLSearchParams({ status: String(isPaid) });
  if (isPaid) {
    const [, pattern, palette] = flare.split(":");
    params.set("pattern", pattern);
    if (palette) params.set("palette", palette);
    if (loginToken) params.set("login-token", loginToken);
  }
  return `/#purchase-completed?${params}`;
}
