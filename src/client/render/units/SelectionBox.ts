import type { GameView } from "../../session/view/GameView";
import type { UnitView } from "../../session/view/UnitView";

const SELECTION_BOX_SIZE = 6;
const BLINK_TICKS = 60;

/** The dotted frame around the selected warship. */
export class SelectionBox {
  private selectionAnimTime = 0;

  constructor(private readonly game: GameView) {}

  tick(): void {
    this.selectionAnimTime = (this.selectionAnimTime + 1) % BLINK_TICKS;
  }

  draw(context: CanvasRenderingContext2D, unit: UnitView): void {
    const opacity = (200 + Math.sin(this.selectionAnimTime * 0.1) * 55) / 255;
    context.fillStyle = unit.owner().territoryColor().lighten(0.2).alpha(opacity).toRgbString();
    const left = this.game.x(unit.tile()) - SELECTION_BOX_SIZE;
    const top = this.game.y(unit.tile()) - SELECTION_BOX_SIZE;
    const side = 2 * SELECTION_BOX_SIZE;
    for (let along = (left + top) & 1; along <= side; along += 2) {
      context.fillRect(left + along, top, 1, 1);
      context.fillRect(left + along, top + side, 1, 1);
      if (along === 0 || along === side) continue;
      context.fillRect(left, top + along, 1, 1);
      context.fillRect(left + side, top + along, 1, 1);
    }
  }
}
