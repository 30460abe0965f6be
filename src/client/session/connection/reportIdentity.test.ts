/*
 * Checks that the digest ignores the order of the players' keys but changes with their results,
 * here when the fox's finalTiles go from 3 to 4.
 */
import { expect, test } from "vitest";
import { PlayerType } from "../../../protocol/vocabulary";
import { computeOutcomeDigest } from "./reportIdentity";

test("the digest of an outcome does not depend on the order of the players", () => {
  const [fox, owl] = [{ finalTiles: 3, playerType: PlayerType.Human }, {}];
  const digest = computeOutcomeDigest(["player", "fox"], { fox, owl }, 9);
  expect(computeOutcomeDigest(["player", "fox"], { owl, fox }, 9)).toBe(digest);
  expect(
    computeOutcomeDigest(["player", "fox"], { owl, fox: { ...fox, finalTiles: 4 } }, 9),
  ).not.toBe(digest);

  // Ticks 0 to 98 give varied hashes. A negative hash would print a minus sign and fail the
  // pattern.
  const digests = Array.from({ length: 99 }, (_, tick) => computeOutcomeDigest(null, {}, tick));
  expect(digests.filter((text) => !/^outcome-[1-9a-f][\da-f]{0,7}$/.test(text))).toEqual([]);
});
