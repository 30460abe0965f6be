import type { Sprite } from "../colorizeSprite";

/** Plays the frames of a sheet. Times are in milliseconds. */
export class AnimatedSprite {
  private readonly frameWidth: number;
  private readonly frameHeight: number;
  private currentFrame = 0;
  /** Since the current frame began. */
  private elapsedTime = 0;
  private active = true;

  constructor(
    private readonly image: Sprite,
    private readonly frameCount: number,
    private readonly frameDuration: number,
    private readonly looping: boolean,
    private originX: number,
    private originY: number,
  ) {
    if (frameCount <= 0) throw new Error("Animated sprite should at least have one frame");
    if (!image.width || !image.height) {
      throw new Error("Image source must have 'width' and 'height' properties.");
    }
    this.frameWidth = Math.floor(image.width / frameCount);
    this.frameHeight = image.height;
  }

  /** Advances by one frame at most, so that a slow page skips no frames. */
  update(elapsed: number): void {
    if (!this.active) return;
    this.elapsedTime += elapsed;
    if (this.elapsedTime < this.frameDuration) return;
    this.elapsedTime -= this.frameDuration;

    if (this.currentFrame < this.frameCount - 1) this.currentFrame++;
    else if (this.looping) this.currentFrame = 0;
    else this.active = false;
  }

  /** False once all frames were shown. */
  isActive(): boolean {
    return this.active;
  }

  /** Undefined for a looping sprite. */
  lifeTime(): number | undefined {
    return this.looping ? undefined : this.frameDuration * this.frameCount;
  }

  draw(context: CanvasRenderingContext2D, x: number, y: number): void {
    const { frameWidth: width, frameHeight: height } = this;
    context.drawImage(
      this.image,
      this.currentFrame * width,
      0,
      width,
      height,
      x - this.originX,
      y - this.originY,
      width,
      height,
    );
  }

  reset(): void {
    this.currentFrame = 0;
    this.elapsedTime = 0;
  }

  setOrigin(x: number, y: number): void {
    this.originX = x;
    this.originY = y;
  }
}
