import type { TileRef } from "../../../../protocol/match/terrain";
import { MouseMoveEvent } from "../../../session/events/inputEvents";
import type { MatchContext } from "../../../session/MatchContext";
import { isMobileCenterAimActive } from "../../../session/UiState";

/** On the page, in pixels. */
export interface ScreenPoint {
  readonly x: number;
  readonly y: number;
}

/** Where the player aims: under the pointer, or in the middle of the screen. */
export class PlacementAim {
  /** Out of sight, until somebody has pointed at the map. */
  private mousePos: ScreenPoint = { x: -100, y: -100 };

  constructor(private readonly match: MatchContext) {}

  init(): void {
    this.match.eventBus.on(MouseMoveEvent, this.follow);
  }

  destroy(): void {
    this.match.eventBus.off(MouseMoveEvent, this.follow);
  }

  private readonly follow = ({ x, y }: MouseMoveEvent): void => {
    // There the finger moves the map instead.
    if (!isMobileCenterAimActive(this.match.uiState)) this.mousePos = { x, y };
  };

  point(): ScreenPoint {
    const { uiState, transformHandler } = this.match;
    if (!isMobileCenterAimActive(uiState)) return this.mousePos;
    const { left, top, width, height } = transformHandler.boundingRect();
    return { x: left + width / 2, y: top + height / 2 };
  }

  /** Null beside the map. */
  tile(): TileRef | null {
    return tileUnder(this.match, this.point());
  }
}

export function tileUnder(
  { game, transformHandler }: MatchContext,
  point: ScreenPoint,
): TileRef | null {
  const { x, y } = transformHandler.screenToWorldCoordinates(point.x, point.y);
  return game.isValidCoord(x, y) ? game.ref(x, y) : null;
}
