import { changelogProfileUrlBase, changelogRepositoryUrl } from "../../foundation/outsideHosts";

/** Makes release notes out of what the tool that collects them has written. */
export function rewriteChangelog(text: string): string {
  const titled = text.replace(/^([^-*\s].*?) \*\*(.+)\*\*$/gm, "## $1 $2");
  const linked = changelogRepositoryUrl ? shortenAddresses(titled) : titled;
  if (!changelogProfileUrlBase) return linked;
  return linked.replace(
    /(^|[^\w/[`])@([a-z\d](?:[a-z\d-]{0,37}[a-z\d])?)(?![\w-])/gim,
    (_, before, handle) => `${before}[@${handle}](${changelogProfileUrlBase}/${handle})`,
  );
}

/** Not those that a link leads to already. */
function shortenAddresses(text: string): string {
  const repository = changelogRepositoryUrl.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
  const pull = new RegExp(`(^|[^\\w(])(${repository}/pull/(\\d+))(?!\\w)`, "g");
  const comparison = new RegExp(`(^|[^\\w(])(${repository}/compare/([\\w.-]*\\w))`, "g");
  return text
    .replace(pull, (_, before, address, number) => `${before}[#${number}](${address})`)
    .replace(comparison, (_, before, address, name) => `${before}[${name}](${address})`);
}
