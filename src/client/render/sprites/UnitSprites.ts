import { TrainType, UnitType, type WeaponType } from "../../../protocol/vocabulary";
import { staticAssetUrl } from "../../foundation/staticAssets";
import type { Color } from "../../session/colors/Color";
import type { Theme } from "../../session/colors/Theme";
import { quantizedColorKey } from "../../session/quality/renderQuality";
import { ColoredSpriteCache } from "./ColoredSpriteCache";
import { colorizeSprite, type Sprite } from "./colorizeSprite";
import { loadSprites } from "./loadSprites";

/** Whose colours a sprite takes. */
export interface SpriteOwner {
  id(): string;
  territoryColor(): Color;
  borderColor(): Color;
}

export interface SpriteUnit {
  type(): UnitType;
  trainType(): TrainType | undefined;
  isLoaded(): boolean | undefined;
  owner(): SpriteOwner;
}

/** By unit type, and by car for trains. */
const spriteFiles: Record<WeaponType, string> & Record<string, string> = {
  [UnitType.TransportShip]: "transportship.png",
  [UnitType.Warship]: "warship.png",
  [UnitType.SAMMissile]: "samMissile.png",
  [UnitType.AtomBomb]: "atombomb.png",
  [UnitType.HydrogenBomb]: "hydrogenbomb.png",
  [UnitType.TradeShip]: "tradeship.png",
  [UnitType.MIRV]: "mirv2.png",
  Engine: "trainEngine.png",
  Carriage: "trainCarriage.png",
  LoadedCarriage: "trainCarriageLoaded.png",
};

/** The pictures of everything that moves. They stay from match to match. */
export class UnitSprites {
  private readonly sprites = new Map<string, Sprite>();
  private readonly coloredSprites: ColoredSpriteCache;

  /** Asks before each picture how many recoloured ones may be kept. */
  constructor(cacheSize: () => number) {
    this.coloredSprites = new ColoredSpriteCache(cacheSize);
  }

  async loadAllSprites(): Promise<void> {
    const urls = Object.entries(spriteFiles).map(
      ([key, file]) => [key, staticAssetUrl(`/sprites/${file}`)] as const,
    );
    if (await loadSprites(new Map(urls), this.sprites)) console.log("All sprites loaded.");
  }

  /** The recoloured ones are lost with the graphics. */
  recolor(): void {
    this.coloredSprites.clear();
  }

  isSpriteLoaded(unit: SpriteUnit): boolean {
    return this.sprites.has(spriteKey(unit));
  }

  /** The unit in its owner's colours, or in those given. Fails while its sprite is not loaded. */
  getColoredSprite(
    unit: SpriteUnit,
    theme: Theme,
    territory = unit.owner().territoryColor(),
    border = unit.owner().borderColor(),
  ): HTMLCanvasElement {
    const car = `${unit.type()}-${unit.trainType() ?? ""}-${unit.isLoaded() ?? false}`;
    const colors = `${quantizedColorKey(territory)}-${quantizedColorKey(border)}`;
    const key = `${car}-${unit.owner().id()}-${colors}`;
    return this.coloredSprites.get(key, () => {
      const sprite = this.sprites.get(spriteKey(unit));
      if (!sprite) throw new Error(`Failed to load sprite for ${unit.type()}`);
      return colorizeSprite(sprite, territory, border, theme.spawnHighlightColor());
    });
  }
}

function spriteKey(unit: SpriteUnit): string {
  if (unit.type() !== UnitType.Train) return unit.type();
  const car = unit.trainType();
  if (car === TrainType.Engine || car === TrainType.TailEngine) return "Engine";
  return unit.isLoaded() ? "LoadedCarriage" : "Carriage";
}
