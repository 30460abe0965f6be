import { TrainType, UnitType, type WeaponType } from "../../../protocol/vocabulary";
import { staticAssetUrl } from "../../foundation/staticAssets";
import type { Color } from "../../session/colors/Color";
import type { Theme } from "../../session/colors/Theme";
import { quantizedColorKey } from "../../session/quality/renderQuality";
import { ColoredSpriteCache } from "./ColoredSpriteCache";
import { colorizeSprite, type Sprite } from "./colorizeSprite";
import { loadSprites } from "./loadSprites";

/** The player in whose colours a sprite is painted. */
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

/** File names by unit type. For trains there is one for each kind of car. */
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

/** The sprites of all moving units. They stay loaded from match to match. */
export class UnitSprites {
  private readonly sprites = new Map<string, Sprite>();
  private readonly coloredSprites: ColoredSpriteCache;

  /** `cacheSize` returns how many recoloured sprites to keep. Called for every drawn sprite. */
  constructor(cacheSize: () => number) {
    this.coloredSprites = new ColoredSpriteCache(cacheSize);
  }

  async loadAllSprites(): Promise<void> {
    const urls = Object.entries(spriteFiles).map(
      ([key, file]) => [key, staticAssetUrl(`/sprites/${file}`)] as const,
    );
    if (await loadSprites(new Map(urls), this.sprites)) console.log("All sprites loaded.");
  }

  /** Called after a canvas context was lost, because that empties the recoloured sprites. */
  recolor(): void {
    this.coloredSprites.clear();
  }

  isSpriteLoaded(unit: SpriteUnit): boolean {
    return this.sprites.has(spriteKey(unit));
  }

  /** Uses the owner's colours by default. Throws while the sprite is not loaded. */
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
