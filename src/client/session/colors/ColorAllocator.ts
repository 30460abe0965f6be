import { stringHash } from "../../../protocol/textHash";
import type { Team } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../../simulation/basics/SeededRandom";
import { type Color, type Lab, labDifference } from "./Color";
import { teamPalettes } from "./teamPalettes";

/** After this many colours, all free ones are similar to a used one, and chance decides. */
const MAX_CHOSEN_BY_DISTANCE = 50;

/** A colour that is not used yet, with its smallest difference from a used colour. */
interface Candidate {
  readonly color: Color;
  readonly lab: Lab;
  minDifference: number;
  /** How many used colours `minDifference` takes into account. */
  comparedCount: number;
}

/** Assigns the colours of a palette. Every player keeps the same colour. */
export class ColorAllocator {
  private availableColors: Candidate[];
  private readonly fallbackColors: readonly Color[];
  private readonly assigned = new Map<string, Color>();
  private readonly assignedLabs: Lab[] = [];
  private readonly teamPlayerColors = new Map<string, Color>();

  /** When all colours of the palette are used, they and the fallback become available again. */
  constructor(palette: readonly Color[], fallback: readonly Color[]) {
    this.availableColors = palette.map(toCandidate);
    this.fallbackColors = [...palette, ...fallback];
  }

  /** Chooses the free colour that differs most from all used ones. */
  assignColor(id: string): Color {
    const known = this.assigned.get(id);
    if (known) return known;

    if (this.availableColors.length === 0) {
      this.availableColors = this.fallbackColors.map(toCandidate);
    }
    const count = this.assigned.size;
    const index =
      count === 0 || count > MAX_CHOSEN_BY_DISTANCE
        ? new SeededRandom(stringHash(id)).nextInt(0, this.availableColors.length)
        : this.mostDifferentColor();
    const [{ color, lab }] = this.availableColors.splice(index, 1);
    this.assigned.set(id, color);
    this.assignedLabs.push(lab);
    return color;
  }

  assignTeamColor(team: Team): Color {
    return this.getTeamColorVariations(team)[0];
  }

  /** Depends only on the team and the player's id, not on the order in which players appear. */
  assignTeamPlayerColor(team: Team, playerId: string): Color {
    const known = this.teamPlayerColors.get(playerId);
    if (known) return known;

    const variants = this.getTeamColorVariations(team);
    const color = variants[stringHash(playerId) % variants.length];
    this.teamPlayerColors.set(playerId, color);
    return color;
  }

  /** Numbered teams have one colour for all of their players. */
  getTeamColorVariations(team: Team): readonly Color[] {
    return teamPalettes.get(team) ?? [this.assignColor(team)];
  }

  private mostDifferentColor(): number {
    let bestIndex = 0;
    let best = 0;
    this.availableColors.forEach((candidate, index) => {
      // More comparisons can only lower `minDifference`, so a candidate below the best can't win.
      while (candidate.minDifference > best && candidate.comparedCount < this.assignedLabs.length) {
        const used = this.assignedLabs[candidate.comparedCount++];
        const difference = labDifference(candidate.lab, used);
        candidate.minDifference = Math.min(candidate.minDifference, difference);
      }
      if (candidate.minDifference > best) {
        best = candidate.minDifference;
        bestIndex = index;
      }
    });
    return bestIndex;
  }
}

function toCandidate(color: Color): Candidate {
  const lab = color.toLab();
  return { color, lab, minDifference: Number.POSITIVE_INFINITY, comparedCount: 0 };
}
