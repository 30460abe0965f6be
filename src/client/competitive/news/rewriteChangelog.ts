/*
 * Rewrites release notes by regular expressions alone: lines that end in a bold title become
 * headings, then repository addresses become short links, then handles become profile links.
 * Without a configured address, the step that needs it is skipped.
 */
import { changelogProfileUrlBase, changelogRepositoryUrl } from "../../foundation/outsideHosts";

/** Adds headings and links to the automatically generated release notes. */
export function rewriteChangelog(text: string): string {
  const titled = text.replace(/^([^-*\s].*?) \*\*(.+)\*\*$/gm, "## $1 $2");
  const linked = changelogRepositoryUrl ? shortenUrls(titled) : titled;
  if (!changelogProfileUrlBase) return linked;
  return linked.replace(
    /(^|[^\w/[`])@([a-z\d](?:[a-z\d-]{0,37}[a-z\d])?)(?![\w-])/gim,
    (_, before, handle) => `${before}[@${handle}](${changelogProfileUrlBase}/${handle})`,
  );
}

/** Skips URLs that are already part of a link. */
function shortenUrls(text: string): string {
  const repository = changelogRepositoryUrl.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
  const pull = new RegExp(`(^|[^\\w(])(${repository}/pull/(\\d+))(?!\\w)`, "g");
  // The name has to end in a word character, so the full stop after "v1.2...v1.3." stays outside
  // the link.
  const comparison = new RegExp(`(^|[^\\w(])(${repository}/compare/([\\w.-]*\\w))`, "g");
  return text
    .replace(pull, (_, before, address, number) => `${before}[#${number}](${address})`)
    .replace(comparison, (_, before, address, name) => `${before}[${name}](${address})`);
}
