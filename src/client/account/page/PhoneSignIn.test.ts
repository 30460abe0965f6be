/*
 * Runs the phone sign-in without a page element, against fake services, and reads its state
 * directly. The tests cover what is sent for typed digits and referral codes, how the wait for
 * another code counts down, and what happens when the code is accepted but the account fails to
 * load.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { errorResponse, FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

const userMe = { user: { phone: "+989121234567" }, player: { publicId: "p" } };
const onSignedIn = vi.fn();
let services: FakeServices;

beforeEach(() => {
  // Only the interval and the clock are faked. Other timers stay real, so the asynchronous replies
  // can still arrive.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"] });
  openFakePage();
  // The spaces must be gone from the code that is sent, while its capital letter stays.
  localStorage.setItem("duskward_referral_code", " Fox7 ");
  onSignedIn.mockReset();
  services = new FakeServices()
    .on("/auth/otp/verify", async () => ({ jwt: await mintToken(3600), isNewUser: true }))
    .on("/users/@me", userMe);
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Requests a code, so that the form is at its second step. */
async function requestCode(reply: object) {
  services.on("/auth/otp/request", reply);
  const { PhoneSignIn } = await import("./PhoneSignIn");
  // A host that does nothing is enough, because no test looks at rendered output.
  const host = { addController() {}, removeController() {}, requestUpdate() {} };
  const signIn = new PhoneSignIn({ ...host, updateComplete: Promise.resolve(true) }, onSignedIn);
  // Persian digits, separators and a stray letter must all end up as the one international number
  // expected below.
  signIn.typePhone("۰۹۱۲ 123-4567 x");
  signIn.acceptPrivacy(true);
  await signIn.handleRequestOtp();
  expect(await services.requestsTo("/auth/otp/request")[0].json()).toEqual({
    phone: "+989121234567",
  });
  return signIn;
}

const sentCodes = () =>
  Promise.all(services.requestsTo("/auth/otp/verify").map((request) => request.json()));

test.each([
  [{ accountExists: false }, "Fox7"],
  [{ accountExists: true }, undefined],
])("after the reply %j, the sign-in sends the referral code %j", async (reply, referralCode) => {
  // Five digits fail before a request is made, so only the second attempt appears among the sent
  // codes. Its seven digits are cut to "123456".
  const signIn = await requestCode(reply);
  signIn.typeCode("12345");
  await signIn.handleVerifyOtp();
  expect(signIn.state.otpError).toBe("account_modal.enter_code");
  signIn.typeCode("۱۲ 34 567");
  await signIn.handleVerifyOtp();
  expect(await sentCodes()).toEqual([{ phone: "+989121234567", code: "123456", referralCode }]);
  expect(onSignedIn).toHaveBeenCalledExactlyOnceWith(userMe, true);
  expect(signIn.state).toMatchObject({ otpStep: "request", code: "", otpError: null });
});

test.each([
  [{}, 60],
  [{ otpAlreadySent: true, retryAfterSec: 45 }, 45],
  [{ otpAlreadySent: true }, 0],
])(
  "after the reply %j, the player has to wait %i seconds for another code",
  async (reply, seconds) => {
    const signIn = await requestCode(reply);
    // Returning to the first step must not shorten the wait.
    signIn.reset();
    expect(signIn.state.otpResendCooldownSec).toBe(seconds);
    // For 60 seconds, this advances 59 and leaves 1. The last second then brings it to 0. Without
    // a known wait, it is 0 throughout.
    vi.advanceTimersByTime(Math.max(0, seconds - 1) * 1000);
    expect(signIn.state.otpResendCooldownSec).toBe(Math.min(1, seconds));
    vi.advanceTimersByTime(1000);
    expect(signIn.state.otpResendCooldownSec).toBe(0);
  },
);

test("a used code is not sent again if the account could not be loaded", async () => {
  const signIn = await requestCode({ accountExists: true });
  // The first request for the account fails and the next one succeeds.
  services.on("/users/@me", errorResponse(503), userMe);
  signIn.typeCode("123456");
  await signIn.handleVerifyOtp();
  expect(signIn.state).toMatchObject({
    otpStep: "verify",
    otpError: "account_modal.profile_fetch_failed",
  });
  // Only the account is requested this time, so the number of sent codes stays at one.
  await signIn.handleVerifyOtp();
  expect(await sentCodes()).toHaveLength(1);
  expect(onSignedIn).toHaveBeenCalledExactlyOnceWith(userMe, true);
});
