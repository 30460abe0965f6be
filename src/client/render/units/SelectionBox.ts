import type { GameView } from "../../session/view/GameView";
import type { UnitView } from "../../session/view/UnitView";

/** The distance in tiles from the warship to each side of the frame. */
const SIZE = 6;
const BLINK_TICKS = 60;

/** The dotted frame around the selected warship. The warship's tile is (0, 0) for `draw`. */
export class SelectionBox {
  private selectionAnimTime = 0;

  constructor(private readonly game: GameView) {}

  tick(): void {
    this.selectionAnimTime = (this.selectionAnimTime + 1) % BLINK_TICKS;
  }

  draw(context: CanvasRenderingContext2D, unit: UnitView): void {
    const opacity = (200 + Math.sin(this.selectionAnimTime * 0.1) * 55) / 255;
    context.fillStyle = unit.owner().territoryColor().lighten(0.2).alpha(opacity).toRgbString();
    const first = (this.game.x(unit.tile()) + this.game.y(unit.tile())) & 1;
    for (let along = first - SIZE; along <= SIZE; along += 2) {
      context.fillRect(along, -SIZE, 1, 1);
      context.fillRect(along, SIZE, 1, 1);
      if (Math.abs(along) === SIZE) continue;
      context.fillRect(-SIZE, along, 1, 1);
      context.fillRect(SIZE, along, 1, 1);
    }
  }
}
