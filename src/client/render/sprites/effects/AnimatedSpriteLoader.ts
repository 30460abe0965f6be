import type { Theme } from "../../../session/colors/Theme";
import { ColoredSpriteCache } from "../ColoredSpriteCache";
import { colorizeSprite, type Sprite } from "../colorizeSprite";
import { loadSprites } from "../loadSprites";
import type { SpriteOwner } from "../UnitSprites";
import { AnimatedSprite } from "./AnimatedSprite";
import { type FxType, fxSheetUrls, fxSpriteDefinitions } from "./fxSprites";

/** Loads the sprite sheets of all effects, and creates animations from them. */
export class AnimatedSpriteLoader {
  private readonly animatedSpriteImageMap = new Map<FxType, Sprite>();
  private readonly coloredAnimatedSpriteCache: ColoredSpriteCache;

  /** `cacheSize` returns how many recoloured sheets to keep. */
  constructor(cacheSize: () => number) {
    this.coloredAnimatedSpriteCache = new ColoredSpriteCache(cacheSize);
  }

  async loadAllAnimatedSpriteImages(): Promise<void> {
    await loadSprites(fxSheetUrls, this.animatedSpriteImageMap);
  }

  /** Called after a canvas context was lost, because that empties the recoloured sheets. */
  recolor(): void {
    this.coloredAnimatedSpriteCache.clear();
  }

  /** Undefined until the sheet is loaded. Recoloured only if `player` and `theme` are given. */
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
