/*
 * Draws the state of a match as a PNG made of two layers. The ground is painted as raw RGB, three
 * bytes a tile, and enlarged without smoothing. Structures and player names form one SVG whose
 * positions are tile coordinates times the same whole scale, so both layers line up. A single map
 * of territory colours, made from the game's players, serves the tiles and the structures alike.
 */
import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import sharp from "sharp";
import type { NameViewData } from "../../src/protocol/match/gameUpdates";
import {
  type StructureType,
  structureTypes,
  TerrainType,
  UnitType,
} from "../../src/protocol/vocabulary";
import type { TileRef } from "../../src/simulation/board/GameMap";
import { placeNameLabel } from "../../src/simulation/match/nameLabels";
import type { Game } from "../../src/simulation/model/Game";
import type { Player } from "../../src/simulation/model/Player";
import type { Unit } from "../../src/simulation/model/Unit";
import { darker, type Rgb, territoryColor } from "./playerColors";
import type { Match } from "./runMatch";

/** Small maps are enlarged to about this width. */
const WIDTH = 2000;
/**
 * A territory lets about 41 % of the ground show through. Border tiles do not use this value,
 * since they are opaque.
 */
const LAND_OPACITY = 150 / 255;
const FALLOUT: Rgb = [120, 255, 71];
const MIN_FONT_SIZE = 9;

/** Outlines around the origin, and the icons inside them. */
const structures: Readonly<Record<StructureType, { shape: string; icon: string }>> = {
  [UnitType.City]: { shape: '<circle r="10"/>', icon: "CityIcon" },
  [UnitType.Factory]: { shape: '<circle r="10"/>', icon: "FactoryUnit" },
  [UnitType.Port]: { shape: polygon(5, 11), icon: "AnchorIcon" },
  [UnitType.DefensePost]: { shape: polygon(8, 10.5), icon: "ShieldIcon" },
  [UnitType.SAMLauncher]: {
    shape: '<rect x="-9" y="-9" width="18" height="18"/>',
    icon: "SamLauncherUnit",
  },
  [UnitType.MissileSilo]: { shape: polygon(3, 14), icon: "MissileSiloUnit" },
};

/** The map as its players see it, as a PNG. */
export async function drawMatch({ game }: Match): Promise<Buffer> {
  const width = game.width();
  const height = game.height();
  // A whole number gives every tile a square of equal size. A map 500 tiles wide gets 4, one of
  // 800 gets 3 and ends up 2400 pixels wide, and the lower limit of 1 keeps very wide maps from a
  // scale of 0.
  const scale = Math.max(1, Math.round(WIDTH / width));
  const colors = new Map(game.players().map((player) => [player, territoryColor(player)]));
  // SVG paints in document order, so names come last and lie over the structures. The symbols are
  // definitions, which stay invisible until a structure refers to them.
  const overlay = `<svg xmlns="http://www.w3.org/2000/svg" width="${width * scale}"
    height="${height * scale}">${await symbols()}
    ${game
      .units(...structureTypes.types)
      .map((unit) => structure(game, unit, scale, colors))
      .join("")}
    ${game
      .players()
      .map((player) => label(player, placeNameLabel(game, player), scale))
      .join("")}</svg>`;
  // Raw input without a chosen output format comes back as raw pixels, which is why the next call
  // has to be told the new size. The nearest kernel keeps tile edges hard instead of mixing
  // neighbouring colours.
  const land = await sharp(paintTiles(game, colors), { raw: { width, height, channels: 3 } })
    .resize(width * scale, height * scale, { kernel: "nearest" })
    .toBuffer();
  // The overlay is as large as the enlarged map, so sharp's limit on input pixels is lifted for
  // it.
  return sharp(land, { raw: { width: width * scale, height: height * scale, channels: 3 } })
    .composite([{ input: Buffer.from(overlay), limitInputPixels: false }])
    .png()
    .toBuffer();
}

function paintTiles(game: Game, colors: ReadonlyMap<Player, Rgb>): Uint8Array {
  // Mixed colours have fractions, and bright ground can pass 255. This array rounds and clamps
  // such values, where a plain `Uint8Array` would cut the fraction off and wrap around.
  const pixels = new Uint8ClampedArray(3 * game.width() * game.height());
  const inner = new Map<number, Rgb>();
  const border = new Map<number, Rgb>();
  // Tiles know their owner by number, so the colours are keyed by small ID here. This also
  // computes each border colour once, not once a tile.
  for (const [player, color] of colors) {
    inner.set(player.smallID(), color);
    border.set(player.smallID(), darker(color));
  }
  game.forEachTile((tile) => {
    const owner = game.ownerID(tile);
    const isBorder = owner !== 0 && game.isBorder(tile);
    const cover = isBorder ? border.get(owner) : inner.get(owner);
    const ground = terrainColor(game, tile);
    // Fallout shows only where no player's colour covers the tile. Other uncovered tiles take the
    // ground as their colour, and mixing that with itself changes nothing, so water and free land
    // need no branch of their own.
    const color = cover ?? (game.hasFallout(tile) ? FALLOUT : ground);
    const opacity = isBorder ? 1 : LAND_OPACITY;
    for (let i = 0; i < 3; i++) {
      // The tile reference serves as the pixel index, which relies on tiles being numbered row by
      // row. Inside a territory, a channel of 200 over ground of 100 gives 0.588 * 200 + 0.412 *
      // 100, stored as 159.
      pixels[3 * tile + i] = opacity * color[i] + (1 - opacity) * ground[i];
    }
  });
  // This is a second view of the same memory, so no pixel is copied.
  return new Uint8Array(pixels.buffer);
}

