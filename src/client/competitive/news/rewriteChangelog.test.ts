/*
 * Checks the rewriting of release notes against pairs of input and expected output, with fixed
 * repository and profile addresses. Texts that must stay as they are stand beside those that
 * change.
 */
import { expect, test, vi } from "vitest";
import { rewriteChangelog } from "./rewriteChangelog";

const repository = "https://code.test/game/quellmark";
const pull = `${repository}/pull/12`;

// Vitest moves this call above the imports, before `repository` has a value, so the addresses are
// written out here.
vi.mock("../../foundation/outsideHosts", () => ({
  changelogRepositoryUrl: "https://code.test/game/quellmark",
  changelogProfileUrlBase: "https://code.test",
}));

test.each([
  ["🚅 **Major Features**\n- a", "## 🚅 Major Features\n- a"],
  ["- **Bold** **end**\n  in **it**", "- **Bold** **end**\n  in **it**"],
  [`${pull} ${pull}`, `[#12](${pull}) [#12](${pull})`],
  [`[here](${pull}) ${pull}a`, `[here](${pull}) ${pull}a`],
  [`${repository}/compare/v1.2...v1.3.`, `[v1.2...v1.3](${repository}/compare/v1.2...v1.3).`],
  [
    "by @mina-k, @arash",
    "by [@mina-k](https://code.test/mina-k), [@arash](https://code.test/arash)",
  ],
  ["me@site.test [@mina](x) `@type` @mina- @a_b", "me@site.test [@mina](x) `@type` @mina- @a_b"],
])("rewrites %j", (text, rewritten) => {
  expect(rewriteChangelog(text)).toBe(rewritten);
});
