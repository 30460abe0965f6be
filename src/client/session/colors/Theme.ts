import type { TileRef } from "../../../protocol/match/terrain";
import type { PlayerType, Team } from "../../../protocol/vocabulary";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { Color } from "./Color";

/** What decides about a player's colour. */
export interface ColoredPlayer {
  id(): string;
  type(): PlayerType;
  team(): Team | null;
}

/** What lies over the colour of open water, the more the deeper it is. */
export interface SeaDepth {
  readonly color: Color;
  /** Where it is deepest. */
  readonly opacity: number;
}

/** Two shades that are told apart at a glance. */
export interface ColorPair {
  readonly light: Color;
  readonly dark: Color;
}

export type TerrainMap = Pick<
  ReadonlyGameMap,
  "isShore" | "isShoreline" | "magnitude" | "terrainByte" | "terrainType"
>;

/** The colours and the font of the map. It lives as long as a match. */
export interface Theme {
  teamColor(team: Team): Color;
  /** The player's own colour. Who asks first chooses first, and keeps it for the match. */
  territoryColor(player: ColoredPlayer): Color;
  /** The light shade lets the ground shine through. */
  structureColors(territory: Color): ColorPair;
  borderColor(territory: Color): Color;
  /** The checkerboard of a border within reach of a defense post. */
  defendedBorderColors(border: Color): ColorPair;
  /** The border of the player at this screen. */
  focusedBorderColor(): Color;
  /** The line inside of it, which shows it on snow and sand. */
  focusedRimColor(): Color;
  /** A colour of CSS for the player's name. */
  textColor(player: Pick<ColoredPlayer, "type">): string;

  terrainColor(map: TerrainMap, tile: TileRef): Color;
  seaDepth(): SeaDepth;
  backgroundColor(): Color;
  /** Another shade with every call. */
  falloutColor(): Color;
  /** The font families, as CSS has them. */
  font(): string;

  // Relations to the player at this screen, in the alternate view.
  selfColor(): Color;
  allyColor(): Color;
  neutralColor(): Color;
  enemyColor(): Color;

  // Where players stand while everybody chooses a place.
  spawnHighlightColor(): Color;
  spawnHighlightSelfColor(): Color;
  spawnHighlightTeamColor(): Color;
  spawnHighlightEnemyColor(): Color;
}
