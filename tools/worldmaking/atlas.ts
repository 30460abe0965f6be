import { GameMapType } from "../../src/protocol/maps";
import type { Drawing } from "./craft/Drawing";
import { drawAchiran } from "./worlds/achiran";
import { drawFourIslands } from "./worlds/fourIslands";
import { drawLuna } from "./worlds/luna";
import { drawMars } from "./worlds/mars";
import { drawPassage } from "./worlds/passage";
import { drawPluto } from "./worlds/pluto";
import { drawSurrounded } from "./worlds/surrounded";
import { drawSvalmel } from "./worlds/svalmel";
import { drawTradersDream } from "./worlds/tradersDream";
import { drawTwoLakes } from "./worlds/twoLakes";

/** Every map that is drawn from nothing, and who draws it. */
export const atlas: ReadonlyMap<GameMapType, () => Drawing> = new Map([
  [GameMapType.Achiran, drawAchiran],
  [GameMapType.FourIslands, drawFourIslands],
  [GameMapType.Luna, drawLuna],
  [GameMapType.Mars, drawMars],
  [GameMapType.Pluto, drawPluto],
  [GameMapType.Passage, drawPassage],
  [GameMapType.Surrounded, drawSurrounded],
  [GameMapType.Svalmel, drawSvalmel],
  [GameMapType.TradersDream, drawTradersDream],
  [GameMapType.TwoLakes, drawTwoLakes],
]);
