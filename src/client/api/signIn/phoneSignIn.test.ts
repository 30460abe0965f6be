/*
 * Checks the sign-in by phone: how numbers are normalized, what the two requests send, and how
 * replies become results. Several replies given for one path are used up in order, one per
 * request, so repeated calls walk through different outcomes.
 */
import { beforeEach, expect, test } from "vitest";
import {
  errorResponse,
  FakeServices,
  mintToken,
  networkError,
  playerId,
} from "../testing/FakeServices";
import { openFakePage } from "../testing/fakePage";
import { normalizePhoneNumber } from "./phoneNumber";

let services: FakeServices;

beforeEach(() => {
  openFakePage();
  services = new FakeServices();
});

// For example, "0098 912 123 4567" loses its spaces, and the prefix 0098 becomes +98. "9121234567"
// has no prefix, so +98 is put in front. "02188776655" becomes "+982188776655" and fails, because
// a 9 must follow +98, and "091212345678" has one digit too many.
test.each([
  ["09121234567", "+989121234567"],
  ["0098 912 123 4567", "+989121234567"],
  ["98-912-123-4567", "+989121234567"],
  [" 9121234567\n", "+989121234567"],
  ["+98 (912) 1234567", "+989121234567"],
  ["۰۹۱۲۱۲۳۴۵۶۷", "+989121234567"],
  ["٠٩١٢١٢٣٤٥٦٧", "+989121234567"],
  ["\u200e+989121234567\u200f", "+989121234567"],
  ["02188776655", null],
  ["091212345678", null],
  ["+4915112345678", null],
  ["", null],
])("the phone number %j is %s", (typed, number) => {
  expect(normalizePhoneNumber(typed)).toBe(number);
});

test("a sign-in sends the guest's token and the invitation code", async () => {
  const { verifyOtp } = await import("./phoneSignIn");
  const { authState } = await import("../session/authState");
  const guestToken = await mintToken(3600, { level: "guest" });
  // The first request for a guest token fails and the second succeeds, which is why `verifyOtp` is
  // called twice below.
  services.on("/auth/guest/token", networkError, { jwt: guestToken });
  // A space and 70 letters: trimming comes first, then the cut, so exactly 64 letters are sent.
  localStorage.setItem("duskward_referral_code", ` ${"c".repeat(70)}`);
  const jwt = await mintToken(3600);
  const referral = { applied: true, inviterCredited: true, inviteeCredited: false };
  // `ok` should be a boolean. The damaged `walletMerge` is dropped, and the sign-in succeeds all
  // the same.
  services.on("/auth/otp/verify", { jwt, isNewUser: true, referral, walletMerge: { ok: "yes" } });

  // Without the token, the guest's coins would be lost.
  expect(await verifyOtp("+989121234567", "123456")).toEqual({ ok: false, code: "network" });
  expect(await verifyOtp("+989121234567", "123456")).toEqual({
    ok: true,
    isNewUser: true,
    walletMerge: undefined,
    referral,
  });
  // The first attempt stopped before this request, so the code from the phone wasn't used up by
  // it.
  const [request] = services.requestsTo("/auth/otp/verify");
  expect(request.headers.get("X-Guest-Authorization")).toBe(`Bearer ${guestToken}`);
  expect(await request.json()).toEqual({
    phone: "+989121234567",
    code: "123456",
    guestPersistentId: playerId,
    referralCode: "c".repeat(64),
  });
  expect(authState).toMatchObject({ verifiedToken: jwt, guestToken: null });
  // The invitation has been used, so a later sign-in must not send it again.
  expect(localStorage.getItem("duskward_referral_code")).toBeNull();
});

test('a failure has a known error code, or else "unknown"', async () => {
  const { requestOtp, verifyOtp } = await import("./phoneSignIn");
  // In order: a code that is translated to `invalid_input`, a code that isn't in the list, no
  // response, and a successful response without a token.
  services.on(
    "/auth/otp/verify",
    errorResponse(400, "invalid_json"),
    errorResponse(400, "brand_new"),
    networkError,
    {},
  );
  const verify = () => verifyOtp("+989121234567", "1");
  expect(await verify()).toMatchObject({ ok: false, code: "invalid_input", httpStatus: 400 });
  expect(await verify()).toMatchObject({ ok: false, code: "unknown", message: "No." });
  expect(await verify()).toEqual({ ok: false, code: "network" });
  expect(await verify()).toEqual({ ok: false, code: "unknown", httpStatus: 200 });

  // The first body isn't JSON, but the status says that the code was sent, so the defaults apply.
  // In the second, 2.5 seconds are cut to 2.
  services.on("/auth/otp/request", new Response("fine"), {
    accountExists: true,
    retryAfterSec: 2.5,
  });
  const plain = { ok: true, accountExists: false, otpAlreadySent: false };
  expect(await requestOtp("+989121234567")).toEqual(plain);
  expect(await requestOtp("+989121234567")).toEqual({
    ...plain,
    accountExists: true,
    retryAfterSec: 2,
  });
});
