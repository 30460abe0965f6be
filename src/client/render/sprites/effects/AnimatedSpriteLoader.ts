import type { Theme } from "../../../session/colors/Theme";
import { ColoredSpriteCache } from "../ColoredSpriteCache";
import { colorizeSprite, type Sprite } from "../colorizeSprite";
import { loadSprites } from "../loadSprites";
import type { SpriteOwner } from "../UnitSprites";
import { AnimatedSprite } from "./AnimatedSprite";
import { type FxType, fxSheetUrls, fxSpriteDefinitions } from "./fxSprites";

/** Holds the sheets of the effects and makes animations of them. */
export class AnimatedSpriteLoader {
  private readonly animatedSpriteImageMap = new Map<FxType, Sprite>();
  private readonly coloredAnimatedSpriteCache: ColoredSpriteCache;

  /** Asks before each picture how many recoloured sheets may be kept. */
  constructor(cacheSize: () => number) {
    this.coloredAnimatedSpriteCache = new ColoredSpriteCache(cacheSize);
  }

  async loadAllAnimatedSpriteImages(): Promise<void> {
    await loadSprites(fxSheetUrls, this.animatedSpriteImageMap);
  }

  /** The recoloured ones are lost with the graphics. */
  recolor(): void {
    this.coloredAnimatedSpriteCache.clear();
  }

  /** In the player's colours, where a player is given. None as long as the sheet is missing. */
  createAnimatedSprite(
    type: FxType,
    player?: SpriteOwner,
    theme?: Theme,
  ): AnimatedSprite | undefined {
    const sheet =
      player && theme
        ? this.getColoredAnimatedSprite(player, type, theme)
        : this.animatedSpriteImageMap.get(type);
    if (!sheet) return undefined;

    const { frameCount, frameDuration, looping, originX, originY } = fxSpriteDefinitions[type];
    return new AnimatedSprite(sheet, frameCount, frameDuration, looping, originX, originY);
  }

  private getColoredAnimatedSprite(
    player: SpriteOwner,
    type: FxType,
    theme: Theme,
  ): Sprite | undefined {
    const sheet = this.animatedSpriteImageMap.get(type);
    if (!sheet) return undefined;
    return this.coloredAnimatedSpriteCache.get(`${type}-${player.id()}`, () =>
      colorizeSprite(
        sheet,
        player.territoryColor(),
        player.borderColor(),
        theme.spawnHighlightColor(),
      ),
    );
  }
}
