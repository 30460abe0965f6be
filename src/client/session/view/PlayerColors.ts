import type {
  ColorPalette,
  PlayerCosmetics,
  PlayerPattern,
} from "../../../protocol/cosmetics/cosmetics";
import { PatternDecoder } from "../../../protocol/cosmetics/PatternDecoder";
import { Color } from "../colors/Color";
import {
  animatePaletteColor,
  type PaletteAnimation,
  type PaletteAnimationOptions,
  teamPatternBorderColor,
} from "../colors/patternColors";
import type { ColoredPlayer, ColorPair, Theme } from "../colors/Theme";

/** The relations to the players next to a border tile. */
export interface BorderRelations {
  hasEmbargo: boolean;
  hasFriendly: boolean;
}

interface BorderVariant {
  readonly plain: Color;
  defended: ColorPair | null;
}

const FRIENDLY_TINT = new Color(0, 255, 0);
const EMBARGO_TINT = new Color(255, 0, 0);
const TINT_SHARE = 0.35;

/**
 * The colours of a player's territory. They stay the same for a match, except in animated palettes.
 * Hundreds of players appear at once, so rarely used colours are computed at their first use.
 */
export class PlayerColors {
  territory: Color;
  border: Color;
  /** The player's pattern, including the palette in which it is drawn. */
  readonly playerPattern: PlayerPattern | undefined;
  readonly pattern: PatternDecoder | null;
  private readonly baseTerritory: Color;
  private readonly baseBorder: Color;
  private readonly animation: PaletteAnimation | undefined;
  /** In a team, only the border is animated, so that the territory keeps the team's colour. */
  private readonly isInTeam: boolean;
  private structureColors: ColorPair | null = null;
  /** The border colours by tint, which shows the relation to the neighbour. */
  private readonly borderVariants = new Map<Color | null, BorderVariant>();

  constructor(
    player: ColoredPlayer,
    { pattern, color }: Pick<PlayerCosmetics, "pattern" | "color">,
    private readonly theme: Theme,
    isMe: boolean,
  ) {
    const base = theme.territoryColor(player);
    const themeBorder = theme.borderColor(base);
    const ownColor = parseColor(color?.color);
    // A pattern without a palette has the colours that the theme assigns to the player.
    const palette: ColorPalette | undefined =
      pattern &&
      (pattern.colorPalette ?? {
        name: "",
        primaryColor: base.toHex(),
        secondaryColor: themeBorder.toHex(),
      });
    this.playerPattern = pattern && { ...pattern, colorPalette: palette };
    this.pattern = pattern ? decodePattern(pattern) : null;
    this.isInTeam = player.team() !== null;

    this.baseTerritory = this.isInTeam
      ? base
      : (ownColor ?? parseColor(palette?.primaryColor) ?? base);
    const plainBorder = isMe ? theme.focusedBorderColor() : themeBorder;
    this.baseBorder =
      this.isInTeam && pattern
        ? teamPatternBorderColor(this.baseTerritory)
        : (parseColor(palette?.secondaryColor) ?? ownColor ?? plainBorder);
    this.animation = palette?.animation;
    this.territory = this.baseTerritory;
    this.border = this.baseBorder;
  }

  get structures(): ColorPair {
    this.structureColors ??= this.theme.structureColors(this.territory);
    return this.structureColors;
  }

  get isAnimated(): boolean {
    return this.animation !== undefined;
  }

  borderFacing(relations: BorderRelations, isDefended: boolean, x: number, y: number): Color {
    const tint = relations.hasEmbargo ? EMBARGO_TINT : relations.hasFriendly ? FRIENDLY_TINT : null;
    let variant = this.borderVariants.get(tint);
    if (!variant) {
      variant = { plain: tint ? tinted(this.border, tint) : this.border, defended: null };
      this.borderVariants.set(tint, variant);
    }
    if (!isDefended) return variant.plain;
    variant.defended ??= this.theme.defendedBorderColors(variant.plain);
    return x % 2 === y % 2 ? variant.defended.light : variant.defended.dark;
  }

  /** `time` is in milliseconds. Returns whether the colours have changed. */
  animate(time: number, options?: PaletteAnimationOptions): boolean {
    if (!this.animation) return false;
    if (!this.isInTeam) {
      this.territory = animatePaletteColor(this.baseTerritory, this.animation, time, options);
      this.structureColors = null;
    }
    this.border = animatePaletteColor(this.baseBorder, this.animation, time, options);
    this.borderVariants.clear();
    return true;
  }
}

function tinted(color: Color, tint: Color): Color {
  const mix = (from: number, to: number) => from * (1 - TINT_SHARE) + to * TINT_SHARE;
  return new Color(mix(color.r, tint.r), mix(color.g, tint.g), mix(color.b, tint.b), color.a);
}

function parseColor(text: string | undefined): Color | undefined {
  return text === undefined ? undefined : Color.parse(text);
}

/** Returns null for an invalid pattern. The player is then shown without one. */
function decodePattern(pattern: { patternData: string }): PatternDecoder | null {
  try {
    return new PatternDecoder(pattern);
  } catch (error) {
    console.warn("[GameView] pattern cannot be read:", error);
    return null;
  }
}
