import type { FastifyRequest } from "fastify";
import { z } from "zod";
import { UuidSchema } from "../../../protocol/fieldSchemas";
import type { CodeRefusal } from "../../accounts/SignInCodes";
import { openTextMessages } from "../../accounts/textMessages";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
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
  invalid_code: "This is not the code.",
  code_expired: "The code is too old.",
  rate_limited: "There were too many wrong codes. Try again later.",
  no_active_code: "No code has been sent to this phone.",
};

/** A page that has been open for long still knows which guest its player is. */
const maxGuestSeconds = 90 * 24 * 3600;

/** Players sign in with a code that their phone gets. The first time opens the account. */
export function addPhoneSignIn(services: Services, backend: Backend): void {
  const { accounts, codes, settings, log } = backend;
  const sendText = openTextMessages(settings, log);

  services.post(
    "/auth/otp/request",
    // Fewer than elsewhere: each can cost a text message.
    { schema: { body: requestBody }, config: { rateLimit: { max: 600 } } },
    async ({ body: { phone }, raw }) => {
      if (!phonePattern.test(phone)) {
        throw new Refusal(400, "invalid_phone", "This is no number of a mobile phone here.");
      }
      if (!sendText) throw new Refusal(503, "provider_error", "No text messages can be sent.");
      const accountExists = (await accounts.findBy("phone", phone)) !== undefined;
      const created = await codes.create(phone, ipAddressOf(raw, settings), accountExists);
      if (created === "rate_limited") {
        throw new Refusal(429, "rate_limited", "Too many codes. Try again later.");
      }
      if ("retryAfterMs" in created) {
        const retryAfterSec = Math.ceil(created.retryAfterMs / 1000);
        return { accountExists, otpAlreadySent: true, retryAfterSec };
      }
      try {
        await sendText(phone, `Quellmark: ${created.code}`);
      } catch (error) {
        await codes.withdraw(phone);
        log.error("text message not sent", {}, error);
        throw new Refusal(502, "provider_error", "The text message could not be sent.");
      }
      return { accountExists };
    },
  );

  services.post("/auth/otp/verify", { schema: { body: verifyBody } }, async (request, reply) => {
    const { phone, code, referralCode } = request.body;
    // A code works once. Nothing else may be wrong by then.
    const guestId = await provenGuest(request, backend);
    const answer = await codes.use(phone, code, ipAddressOf(request.raw, settings));
    if (answer !== "right") {
      throw new Refusal(answer === "rate_limited" ? 429 : 400, answer, refusals[answer]);
    }

    const known = await accounts.findBy("phone", phone);
    if (known?.isDisabled) throw new Refusal(403, "account_disabled", "The account is closed.");
    const accountId = known?.id ?? (await accounts.create(phone));
    const walletMerge = guestId ? await merge(guestId, accountId) : undefined;
    const isInvited = !known && referralCode ? await redeem(referralCode, accountId) : false;
    return {
      ...(await openSession(reply, accountId, backend)),
      isNewUser: !known,
      walletMerge,
      referral: isInvited
        ? { applied: true, inviterCredited: true, inviteeCredited: true }
        : undefined,
    };
  });

  /** The player is in by now, whatever becomes of the rest. */
  async function merge(guestId: string, accountId: string) {
    try {
      await backend.formerGuests.merge(guestId, accountId);
      return { ok: true };
    } catch (error) {
      log.error("guest not merged", {}, error);
      return { ok: false, error: "merge_failed" };
    }
  }

  async function redeem(code: string, accountId: string): Promise<boolean> {
    try {
      return await backend.invitations.redeem(code.trim(), accountId);
    } catch (error) {
      log.error("invitation not redeemed", {}, error);
      return false;
    }
  }
}

/** Whoever brings a guest along has to be that guest. */
async function provenGuest(
  { body, headers, raw }: FastifyRequest<{ Body: z.infer<typeof verifyBody> }>,
  { tokens, settings }: Backend,
): Promise<string | undefined> {
  const { guestPersistentId } = body;
  if (guestPersistentId === undefined) return undefined;
  const { data: guestId } = UuidSchema.safeParse(guestPersistentId.toLowerCase());
  if (!guestId) throw new Refusal(400, "invalid_guest_persistent_id", "This is no guest's id.");
  const [, token] = /^Bearer (\S+)$/i.exec(String(headers["x-guest-authorization"])) ?? [];
  if (!token) throw new Refusal(401, "guest_token_required", "The guest has to be proven.");
  const claims = await tokens.check(token, originOf(raw, settings), maxGuestSeconds);
  if (claims?.auth_level !== "guest") {
    throw new Refusal(401, "invalid_guest_token", "This proves no guest.");
  }
  if (claims.sub !== guestId) throw new Refusal(403, "guest_mismatch", "This is another guest.");
  return guestId;
}
