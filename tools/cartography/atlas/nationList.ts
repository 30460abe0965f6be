import type { NationPlan } from "../MapPlan";

/**
 * Reads a list with one nation a line: its name, the code of its flag and its home. The
 * home is a longitude and a latitude, or a city; without it, the city of its own name.
 * A flag stands for all lines below it that name none.
 */
export function nationList(text: string): NationPlan[] {
  let lastFlag = "";
  return text
    .trim()
    .split("\n")
    .map((line) => {
      const [name = "", flag = "", home = ""] = line.split("|").map((part) => part.trim());
      lastFlag = flag || lastFlag;
      const place = home.split(" ").map(Number);
      const isPlace = place.length === 2 && place.every(Number.isFinite) && home !== "";
      return [name, lastFlag, isPlace ? [place[0]!, place[1]!] : home || name];
    });
}
