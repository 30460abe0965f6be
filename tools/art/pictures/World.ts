/*
 * Paints a map as a mosaic in two passes. The first pass stores height and owner for all cells,
 * and the second one chooses colours from them, because shores and borders depend on neighbours
 * that must already be known.
 */
import { hills } from "../../cartography/noise";
import { Mosaic } from "./Mosaic";

/** The land of a player around a starting point. `reach` is its approximate radius. */
export interface Territory {
  x: number;
  y: number;
  colour: string;
  reach: number;
}

export interface WorldPlan {
  width: number;
  height: number;
  seed: number;
  /** Above 0 for land, below 0 for sea. Noise is added, which changes the coast. */
  land(x: number, y: number): number;
  territories: readonly Territory[];
}

export interface WorldColours {
  sea: readonly string[];
  shore: string;
  ground: readonly string[];
  /** How much of the ground is visible under a player's colour, from 0 to 1. */
  groundShare: number;
}

/**
 * Blends two `#rrggbb` colours channel by channel; a share of 0 gives `one` and 1 gives `other`.
 * `#2f86ee` with black at 0.34 becomes `#1f589d`.
 */
function mix(one: string, other: string, share: number): string {
  const part = (at: number) => {
    const from = Number.parseInt(one.slice(at, at + 2), 16);
    const to = Number.parseInt(other.slice(at, at + 2), 16);
    return Math.round(from + (to - from) * share)
      .toString(16)
      .padStart(2, "0");
  };
  return `#${part(1)}${part(3)}${part(5)}`;
}

/** Draws land and the territories of players as the game shows them. */
export function paintWorld(plan: WorldPlan, colours: WorldColours): Mosaic {
  const { width, height, seed, territories } = plan;
  const relief = new Float32Array(width * height);
  const owner = new Int16Array(width * height).fill(-1);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const rise = plan.land(x, y) + hills(x / 34, y / 34, 5, seed) * 0.42;
      relief[y * width + x] = rise;
      if (rise <= 0) continue;
      // Distances are in units of a territory's reach, so 1 is its edge, and land beyond all edges
      // keeps the owner -1. At 30 cells from a reach of 50 (0.6) and 15 from a reach of 21 (0.71),
      // the first one wins before noise.
      let nearest = 1;
      territories.forEach((territory, index) => {
        const straight = Math.hypot(x - territory.x, y - territory.y) / territory.reach;
        if (straight > 2) return;
        const distance = straight * (1 + hills(x / 16 + index * 40, y / 16, 3, seed + 5) * 0.35);
        if (distance < nearest) {
          nearest = distance;
          owner[y * width + x] = index;
        }
      });
    }
  }

  const picture = new Mosaic(width, height);
  // Clamps to the picture, so a cell at the rim is its own neighbour and gets no shore or border
  // from there.
  const at = (x: number, y: number) =>
    Math.max(0, Math.min(height - 1, y)) * width + Math.max(0, Math.min(width - 1, x));
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const here = at(x, y);
      const around = [at(x - 1, y), at(x + 1, y), at(x, y - 1), at(x, y + 1)];
      // Picks from evenly spaced steps and clamps both ends: with five sea colours, a height of
      // -0.3 gives 0.51, which is index 2.
      const step = (steps: readonly string[], value: number) =>
        steps[Math.max(0, Math.min(steps.length - 1, Math.floor(value * steps.length)))];
      if (relief[here] <= 0) {
        picture.set(x, y, step(colours.sea, -relief[here] * 1.7));
        continue;
      }
      const ground = around.some((next) => relief[next] <= 0)
        ? colours.shore
        : step(colours.ground, relief[here] * 0.7 + hills(x / 22, y / 22, 3, seed + 9) * 0.5);
      const territory = territories[owner[here]];
      if (!territory) {
        picture.set(x, y, ground);
        continue;
      }
      // Sea cells have the owner -1, so a claimed coast also counts as border, and the shore
      // colour shows on unclaimed land only.
      const border = around.some((next) => owner[next] !== owner[here]);
      const dark = mix(territory.colour, "#000000", 0.34);
      picture.set(x, y, border ? dark : mix(territory.colour, ground, colours.groundShare));
    }
  }
  return picture;
}
