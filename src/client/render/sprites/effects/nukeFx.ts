/*
 * Builds the list of effects for a nuclear explosion: the explosion itself, a shockwave and debris
 * on land. `createNukeFx` passes its list to `scatterDebrisFx` once per kind of debris, which
 * appends to it, so the explosion and the ring come first.
 */
import type { ReadonlyGameMap } from "../../../../simulation/board/ReadonlyGameMap";
import type { AnimatedSpriteLoader } from "./AnimatedSpriteLoader";
import { FadeFx } from "./FadeFx";
import type { Fx } from "./Fx";
import { FxType } from "./fxSprites";
import { ShockwaveFx } from "./ShockwaveFx";
import { SpriteFx } from "./SpriteFx";

type Ground = Pick<ReadonlyGameMap, "isValidCoord" | "ref" | "isLand">;

/** `spread` is a fraction of the blast radius, `density` the number of effects per tile of it. */
const debris = [
  { type: FxType.MiniFire, spread: 1, density: 1 / 25 },
  { type: FxType.MiniSmoke, spread: 1, density: 1 / 28 },
  { type: FxType.MiniBigSmoke, spread: 0.9, density: 1 / 70 },
  { type: FxType.MiniSmokeAndFire, spread: 0.9, density: 1 / 70 },
];
const DEBRIS_DURATION_MS = 6000;

export function createNukeFx(
  loader: AnimatedSpriteLoader,
  x: number,
  y: number,
  radius: number,
  game: Ground,
): Fx[] {
  const effects: Fx[] = [
    new SpriteFx(loader, x, y, FxType.Nuke),
    new ShockwaveFx(x, y, 1500, radius * 1.5),
  ];
  for (const { type, spread, density } of debris) {
    scatterDebrisFx(loader, x, y, radius * spread, radius * density, type, effects, game);
  }
  return effects;
}

/** Adds up to `count` effects to `out`, at random places. Places that are not on land get none. */
export function scatterDebrisFx(
  loader: AnimatedSpriteLoader,
  x: number,
  y: number,
  radius: number,
  count: number,
  type: FxType,
  out: Fx[],
  game: Ground,
): void {
  // A radius of 160 and a density of 1 / 25 give 6.4, so six tries. A try that misses land is not
  // repeated.
  for (let left = Math.floor(count); left > 0; left--) {
    const angle = Math.random() * 2 * Math.PI;
    // Less than half the radius, and denser near the centre, as distances rather than areas are
    // equally likely.
    const distance = (Math.random() * radius) / 2;
    const debrisX = Math.floor(x + Math.cos(angle) * distance);
    const debrisY = Math.floor(y + Math.sin(angle) * distance);
    // The coordinates are checked first, so that `ref` gets only places on the map.
    if (!game.isValidCoord(debrisX, debrisY) || !game.isLand(game.ref(debrisX, debrisY))) continue;

    const burning = new SpriteFx(loader, debrisX, debrisY, type, DEBRIS_DURATION_MS);
    out.push(new FadeFx(burning, 0.1, 0.8));
  }
}
