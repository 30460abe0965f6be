import { GameMapType } from "../../src/protocol/maps";
import type { Drawing } from "./craft/Drawing";
import { drawAchiran } from "./worlds/achiran";
import { drawBranchingPaths } from "./worlds/branchingPaths";
import { drawChoppingBlock } from "./worlds/choppingBlock";
import { drawDyslexdria } from "./worlds/dyslexdria";
import { drawFourIslands } from "./worlds/fourIslands";
import { drawKalvoro, drawKalvoroFrance } from "./worlds/kalvoro";
import { drawLabyrinth } from "./worlds/labyrinth";
import { drawLuna } from "./worlds/luna";
import { drawMars } from "./worlds/mars";
import { drawMilkyWay } from "./worlds/milkyWay";
import { drawMoreThanLuck } from "./worlds/moreThanLuck";
import { drawOnion } from "./worlds/onion";
import { drawPangaea } from "./worlds/pangaea";
import { drawPassage } from "./worlds/passage";
import { drawPluto } from "./worlds/pluto";
import { drawSierpinski } from "./worlds/sierpinski";
import { drawSol } from "./worlds/sol";
import { drawSurrounded } from "./worlds/surrounded";
import { drawSvalmel } from "./worlds/svalmel";
import { drawTheBox } from "./worlds/theBox";
import { drawTitan } from "./worlds/titan";
import { drawEightTeams, drawFourTeams, drawThreeTeams, drawTwoTeams } from "./worlds/tourneys";
import { drawTradersDream } from "./worlds/tradersDream";
import { drawTwoLakes } from "./worlds/twoLakes";
import { drawWarshipWarship } from "./worlds/warshipWarship";

/** All maps of invented places and other worlds, with the functions that draw them. */
export const atlas: ReadonlyMap<GameMapType, () => Drawing> = new Map([
  [GameMapType.Achiran, drawAchiran],
  [GameMapType.BranchingPaths, drawBranchingPaths],
  [GameMapType.ChoppingBlock, drawChoppingBlock],
  [GameMapType.Dyslexdria, drawDyslexdria],
  [GameMapType.FourIslands, drawFourIslands],
  [GameMapType.Kalvoro, drawKalvoro],
  [GameMapType.KalvoroFrance, drawKalvoroFrance],
  [GameMapType.Labyrinth, drawLabyrinth],
  [GameMapType.Luna, drawLuna],
  [GameMapType.Mars, drawMars],
  [GameMapType.MilkyWay, drawMilkyWay],
  [GameMapType.MoreThanLuck, drawMoreThanLuck],
  [GameMapType.Onion, drawOnion],
  [GameMapType.Pangaea, drawPangaea],
  [GameMapType.Passage, drawPassage],
  [GameMapType.Pluto, drawPluto],
  [GameMapType.Sierpinski, drawSierpinski],
  [GameMapType.Sol, drawSol],
  [GameMapType.Surrounded, drawSurrounded],
  [GameMapType.Svalmel, drawSvalmel],
  [GameMapType.TheBox, drawTheBox],
  [GameMapType.Titan, drawTitan],
  [GameMapType.Tourney1, drawTwoTeams],
  [GameMapType.Tourney2, drawThreeTeams],
  [GameMapType.Tourney3, drawFourTeams],
  [GameMapType.Tourney4, drawEightTeams],
  [GameMapType.TradersDream, drawTradersDream],
  [GameMapType.TwoLakes, drawTwoLakes],
  [GameMapType.WarshipWarship, drawWarshipWarship],
]);
