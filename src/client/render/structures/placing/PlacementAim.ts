import type { TileRef } from "../../../../protocol/match/terrain";
import { UnitType } from "../../../../protocol/vocabulary";
import { MouseMoveEvent } from "../../../session/events/inputEvents";
import type { MatchContext } from "../../../session/MatchContext";
import { isMobileCenterAimActive, isTouchLayout } from "../../../session/UiState";

/** A point of the page, in pixels. */
export interface ScreenPoint {
  readonly x: number;
  readonly y: number;
}

/** The place where the player aims: under the pointer, or in the middle of the screen. */
export class PlacementAim {
  /** Outside the screen until the pointer has moved. */
  private mousePos: ScreenPoint = { x: -100, y: -100 };

  constructor(private readonly match: MatchContext) {}

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(MouseMoveEvent, this.follow, signal);
  }

  private readonly follow = ({ x, y }: MouseMoveEvent): void => {
    // While the player aims with the middle of the screen, fingers move the map.
    if (!isMobileCenterAimActive(this.match.uiState)) this.mousePos = { x, y };
  };

  point(): ScreenPoint {
    const { uiState, transformHandler } = this.match;
    if (!isMobileCenterAimActive(uiState)) return this.mousePos;
    const { left, top, width, height } = transformHandler.boundingRect();
    return { x: left + width / 2, y: top + height / 2 };
  }

  /** Null outside the map. */
  tile(): TileRef | null {
    return tileUnder(this.match, this.point());
  }
}

/** In pixels. Fingers often miss the coast and hit the water beside it. */
const FINGER_REACH = 20;

/** The tile at a point. For a port on a touch screen, the player's nearest tile around it. */
export function tileFor(type: UnitType, match: MatchContext, point: ScreenPoint): TileRef | null {
  const { game, transformHandler } = match;
  const touched = tileUnder(match, point);
  const me = game.myPlayer();
  if (touched === null || !me || type !== UnitType.Port || !isTouchLayout()) return touched;
  const reach = Math.ceil(FINGER_REACH / transformHandler.scale);
  let nearest = touched;
  let distance = game.ownerID(touched) === me.smallID() ? 0 : Number.POSITIVE_INFINITY;
  for (const tile of distance === 0 ? [] : game.circleSearch(touched, reach)) {
    const away = game.manhattanDist(touched, tile);
    if (away >= distance || game.ownerID(tile) !== me.smallID()) continue;
    nearest = tile;
    distance = away;
  }
  return nearest;
}

function tileUnder({ game, transformHandler }: MatchContext, point: ScreenPoint): TileRef | null {
  const { x, y } = transformHandler.screenToWorldCoordinates(point.x, point.y);
  return game.isValidCoord(x, y) ? game.ref(x, y) : null;
}
