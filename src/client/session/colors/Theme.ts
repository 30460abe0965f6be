import type { TileRef } from "../../../protocol/match/terrain";
import type { PlayerType, Team } from "../../../protocol/vocabulary";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { Color } from "./Color";

/** The data that determine a player's colour. */
export interface ColoredPlayer {
  id(): string;
  type(): PlayerType;
  team(): Team | null;
}

/** A colour that is drawn over open water, more strongly where the water is deeper. */
export interface SeaDepth {
  readonly color: Color;
  /** The opacity over the deepest water. */
  readonly opacity: number;
}

/** Two clearly different shades. */
export interface ColorPair {
  readonly light: Color;
  readonly dark: Color;
}

export type TerrainMap = Pick<
  ReadonlyGameMap,
  "isShore" | "isShoreline" | "magnitude" | "terrainByte" | "terrainType"
>;

/** The colours and the font of the map. Every match has its own themes. */
export interface Theme {
  teamColor(team: Team): Color;
  /** Assigned at the first call for a player, and the same for the rest of the match. */
  territoryColor(player: ColoredPlayer): Color;
  /** The light shade is partly transparent. */
  structureColors(territory: Color): ColorPair;
  borderColor(territory: Color): Color;
  /** The colours of the checkerboard pattern on a border near a defense post. */
  defendedBorderColors(border: Color): ColorPair;
  /** The border of the local player. */
  focusedBorderColor(): Color;
  /** A line inside the local player's border, which makes the border visible on snow and sand. */
  focusedRimColor(): Color;
  /** The CSS colour of the player's name. */
  textColor(player: Pick<ColoredPlayer, "type">): string;

  terrainColor(map: TerrainMap, tile: TileRef): Color;
  seaDepth(): SeaDepth;
  backgroundColor(): Color;
  /** Returns a random shade with every call. */
  falloutColor(): Color;
  /** A list of font families for CSS. */
  font(): string;

  // In the alternate view, a player's colour shows the relation to the local player.
  selfColor(): Color;
  allyColor(): Color;
  neutralColor(): Color;
  enemyColor(): Color;

  // Highlights of the players' places during the spawn phase.
  spawnHighlightColor(): Color;
  spawnHighlightSelfColor(): Color;
  spawnHighlightTeamColor(): Color;
  spawnHighlightEnemyColor(): Color;
}
