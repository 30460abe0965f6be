import type { Settings } from "../settings";
import { type PhoneShop, TestPhoneShop } from "./PhoneShop";

/** Takes money on its own web page, and reports the result to `Payments.settle`. */
export interface PaymentGateway {
  /** The absolute URL of the page where the buyer pays. */
  pageFor(paymentId: string, origin: string): Promise<string>;
}

export interface PaymentProviders {
  gateways: Partial<Record<"cpsa" | "zarinpal" | "stripe", PaymentGateway>>;
  phoneShops: Partial<Record<"bazaar" | "myket", PhoneShop>>;
  /** Only on a developer's machine, where it replaces all phone shops. */
  testShop?: TestPhoneShop;
}

/** Test payments are free, so they exist only on a developer's machine. */
export function openPaymentProviders({ gameEnv }: Settings): PaymentProviders {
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
