/*
 * Turns a compact table of colour tuples into the palette records that the store catalogue
 * contains. Two small builders make the optional animation of a tuple, and the exported map at the
 * end expands the tuples into named objects. The result is computed once, when the module loads.
 */
import type { ColorPalette } from "../../../src/protocol/cosmetics/cosmetics";

type Animation = ColorPalette["animation"];

const turning = (speedHz: number, amplitude: number): Animation => ({
  type: "hue_shift",
  speedHz,
  amplitude,
});
const breathing = (speedHz: number, amplitude: number): Animation => ({
  type: "pulse",
  speedHz,
  amplitude,
});

// The first colour fills the land. The second one is for the pattern and the border.
const colors: Record<string, [primary: string, secondary: string, animation?: Animation]> = {
  arctic: ["#cfe6f2", "#37759c"],
  carbon: ["#2b2e36", "#e4623a"],
  cobalt: ["#1748a0", "#c3d8ff"],
  copper: ["#8a4c2b", "#f2c79c"],
  crimson: ["#8e1729", "#f4d3a3"],
  crystal: ["#bde6e1", "#257a82"],
  ember: ["#74201d", "#ff9f45"],
  forest: ["#20593b", "#a9d672"],
  honey: ["#efb532", "#63400f"],
  ivory: ["#eee4cf", "#7a5538"],
  lagoon: ["#0f6c71", "#f3df80"],
  midnight: ["#1c2542", "#62cdf7"],
  moss: ["#56693b", "#dde2a2"],
  obsidian: ["#202329", "#8793a3"],
  ocean: ["#215f8a", "#a0d9ef"],
  orchid: ["#7b3076", "#ffc4e9"],
  rose: ["#f2c7cf", "#ae2450"],
  royal: ["#4a2b78", "#f0c850"],
  saffron: ["#e2932a", "#6e222c"],
  sand: ["#dbc08c", "#87592d"],
  steel: ["#56626f", "#d7dfe6"],
  sunset: ["#bf443e", "#ffc665"],
  toxic: ["#24341c", "#b4ec3a"],
  void: ["#1a1524", "#9f68e4"],
  aurora: ["#14383f", "#62eab4", turning(0.12, 45)],
  lava: ["#3b110d", "#ff6426", breathing(0.35, 9)],
  neon: ["#1c1236", "#ff4ba8", turning(0.2, 60)],
  plasma: ["#2c1350", "#f587dc", turning(0.3, 35)],
  prism: ["#2d3078", "#ffd36e", turning(0.08, 180)],
  starlight: ["#121a36", "#dfe6fb", breathing(0.25, 10)],
};

/**
 * The key of a tuple is repeated as `name` in its object. Without an animation the spread adds
 * nothing, so `arctic` becomes just a name and two colours, and no `animation` key with an
 * undefined value appears.
 */
export const palettes: Record<string, ColorPalette> = Object.fromEntries(
  Object.entries(colors).map(([name, [primaryColor, secondaryColor, animation]]) => [
    name,
    { name, primaryColor, secondaryColor, ...(animation && { animation }) },
  ]),
);
