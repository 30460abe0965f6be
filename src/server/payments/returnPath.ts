import type { Payment } from "./Payments";

/** The path to which a browser returns after a payment. It tells the page the result. */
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
