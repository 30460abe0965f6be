/*
 * Tests how the service schemas treat imperfect input: which values they convert, which they drop
 * and which make the parse fail. The cases go through the complete token, inbox, feed and message
 * schemas, so they also cover how the nested parts are combined.
 */
import { expect, test } from "vitest";
import { AnnouncementFeedSchema } from "./announcements";
import { DuelInboxSchema } from "./duels";
import { isVerifiedClaims, JwtClaimsSchema } from "./jwtClaims";
import { MatchmakingServerMessageSchema } from "./matchmaking";

test("token claims have the player's UUID and the first audience", () => {
  const uuid = "7b0f5a3e-2f0c-4f5e-9d55-0a1b2c3d4e5f";
  const claims = {
    jti: "1",
    sub: Buffer.from(uuid.replaceAll("-", ""), "hex").toString("base64url"),
    iat: 1,
    iss: "x",
    aud: ["a", "b"],
    exp: 2,
  };
  // `claims` has no `auth_level`, so the expected "verified" comes from the schema's default.
  const read = JwtClaimsSchema.parse(claims);
  expect(read).toMatchObject({ sub: uuid, aud: "a", auth_level: "verified" });
  expect(isVerifiedClaims(read)).toBe(true);
  expect(JwtClaimsSchema.parse({ ...claims, aud: [] }).aud).toBe("");
  // The dashed UUID fails although "-" belongs to the base64url alphabet: its 36 characters stand
  // for 27 bytes, not 16. "AAAA" stands for three bytes, and "%" is outside the alphabet.
  for (const sub of ["", uuid, "AAAA", "%"]) {
    expect(JwtClaimsSchema.safeParse({ ...claims, sub }).error?.issues).toMatchObject([
      { message: "Invalid base64-encoded UUID" },
    ]);
  }
});

test("null fields of a duel inbox become empty lists or are removed", () => {
  const reply = { incoming: null, outgoing: [], acceptedWaiting: null, active: null };
  // `toStrictEqual` tells a missing key from one set to undefined, so this also proves that
  // `active` is gone.
  expect(DuelInboxSchema.parse(reply)).toStrictEqual({
    incoming: [],
    outgoing: [],
    acceptedWaiting: [],
  });
});

test("announcements and channels keep only links to web pages", () => {
  // Puts the same link into an announcement and a channel, because an invalid one costs the first
  // its `ctaUrl` but removes the second entirely.
  const feed = (url: string) =>
    AnnouncementFeedSchema.parse({
      announcements: [{ id: "1", kind: "news", severity: "urgent", ctaUrl: url }],
      officialChannels: { bale: { handle: "@game", url } },
    });
  const page = "https://quellmark.example/news";
  expect(feed(page)).toMatchObject({
    announcements: [{ ctaUrl: page }],
    officialChannels: { bale: { url: page } },
  });
  // "/news" fails because it is not an absolute URL; the other text is a URL, but its protocol is
  // neither http nor https.
  for (const url of ["/news", "javascript:alert(1)"]) {
    const { announcements, officialChannels } = feed(url);
    expect([announcements[0].id, announcements[0].ctaUrl]).toEqual(["1", undefined]);
    expect(officialChannels?.bale).toBeUndefined();
  }
});

// The pairs isolate one rule at a time: `gameId: 7` passes only for "queue-joined", "soon" shows
// that the expiry is any string, and "brand_new" that error codes are open. `workerId: 0` fails
// there for want of a `gameId`, whereas -1 fails as a count.
test.each([
  [{ type: "queue-joined" }, true],
  [{ type: "queue-joined", gameId: 7 }, true],
  [{ type: "match-offer", assignmentId: "a", offerExpiresAt: "soon" }, true],
  [{ type: "match-offer", assignmentId: "a" }, false],
  [{ type: "match-assignment", workerId: 0 }, false],
  [{ type: "match-assignment", gameId: "g", workerId: -1 }, false],
  [{ type: "error", code: "brand_new" }, true],
])("matchmaking message %j is valid: %s", (message, valid) => {
  expect(MatchmakingServerMessageSchema.safeParse(message).success).toBe(valid);
});
