/*
 * Answers the renderer's questions about colours from three sources: constants, shades calculated
 * from a given colour, and the shared `MatchColors` for teams and players. The dark theme is the
 * same class with another set of terrain colours. Two things change with use: the colours assigned
 * to players, which both themes of a match share, and the terrain cache and random generator,
 * which each theme has for itself.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import { PlayerType, type Team } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../../simulation/basics/SeededRandom";
import { Color } from "./Color";
import { MatchColors } from "./MatchColors";
import { contrastingPair } from "./structureColors";
import type { ColoredPlayer, ColorPair, SeaDepth, TerrainMap, Theme } from "./Theme";
import { darkTerrain, lightTerrain, type TerrainColors, terrainColorOf } from "./terrainColors";

const background = new Color(60, 60, 60);
const fallout = [
  new Color(120, 255, 71),
  new Color(130, 255, 85),
  new Color(110, 245, 65),
  new Color(125, 255, 75),
  new Color(115, 250, 68),
];
const focusedBorder = new Color(230, 230, 230);
const focusedRim = new Color(24, 32, 48);

const self = new Color(0, 255, 0);
const ally = new Color(255, 255, 0);
const neutral = new Color(128, 128, 128);
const enemy = new Color(255, 0, 0);

const spawnHighlight = new Color(255, 213, 79);
const spawnHighlightSelf = new Color(255, 255, 255);
const spawnHighlightTeam = new Color(0, 255, 0);
const spawnHighlightEnemy = new Color(255, 0, 0);

/** The theme for light mode. */
export class PastelTheme implements Theme {
  /**
   * The fixed seed gives every theme the same sequence of fallout shades. Each call of
   * `falloutColor` advances it, so a shade depends on the number of calls before.
   */
  private readonly random = new SeededRandom(123);
  /** Colours by terrain byte. A map has millions of tiles, but few different bytes. */
  private readonly terrain: Color[] = [];

  /**
   * Without an argument, a theme gets assignments of its own. Themes that must agree on the
   * players' colours have to receive the same `MatchColors`.
   */
  constructor(
    private readonly colors = new MatchColors(),
    private readonly terrainColors: TerrainColors = lightTerrain,
  ) {}

  teamColor(team: Team): Color {
    return this.colors.ofTeam(team);
  }

  territoryColor(player: ColoredPlayer): Color {
    return this.colors.ofPlayer(player);
  }

  structureColors(territory: Color): ColorPair {
    // The border colour is the darker starting point, from which `contrastingPair` moves the two
    // shades further apart.
    return contrastingPair(territory, this.borderColor(territory));
  }

  borderColor(territory: Color): Color {
    return territory.darken(0.125);
  }

  defendedBorderColors(border: Color): ColorPair {
    // Both shades are derived from the border colour, so they are darker than a border that is not
    // defended.
    return { light: border.darken(0.2), dark: border.darken(0.4) };
  }

  focusedBorderColor(): Color {
    return focusedBorder;
  }

  focusedRimColor(): Color {
    return focusedRim;
  }

  textColor(player: Pick<ColoredPlayer, "type">): string {
    return player.type() === PlayerType.Human ? "#000000" : "#4D4D4D";
  }

  terrainColor(map: TerrainMap, tile: TileRef): Color {
    const kind = map.terrainByte(tile);
    // The first tile with a certain byte decides the colour of all later tiles with that byte.
    // `terrainColorOf` may therefore depend only on properties that the byte determines, and an
    // entry is never recalculated.
    this.terrain[kind] ??= terrainColorOf(this.terrainColors, map, tile);
    return this.terrain[kind];
  }

  seaDepth(): SeaDepth {
    return this.terrainColors.depth;
  }

  backgroundColor(): Color {
    return background;
  }

  falloutColor(): Color {
    return this.random.randElement(fallout);
  }

  font(): string {
    return "Overpass, sans-serif";
  }

  selfColor(): Color {
    return self;
  }

  allyColor(): Color {
    return ally;
  }

  neutralColor(): Color {
    return neutral;
  }

  enemyColor(): Color {
    return enemy;
  }

  spawnHighlightColor(): Color {
    return spawnHighlight;
  }

  spawnHighlightSelfColor(): Color {
    return spawnHighlightSelf;
  }

  spawnHighlightTeamColor(): Color {
    return spawnHighlightTeam;
  }

  spawnHighlightEnemyColor(): Color {
    return spawnHighlightEnemy;
  }
}

/** The theme for dark mode. Only the terrain has other colours. */
export class PastelThemeDark extends PastelTheme {
  constructor(colors?: MatchColors) {
    // If `colors` is undefined, the default of the base constructor applies, and the theme gets
    // its own `MatchColors`.
    super(colors, darkTerrain);
  }
}

/** Both themes share the players' colours, so that no colour is assigned twice after a switch. */
export function createThemes(): { lightTheme: Theme; darkTheme: Theme } {
  const colors = new MatchColors();
  return { lightTheme: new PastelTheme(colors), darkTheme: new PastelThemeDark(colors) };
}
