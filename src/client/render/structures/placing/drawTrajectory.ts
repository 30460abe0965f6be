/*
 * Draws a planned flight as a line cut into parts, each with a single colour and dash pattern.
 * Cuts fall at both ends of the untargetable range, marked by circles, and at the first point a
 * hostile launcher reaches, marked by a cross. Each shape is stroked twice, first as a wider
 * outline and then as the line itself.
 */
import type { GameView } from "../../../session/view/GameView";
import type { Trajectory } from "./planTrajectory";

interface Stroke {
  readonly outline: string;
  readonly line: string;
}

const safe: Stroke = { outline: "rgb(140, 140, 140)", line: "white" };
const targeted: Stroke = { outline: "rgb(150, 90, 90)", line: "rgb(255, 80, 80)" };
const cross: Stroke = { outline: "black", line: "red" };

const LINE_WIDTH = 1.25;
const OUTLINE_WIDTH = 1.5;
type Dash = readonly [on: number, off: number];
const dashed: Dash = [8, 4];
const dotted: Dash = [2, 6];
const CIRCLE_RADIUS = 4;
const CROSS_RADIUS = 6;

/** The line is dotted where the bomb can't be shot down, and red after it reaches a hostile SAM. */
export function drawTrajectory(
  context: CanvasRenderingContext2D,
  game: GameView,
  { points, untargetable: [first, last], targetedIndex }: Trajectory,
): void {
  context.save();
  // Tile coordinates start at the corner of the map, but the context has its origin in the middle
  // of it.
  context.translate(-game.width() / 2, -game.height() / 2);
  let part = new Path2D();
  let partStart = 0;
  const endPart = (end: number) => {
    // A part starts one past its cut, hence the strict comparisons. With a range of 30 to 70 and a
    // target index of 80, the parts start at 0 (dashed), 31 (dotted), 71 (dashed) and 81 (dashed
    // and red). On a short flight both ends are -1, so no part is dotted.
    const isOutOfReach = partStart > first && partStart <= last;
    const style = partStart > targetedIndex ? targeted : safe;
    strokeTwice(context, part, style, LINE_WIDTH, isOutOfReach ? dotted : dashed);
    part = new Path2D();
    partStart = end + 1;
  };
  points.forEach((point, index) => {
    const x = game.x(point);
    const y = game.y(point);
    // On an empty path, lineTo only sets the starting point, so a new part needs no moveTo.
    part.lineTo(x, y);
    const isRangeEnd = index === first || index === last;
    if (!isRangeEnd && index !== targetedIndex) return;
    endPart(index);
    if (isRangeEnd) strokeTwice(context, circleAt(x, y), safe, LINE_WIDTH);
    if (index === targetedIndex) strokeTwice(context, crossAt(x, y), cross, 2);
  });
  // Draws what follows the last cut. If the cut was at the final point, the path is empty and
  // nothing appears.
  endPart(points.length);
  context.restore();
}

function circleAt(x: number, y: number): Path2D {
  const path = new Path2D();
  path.arc(x, y, CIRCLE_RADIUS, 0, 2 * Math.PI);
  return path;
}

function crossAt(x: number, y: number): Path2D {
  const path = new Path2D();
  path.moveTo(x - CROSS_RADIUS, y - CROSS_RADIUS);
  path.lineTo(x + CROSS_RADIUS, y + CROSS_RADIUS);
  path.moveTo(x - CROSS_RADIUS, y + CROSS_RADIUS);
  path.lineTo(x + CROSS_RADIUS, y - CROSS_RADIUS);
  return path;
}

function strokeTwice(
  context: CanvasRenderingContext2D,
  path: Path2D,
  { outline, line }: Stroke,
  width: number,
  dash?: Dash,
): void {
  context.strokeStyle = outline;
  context.lineWidth = width + OUTLINE_WIDTH;
  // Each outline dash is longer by what its gap loses, so both patterns keep the same period: 8
  // and 4 become 9.5 and 2.5. The offset of 0.75 then lets the outline stick out equally at both
  // ends of a dash. The gap is kept from going negative, because setLineDash ignores a list with a
  // negative number.
  context.setLineDash(dash ? [dash[0] + OUTLINE_WIDTH, Math.max(dash[1] - OUTLINE_WIDTH, 0)] : []);
  context.lineDashOffset = OUTLINE_WIDTH / 2;
  context.stroke(path);
  context.strokeStyle = line;
  context.lineWidth = width;
  context.setLineDash(dash ?? []);
  context.lineDashOffset = 0;
  context.stroke(path);
}
