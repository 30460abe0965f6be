import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";

/** A shop app on the players' phones, which handles the payment itself. */
export interface PhoneShop {
  /** Whether the token belongs to a paid pack. Throws when the shop does not answer. */
  isPaid(productId: string, purchaseToken: string): Promise<boolean>;
}

/** Replaces all shops on a developer's machine. Recognises its purchases by their signature. */
export class TestPhoneShop implements PhoneShop {
  private readonly secret = randomBytes(32);

  sell(productId: string): string {
    const serial = randomBytes(12).toString("base64url");
    return `${serial}.${this.sign(productId, serial)}`;
  }

  async isPaid(productId: string, purchaseToken: string): Promise<boolean> {
    const [serial, signature = ""] = purchaseToken.split(".");
    const [given, right] = [Buffer.from(signature), Buffer.from(this.sign(productId, serial))];
    return given.length === right.length && timingSafeEqual(given, right);
  }

  private sign(productId: string, serial: string): string {
    return createHmac("sha256", this.secret).update(`${productId} ${serial}`).digest("base64url");
  }
}
