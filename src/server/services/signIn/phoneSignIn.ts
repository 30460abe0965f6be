import type { FastifyRequest } from "fastify";
import type { Transaction } from "kysely";
import { z } from "zod";
import { UuidSchema } from "../../../protocol/fieldSchemas";
import { Accounts } from "../../accounts/Accounts";
import { type CodeRefusal, ownDevice } from "../../accounts/SignInCodes";
import { openTextMessages } from "../../accounts/textMessages";
import { addFormerGuest } from "../../coins/guestCoins";
import type { Tables } from "../../data/Tables";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { ipAddressOf, originOf } from "../../http/sender";
import type { Backend } from "../Backend";
import { openSession } from "./openSession";

const phonePattern = /^\+989\d{9}$/;

const requestBody = z.object({ phone: z.string().max(100) });
const verifyBody = z.object({
  phone: z.string().regex(phonePattern),
  code: z.string().regex(/^\d{6}$/),
  guestPersistentId: z.string().max(100).optional(),
  referralCode: z.string().max(64).optional(),
});

const refusals: Readonly<Record<CodeRefusal, string>> = {
  invalid_code: "The code is wrong.",
  code_expired: "The code has expired.",
  rate_limited: "There were too many wrong codes. Try again later.",
  no_active_code: "No code has been sent to this phone.",
};

/** How long an expired token still proves who the guest is. Pages can stay open for weeks. */
const maxGuestSeconds = 90 * 24 * 3600;

/** Players sign in with a code from a text message. The first sign-in creates the account. */
export function addPhoneSignIn(services: Services, backend: Backend): void {
  const { accounts, codes, formerGuests, settings, log, workQueue } = backend;
  const sendText = openTextMessages(settings, log);

  services.post(
    "/auth/otp/request",
    { schema: { body: requestBody } },
    async ({ body: { phone }, raw }) => {
      if (!phonePattern.test(phone)) {
        throw new HttpError(400, "invalid_phone", "Only numbers that begin with +989 can sign in.");
      }
      if (!sendText) throw new HttpError(503, "provider_error", "No text messages can be sent.");
      const accountExists = (await accounts.findBy("phone", phone)) !== undefined;
      const created = await codes.create(phone, ipAddressOf(raw, settings), accountExists);
      if (created === "rate_limited") {
        throw new HttpError(429, "rate_limited", "Too many codes. Try again later.");
      }
      if ("retryAfterMs" in created) {
        const retryAfterSec = Math.ceil(created.retryAfterMs / 1000);
        return { accountExists, otpAlreadySent: true, retryAfterSec };
      }
      // The text message service may be slow, and must not block other requests of the IP address.
      workQueue.clientOf(raw).address.end(raw);
      try {
        await sendText(phone, `Quellmark: ${created.code}`, accountExists);
      } catch (error) {
        await codes.withdraw(phone);
        log.error("text message not sent", {}, error);
        throw new HttpError(502, "provider_error", "The text message could not be sent.");
      }
      return { accountExists };
    },
  );

  services.post("/auth/otp/verify", { schema: { body: verifyBody } }, async (request, reply) => {
    const { phone, code, referralCode } = request.body;
    // A code works only once, so all else is checked before.
    const guestId = await provenGuest(request, backend);
    const verify = (ipAddress: string) =>
      codes.use(phone, code, ipAddress, (transaction) => openAccount(transaction, phone, guestId));
    let answer = await verify(ipAddressOf(request.raw, settings));
    // Strangers with the same IP address may have used up its tries.
    if (answer === "rate_limited" && guestId && (await wasSignedIn(guestId, phone))) {
      answer = await verify(ownDevice);
    }
    if (typeof answer === "string") {
      throw new HttpError(answer === "rate_limited" ? 429 : 400, answer, refusals[answer]);
    }

    const { accountId, isNewUser } = answer;
    const isInvited = isNewUser && referralCode ? await redeem(referralCode, accountId) : false;
    // The page may enter a match before it asks for the wallet, which would collect the coins, too.
    await formerGuests.collect(accountId).catch((error: unknown) => {
      log.error("guest's coins not collected", {}, error);
    });
    return {
      ...(await openSession(reply, accountId, backend)),
      isNewUser,
      walletMerge: guestId ? { ok: true } : undefined,
      referral: isInvited
        ? { applied: true, inviterCredited: true, inviteeCredited: true }
        : undefined,
    };
  });

  /** A device whose session has ended plays on as the account's stand-in. No other device can. */
  async function wasSignedIn(guestId: string, phone: string): Promise<boolean> {
    const account = await accounts.findBy("phone", phone);
    return account !== undefined && guestId === (await formerGuests.standInOf(account.id));
  }

  /** The code has been used by now, so a failure here must not stop the sign-in. */
  async function redeem(code: string, accountId: string): Promise<boolean> {
    try {
      return await backend.invitations.redeem(code.trim(), accountId);
    } catch (error) {
      log.error("invitation not redeemed", {}, error);
      return false;
    }
  }
}

/** Finds or creates the phone's account, and makes the guest a part of it. */
async function openAccount(
  transaction: Transaction<Tables>,
  phone: string,
  guestId: string | undefined,
): Promise<{ accountId: string; isNewUser: boolean }> {
  const accounts = new Accounts(transaction);
  const known = await accounts.findBy("phone", phone);
  if (known?.isDisabled) throw new HttpError(403, "account_disabled", "The account is closed.");
  const accountId = known?.id ?? (await accounts.create(phone));
  if (guestId) await addFormerGuest(transaction, guestId, accountId);
  return { accountId, isNewUser: !known };
}

/** The guest whose coins the account takes over. Only the guest's own token proves the id. */
async function provenGuest(
  { body, headers, raw }: FastifyRequest<{ Body: z.infer<typeof verifyBody> }>,
  { tokens, settings }: Backend,
): Promise<string | undefined> {
  const { guestPersistentId } = body;
  if (guestPersistentId === undefined) return undefined;
  const { data: guestId } = UuidSchema.safeParse(guestPersistentId.toLowerCase());
  if (!guestId)
    throw new HttpError(400, "invalid_guest_persistent_id", "This is not the id of a guest.");
  const [, token] = /^Bearer (\S+)$/i.exec(String(headers["x-guest-authorization"])) ?? [];
  if (!token) throw new HttpError(401, "guest_token_required", "The guest's token is missing.");
  const claims = await tokens.check(token, originOf(raw, settings), maxGuestSeconds);
  if (claims?.auth_level !== "guest") {
    throw new HttpError(401, "invalid_guest_token", "This is not a valid guest token.");
  }
  if (claims.sub !== guestId)
    throw new HttpError(403, "guest_mismatch", "The token belongs to another guest.");
  return guestId;
}
