import type { NationPlan } from "../MapPlan";

/**
 * Parses a list with one nation per line: its name, the code of its flag, and the longitude and
 * latitude of its home. A line without a flag uses that of the line above.
 */
export function nationList(text: string): NationPlan[] {
  let lastFlag = "";
  return text
    .trim()
    .split("\n")
    .map((line) => {
      const [name = "", flag = "", home = ""] = line.split("|").map((part) => part.trim());
      lastFlag = flag || lastFlag;
      const [longitude, latitude] = home.split(" ").map(Number);
      if (!name || !Number.isFinite(longitude) || !Number.isFinite(latitude)) {
        throw new Error(`Invalid nation: ${line.trim()}`);
      }
      return [name, lastFlag, [longitude!, latitude!]];
    });
}
