/*
 * Advances and draws one animated sprite per tick, and returns false when the effect is over. The
 * constructor settles how long it lasts, and `renderTick` then counts the time. Without a sprite
 * the first tick ends it.
 */
import type { Theme } from "../../../session/colors/Theme";
import type { SpriteOwner } from "../UnitSprites";
import type { AnimatedSprite } from "./AnimatedSprite";
import type { AnimatedSpriteLoader } from "./AnimatedSpriteLoader";
import type { Fx } from "./Fx";
import type { FxType } from "./fxSprites";

const DEFAULT_DURATION_MS = 1000;

/** Plays an animated sprite at a place on the map, for the given duration or once. */
export class SpriteFx implements Fx {
  private readonly animatedSprite: AnimatedSprite | undefined;
  private readonly duration: number;
  /** Whether the last frame stays until the duration is over. */
  private readonly waitToTheEnd: boolean;
  private elapsedTime = 0;

  constructor(
    loader: AnimatedSpriteLoader,
    private x: number,
    private y: number,
    type: FxType,
    duration?: number,
    owner?: SpriteOwner,
    theme?: Theme,
  ) {
    this.animatedSprite = loader.createAnimatedSprite(type, owner, theme);
    if (!this.animatedSprite) console.error("Could not load animated sprite", type);
    // A given duration comes first. A looping sprite has no life time of its own, so without one
    // it gets the default: `MiniFire` ends after 1000 ms.
    this.duration = duration ?? this.animatedSprite?.lifeTime() ?? DEFAULT_DURATION_MS;
    this.waitToTheEnd = duration !== undefined;
  }

  renderTick(elapsed: number, context: CanvasRenderingContext2D): boolean {
    if (!this.animatedSprite) return false;
    this.elapsedTime += elapsed;
    // The tick that reaches the duration draws nothing: an effect of 280 ms is last drawn before
    // 280.
    if (this.elapsedTime >= this.duration) return false;
    if (!this.animatedSprite.isActive() && !this.waitToTheEnd) return false;

    this.animatedSprite.update(elapsed);
    this.animatedSprite.draw(context, this.x, this.y);
    return true;
  }

  setPosition(x: number, y: number): void {
    this.x = x;
    this.y = y;
  }

  getElapsedTime(): number {
    return this.elapsedTime;
  }

  getDuration(): number {
    return this.duration;
  }
}
