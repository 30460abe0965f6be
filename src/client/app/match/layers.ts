/*
 * Builds the ordered list of everything that a match draws, mixing new layers with panels that
 * already stand in the page. One table sets the order: an entry with a function creates its
 * layers, and an entry with `null` is looked up among the panels by its tag. Each result keeps the
 * name of its entry.
 */
import { createMainRadialMenu } from "../../interaction/radial/createMainRadialMenu";
import { FxLayer } from "../../render/effects/FxLayer";
import { UILayer } from "../../render/effects/UILayer";
import { FirstLook } from "../../render/FirstLook";
import { CoordinateGridLayer } from "../../render/ground/CoordinateGridLayer";
import { TerrainLayer } from "../../render/ground/TerrainLayer";
import type { TerrainPicture } from "../../render/ground/TerrainPicture";
import { TerritoryLayer } from "../../render/ground/TerritoryLayer";
import type { Layer, NamedLayer } from "../../render/Layer";
import { NameLayer } from "../../render/names/NameLayer";
import type { Panels, PanelTag } from "../../render/panels";
import { RailroadLayer } from "../../render/rails/RailroadLayer";
import { sharedUnitSprites } from "../../render/sprites/sharedUnitSprites";
import { StructureIconsLayer } from "../../render/structures/icons/StructureIconsLayer";
import { NukeTrajectoryPreviewLayer } from "../../render/structures/placing/NukeTrajectoryPreviewLayer";
import { SamRangeLayer } from "../../render/structures/SamRangeLayer";
import { StructureLayer } from "../../render/structures/StructureLayer";
import { UnitLayer } from "../../render/units/UnitLayer";
import { UnitStatusLayer } from "../../render/units/UnitStatusLayer";
import type { MatchContext } from "../../session/MatchContext";
import { createTutorialLayers } from "../../tutorial/createTutorialLayers";

/**
 * A factory may return several layers, which then take neighbouring places in the order. One that
 * needs no terrain can leave out the second parameter.
 */
type LayerFactory = (match: MatchContext, terrain: TerrainPicture) => Layer | readonly Layer[];

/** From bottom to top. Names with `null` are the tags of panels that the page already contains. */
const drawOrder: Readonly<Record<PanelTag, null> & Record<Capitalize<string>, LayerFactory>> = {
  // The order of these entries is the drawing order, so moving a line changes what covers what.
  // `Object.entries` keeps it, since none of the keys looks like an integer. The type demands an
  // entry for every panel tag and tells the factories apart by their capital letter.
  TerrainLayer: ({ game, transformHandler }, terrain) =>
    new TerrainLayer(game, transformHandler, terrain),
  TerritoryLayer: (match) => new TerritoryLayer(match),
  RailroadLayer: (match) => new RailroadLayer(match),
  CoordinateGridLayer: (match) => new CoordinateGridLayer(match),
  StructureLayer: (match) => new StructureLayer(match),
  SamRangeLayer: (match) => new SamRangeLayer(match),
  UnitLayer: (match) => new UnitLayer(match, sharedUnitSprites),
  FxLayer: (match) => new FxLayer(match),
  UnitStatusLayer: (match) => new UnitStatusLayer(match),
  NukeTrajectoryPreviewLayer: (match) => new NukeTrajectoryPreviewLayer(match),
  StructureIconsLayer: (match) => new StructureIconsLayer(match),
  UILayer: (match) => new UILayer(match),
  // Placed after the units, effects and structure icons, so that names stay on top of them.
  NameLayer: (match) => new NameLayer(match),
  "events-display": null,
  "attacks-display": null,
  "chat-display": null,
  "build-menu": null,
  "emoji-table": null,
  "chat-modal": null,
  MainRadialMenu: createMainRadialMenu,
  "spawn-timer": null,
  "immunity-timer": null,
  "leader-board": null,
  "game-left-sidebar": null,
  "unit-display": null,
  "game-right-sidebar": null,
  "control-panel": null,
  "mobile-build-launchers": null,
  "player-info-overlay": null,
  "win-modal": null,
  "replay-panel": null,
  "settings-modal": null,
  "team-stats": null,
  "player-panel": null,
  "heads-up-message": null,
  "connection-status-overlay": null,
  TutorialLayers: createTutorialLayers,
  FirstLook: (match) => new FirstLook(match),
  "multi-tab-modal": null,
  "alert-frame": null,
  "performance-overlay": null,
};

/**
 * Factories run in the order of the table, so a lower layer is created before those above it.
 */
export function createLayers(
  match: MatchContext,
  panels: Panels,
  terrain: TerrainPicture,
): NamedLayer[] {
  // The type argument widens the values to a factory or `null`, so that one test can tell both
  // kinds apart.
  return Object.entries<LayerFactory | null>(drawOrder).flatMap(([name, create]) => {
    // A tag without a panel gives an empty list and so adds nothing to the result.
    const layers = create ? create(match, terrain) : (panels.get(name) ?? []);
    // Brings both kinds of result into one form: a single layer A becomes [A], while [A, B] stays
    // as it is, and both layers carry the same name.
    return [layers].flat().map((layer) => ({ name, layer }));
  });
}
