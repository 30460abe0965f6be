import { createMainRadialMenu } from "../../interaction/radial/createMainRadialMenu";
import { FxLayer } from "../../render/effects/FxLayer";
import { UILayer } from "../../render/effects/UILayer";
import { FirstLook } from "../../render/FirstLook";
import { CoordinateGridLayer } from "../../render/ground/CoordinateGridLayer";
import { TerrainLayer } from "../../render/ground/TerrainLayer";
import { TerritoryLayer } from "../../render/ground/TerritoryLayer";
import type { Layer, NamedLayer } from "../../render/Layer";
import { NameLayer } from "../../render/names/NameLayer";
import type { Panels } from "../../render/panels";
import { RailroadLayer } from "../../render/rails/RailroadLayer";
import { sharedUnitSprites } from "../../render/sprites/sharedUnitSprites";
import { StructureIconsLayer } from "../../render/structures/icons/StructureIconsLayer";
import { NukeTrajectoryPreviewLayer } from "../../render/structures/placing/NukeTrajectoryPreviewLayer";
import { SamRangeLayer } from "../../render/structures/SamRangeLayer";
import { StructureLayer } from "../../render/structures/StructureLayer";
import { UnitLayer } from "../../render/units/UnitLayer";
import { UnitStatusLayer } from "../../render/units/UnitStatusLayer";
import { hideGameStartingModal } from "../../session/joining/gameStartingModal";
import type { MatchContext } from "../../session/MatchContext";
import { createTutorialLayers } from "../../tutorial/createTutorialLayers";

type Maker = (match: MatchContext, panels: Panels) => Layer | readonly Layer[];

/** From the ground up. Whatever has no maker is an element of the page, under its tag. */
const drawOrder: readonly (string | readonly [name: string, create: Maker])[] = [
  [
    "TerrainLayer",
    ({ game, transformHandler }) => new TerrainLayer(game, transformHandler, hideGameStartingModal),
  ],
  ["TerritoryLayer", (match) => new TerritoryLayer(match)],
  ["RailroadLayer", (match) => new RailroadLayer(match)],
  ["CoordinateGridLayer", (match) => new CoordinateGridLayer(match)],
  ["StructureLayer", (match) => new StructureLayer(match)],
  ["SamRangeLayer", (match) => new SamRangeLayer(match)],
  ["UnitLayer", (match) => new UnitLayer(match, sharedUnitSprites)],
  ["FxLayer", (match) => new FxLayer(match)],
  ["UnitStatusLayer", (match) => new UnitStatusLayer(match)],
  ["NukeTrajectoryPreviewLayer", (match) => new NukeTrajectoryPreviewLayer(match)],
  ["StructureIconsLayer", (match) => new StructureIconsLayer(match)],
  ["UILayer", (match) => new UILayer(match)],
  ["NameLayer", (match) => new NameLayer(match)],
  "events-display",
  "attacks-display",
  "chat-display",
  "build-menu",
  "emoji-table",
  "chat-modal",
  ["MainRadialMenu", createMainRadialMenu],
  "spawn-timer",
  "immunity-timer",
  "leader-board",
  "game-left-sidebar",
  "unit-display",
  "game-right-sidebar",
  "control-panel",
  "mobile-build-launchers",
  "player-info-overlay",
  "win-modal",
  "replay-panel",
  "settings-modal",
  "team-stats",
  "player-panel",
  "heads-up-message",
  "connection-status-overlay",
  ["TutorialLayers", createTutorialLayers],
  ["FirstLook", (match) => new FirstLook(match)],
  "multi-tab-modal",
  "alert-frame",
  "performance-overlay",
];

export function createLayers(match: MatchContext, panels: Panels): NamedLayer[] {
  return drawOrder.flatMap((entry) => {
    const [name, layers] =
      typeof entry === "string"
        ? [entry, panels.get(entry) ?? []]
        : [entry[0], entry[1](match, panels)];
    return [layers].flat().map((layer) => ({ name, layer }));
  });
}
