export enum FxType {
  MiniFire = "MiniFire",
  MiniSmoke = "MiniSmoke",
  MiniBigSmoke = "MiniBigSmoke",
  MiniSmokeAndFire = "MiniSmokeAndFire",
  MiniExplosion = "MiniExplosion",
  UnitExplosion = "UnitExplosion",
  BuildingExplosion = "BuildingExplosion",
  SinkingShip = "SinkingShip",
  Nuke = "Nuke",
  SAMExplosion = "SAMExplosion",
  Dust = "Dust",
  Conquest = "Conquest",
}

interface FxSpriteDefinition {
  /** The frames lie side by side in the sheet, and all have the same width. */
  readonly frameCount: number;
  /** In milliseconds. */
  readonly frameDuration: number;
  readonly looping: boolean;
  /** The pixel of a frame that is drawn at the position of the effect. */
  readonly originX: number;
  readonly originY: number;
}

export const fxSpriteDefinitions: Readonly<Record<FxType, FxSpriteDefinition>> = {
  [FxType.MiniFire]: loop(6, 100, 3, 11),
  [FxType.MiniSmoke]: loop(4, 120, 2, 10),
  [FxType.MiniBigSmoke]: loop(5, 120, 9, 14),
  [FxType.MiniSmokeAndFire]: loop(6, 120, 9, 14),
  [FxType.MiniExplosion]: once(4, 70, 6, 6),
  [FxType.Dust]: once(3, 100, 4, 5),
  [FxType.UnitExplosion]: once(4, 70, 9, 9),
  [FxType.BuildingExplosion]: once(10, 70, 8, 8),
  [FxType.SinkingShip]: once(14, 90, 7, 7),
  [FxType.Nuke]: once(9, 70, 30, 30),
  [FxType.SAMExplosion]: once(9, 70, 23, 19),
  [FxType.Conquest]: once(10, 90, 10, 16),
};

const sheets = import.meta.glob<string>("../../effectSheets/*.png", {
  eager: true,
  query: "?inline",
  import: "default",
});

/** The sheets are part of the code, so that the first explosion doesn't wait for the network. */
export const fxSheetUrls: ReadonlyMap<FxType, string> = new Map(
  Object.values(FxType).map((type) => [type, sheets[`../../effectSheets/${type}.png`]]),
);

function loop(
  frameCount: number,
  frameDuration: number,
  originX: number,
  originY: number,
): FxSpriteDefinition {
  return { frameCount, frameDuration, looping: true, originX, originY };
}

function once(
  frameCount: number,
  frameDuration: number,
  originX: number,
  originY: number,
): FxSpriteDefinition {
  return { frameCount, frameDuration, looping: false, originX, originY };
}