function terrainColor(game: Game, tile: TileRef): Rgb {
  const height = game.magnitude(tile);
  if (game.isWater(tile)) {
    // Water darkens up to a magnitude of 10 and then stays the same: 4 gives 67, 129, 177, while
    // 10 and 30 both give 61, 123, 171.
    const depth = Math.min(height, 10);
    return game.isShoreline(tile) ? [100, 143, 255] : [71 - depth, 133 - depth, 181 - depth];
  }
  // Water has returned above, so this concerns land only. It has to precede the terrain types, or
  // the coast would look like the land behind it.
  if (game.isShore(tile)) return [204, 203, 158];
  switch (game.terrainType(tile)) {
    case TerrainType.Plains:
      return [190, 220 - 2 * height, 138];
    case TerrainType.Highland:
      return [200 + 2 * height, 183 + 2 * height, 138 + 2 * height];
    default:
      return [230 + height / 2, 230 + height / 2, 230 + height / 2];
  }
}

function polygon(corners: number, radius: number): string {
  const points = Array.from({ length: corners }, (_, corner) => {
    // Corner 0 points straight up, because y grows downwards in SVG, and the others follow
    // clockwise. Three corners at radius 14 give 0.0,-14.0 then 12.1,7.0 then -12.1,7.0.
    const angle = (2 * Math.PI * corner) / corners;
    return `${(radius * Math.sin(angle)).toFixed(1)},${(-radius * Math.cos(angle)).toFixed(1)}`;
  });
  return `<polygon points="${points.join(" ")}"/>`;
}

async function symbols(): Promise<string> {
  // Icons are embedded as base64, so the SVG refers to no outside file. They load side by side,
  // and one unreadable icon makes the whole drawing fail.
  const drawn = structureTypes.types.map(async (type) => {
    const { shape, icon } = structures[type];
    const file = fileURLToPath(new URL(`../../public/images/${icon}.png`, import.meta.url));
    const image = (await readFile(file)).toString("base64");
    return `<g id="${idOf(type)}">${shape}<image x="-6" y="-6" width="12" height="12"
      href="data:image/png;base64,${image}"/></g>`;
  });
  return `<defs>${(await Promise.all(drawn)).join("")}</defs>`;
}

function idOf(type: UnitType): string {
  // Definitions and references both get their id here, so they agree. A string pattern replaces
  // only the first match, which suits types with at most one space.
  return type.replace(" ", "");
}

function structure(
  game: Game,
  unit: Unit,
  scale: number,
  colors: ReadonlyMap<Player, Rgb>,
): string {
  // Half a tile moves the symbol from the tile's corner to its middle: column 10 at scale 4 gives
  // 42. Symbols themselves keep their size at every scale.
  const x = (game.x(unit.tile()) + 0.5) * scale;
  const y = (game.y(unit.tile()) + 0.5) * scale;
  const color = colors.get(unit.owner()) ?? FALLOUT;
  const level =
    unit.level() > 1
      ? `<text x="${x}" y="${y - 11}" text-anchor="middle" font-family="sans-serif" font-size="10"
          font-weight="bold" fill="white" stroke="black" stroke-width="2"
          paint-order="stroke">${unit.level()}</text>`
      : "";
  // The shape in the definition names no colours, so it inherits fill and stroke from this
  // element. Darkening twice leaves about 38 % of each channel for the outline.
  return `<use href="#${idOf(unit.type())}" x="${x}" y="${y}" fill="${css(color)}"
    stroke="${css(darker(darker(color)))}"/>${level}`;
}

function label(player: Player, place: NameViewData, scale: number): string {
  const size = place.size * scale;
  // Names that would be too small to read are left out. At scale 4, a size of 2 gives 8 and is
  // dropped, while 2.5 gives 10 and stays.
  if (size < MIN_FONT_SIZE) return "";
  return `<text x="${place.x * scale}" y="${place.y * scale}" text-anchor="middle"
    dominant-baseline="middle" font-family="Overpass, sans-serif" font-weight="bold"
    font-size="${size}" fill="black" stroke="white" stroke-opacity="0.6"
    stroke-width="${size / 10}" paint-order="stroke">${escapeXml(player.displayName())}</text>`;
}

function css([red, green, blue]: Rgb): string {
  return `rgb(${Math.round(red)},${Math.round(green)},${Math.round(blue)})`;
}

function escapeXml(text: string): string {
  // Names may hold characters that would break the SVG. Each becomes a numeric reference, such as
  // `&#38;` for an ampersand, in a single pass, so the new ampersands are not escaped again.
  return text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
}
