import type { Settings } from "../settings";
import { type PhoneShop, TestPhoneShop } from "./PhoneShop";

/** Takes money on a page of its own, and tells `Payments.settle` what became of it. */
export interface PaymentGateway {
  /** The absolute address at which the buyer pays. */
  pageFor(paymentId: string, origin: string): Promise<string>;
}

export interface PaymentRoads {
  gateways: Partial<Record<"cpsa" | "zarinpal" | "stripe", PaymentGateway>>;
  phoneShops: Partial<Record<"bazaar" | "myket", PhoneShop>>;
  /** Where this is a developer's machine, that plays all of them. */
  testShop?: TestPhoneShop;
}

/** Nobody pays with play money where others play. */
export function openPaymentRoads({ gameEnv }: Settings): PaymentRoads {
  if (gameEnv !== "dev") return { gateways: {}, phoneShops: {} };
  const gateway: PaymentGateway = {
    pageFor: async (paymentId, origin) => `${origin}/payments/test/${paymentId}`,
  };
  const testShop = new TestPhoneShop();
  return {
    gateways: { cpsa: gateway, zarinpal: gateway, stripe: gateway },
    phoneShops: { bazaar: testShop, myket: testShop },
    testShop,
  };
}
