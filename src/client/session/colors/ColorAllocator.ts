import { stringHash } from "../../../protocol/textHash";
import type { Team } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../../simulation/basics/SeededRandom";
import { type Color, type Lab, labDifference } from "./Color";
import { teamPalettes } from "./teamPalettes";

/** Beyond this many colours, the farthest that is left is hardly far from anything. */
const MAX_CHOSEN_BY_DISTANCE = 50;

/** A colour that is still free, with its difference from the nearest one handed out. */
interface Candidate {
  readonly color: Color;
  readonly lab: Lab;
  nearest: number;
  /** How many of those handed out `nearest` knows about. */
  compared: number;
}

/** Hands out the colours of a palette: every player gets one and keeps it. */
export class ColorAllocator {
  private availableColors: Candidate[];
  private readonly fallbackColors: readonly Color[];
  private readonly assigned = new Map<string, Color>();
  private readonly assignedLabs: Lab[] = [];
  private readonly teamPlayerColors = new Map<string, Color>();

  /** Once the palette is used up, it begins again, followed by the fallback. */
  constructor(palette: readonly Color[], fallback: readonly Color[]) {
    this.availableColors = palette.map(toCandidate);
    this.fallbackColors = [...palette, ...fallback];
  }

  /** The free colour that differs most from all those handed out. */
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
        : this.farthestColor();
    const [{ color, lab }] = this.availableColors.splice(index, 1);
    this.assigned.set(id, color);
    this.assignedLabs.push(lab);
    return color;
  }

  assignTeamColor(team: Team): Color {
    return this.getTeamColorVariations(team)[0];
  }

  /** Hangs on the player's id alone, not on the order in which players appear. */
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

  private farthestColor(): number {
    let farthest = 0;
    let distance = 0;
    this.availableColors.forEach((candidate, index) => {
      // The nearest only comes nearer, so whoever falls behind is out.
      while (candidate.nearest > distance && candidate.compared < this.assignedLabs.length) {
        const difference = labDifference(candidate.lab, this.assignedLabs[candidate.compared++]);
        candidate.nearest = Math.min(candidate.nearest, difference);
      }
      if (candidate.nearest > distance) {
        distance = candidate.nearest;
        farthest = index;
      }
    });
    return farthest;
  }
}

function toCandidate(color: Color): Candidate {
  return { color, lab: color.toLab(), nearest: Number.POSITIVE_INFINITY, compared: 0 };
}
