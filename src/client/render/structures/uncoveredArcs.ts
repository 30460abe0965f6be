/** Angles in radians, clockwise on the screen, from 0 to a full turn. */
export type Arc = [start: number, end: number];

export interface Circle {
  readonly x: number;
  readonly y: number;
  readonly r: number;
}

const FULL_TURN = 2 * Math.PI;
const EPSILON = 1e-9;

/** The arcs of a circle outside all other circles. The arcs of all circles outline their union. */
export function uncoveredArcs(circle: Circle, circles: readonly Circle[]): Arc[] {
  const covered: Arc[] = [];
  for (const other of circles) {
    // Compared by identity: an equal copy in the list would cover the circle completely.
    if (other === circle) continue;
    const dx = other.x - circle.x;
    const dy = other.y - circle.y;
    const distance = Math.sqrt(dx * dx + dy * dy);
    if (distance + circle.r <= other.r + EPSILON) return [];
    const isApart = distance >= circle.r + other.r - EPSILON;
    const isInside = distance + other.r <= circle.r + EPSILON;
    if (isApart || isInside) continue;
    // The law of cosines gives half the covered angle. Two circles of radius 10 at distance 10
    // give 0.5, so 60 degrees to each side. The checks above exclude a distance of 0.
    const cosine = (circle.r ** 2 + distance ** 2 - other.r ** 2) / (2 * circle.r * distance);
    const half = Math.acos(cosine);
    const start = (Math.atan2(dy, dx) - half + FULL_TURN) % FULL_TURN;
    const end = start + 2 * half;
    covered.push([start, Math.min(end, FULL_TURN)]);
    // Cover from 300 to 420 degrees is split at the full turn into 300 to 360 and 0 to 60.
    if (end > FULL_TURN) covered.push([0, end - FULL_TURN]);
  }
  return gapsBetween(covered.sort(([a], [b]) => a - b));
}

function gapsBetween(covered: readonly Arc[]): Arc[] {
  const gaps: Arc[] = [];
  let reached = 0;
  for (const [start, end] of covered) {
    if (start > reached + EPSILON) gaps.push([reached, start]);
    // An arc can end inside an earlier, longer one, so the end must never move back. The input
    // must be sorted by start.
    reached = Math.max(reached, end);
  }
  if (reached < FULL_TURN - EPSILON) gaps.push([reached, FULL_TURN]);
  return gaps;
}
