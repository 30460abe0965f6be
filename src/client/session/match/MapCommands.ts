/*
 * Turns clicks, taps and hotkeys from the event bus into intents on the same bus. An order goes
 * from a screen position to a tile, then as a question to the simulation through the player view,
 * and becomes an intent if the answer allows it. The choice of a spawn is decided from the game
 * view alone, without that question. The only state kept between events is the last pointer
 * position, which the attack hotkeys use.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { structureTypes, UnitType } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { showToast } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import {
  AutoUpgradeEvent,
  BoatAttackHotkeyEvent,
  GroundAttackHotkeyEvent,
  MouseMoveEvent,
  MouseUpEvent,
  TapEvent,
} from "../events/inputEvents";
import {
  SendAttackIntentEvent,
  SendBoatAttackIntentEvent,
  SendSpawnIntentEvent,
  SendUpgradeStructureIntentEvent,
} from "../events/intentEvents";
import type { GameView } from "../view/GameView";
import type { PlayerView } from "../view/PlayerView";
import { canSpawnAt, isFreeToSpawn } from "../view/spawnAreas";
import type { MatchRenderer } from "./MatchPage";

/** In tiles. The hotkey has no such limit. */
const autoBoatRange = 100;

/**
 * A position on the screen, not a tile; `tileAt` converts it.
 */
interface Point {
  readonly x: number;
  readonly y: number;
}

/**
 * Handles clicks on the map and the hotkeys for attacks. Asks the simulation first what the player
 * can do at the tile, and sends only intents that it would accept.
 */
export class MapCommands {
  /**
   * Null until the pointer first moves, and the attack hotkeys do nothing until then. Clicks and
   * taps don't set it.
   */
  private lastMousePosition: Point | null = null;

  constructor(
    private readonly game: GameView,
    private readonly renderer: MatchRenderer,
    private readonly eventBus: EventBus,
  ) {}

  listen(signal: AbortSignal): void {
    const { eventBus } = this;
    eventBus.on(MouseUpEvent, this.inputEvent, signal);
    eventBus.on(TapEvent, this.inputEvent, signal);
    eventBus.on(MouseMoveEvent, this.onMouseMove, signal);
    eventBus.on(AutoUpgradeEvent, this.autoUpgradeEvent, signal);
    eventBus.on(BoatAttackHotkeyEvent, this.doBoatAttackUnderCursor, signal);
    eventBus.on(GroundAttackHotkeyEvent, this.doGroundAttackUnderCursor, signal);
  }

  /** Whether the player is alive, or still in the spawn phase. */
  isPlaying(): boolean {
    // The spawn phase counts even for a player who isn't alive yet. Without a player of one's own
    // the result is false.
    const me = this.game.myPlayer();
    return me !== null && (me.isAlive() || this.game.inSpawnPhase());
  }

  // The tile under the pointer.

  private tileAt({ x, y }: Point): TileRef | null {
    const cell = this.renderer.transformHandler.screenToWorldCoordinates(x, y);
    // The screen can show places outside the map, so the coordinates are tested before `ref` is
    // called. Callers give up on null.
    return this.game.isValidCoord(cell.x, cell.y) ? this.game.ref(cell.x, cell.y) : null;
  }

  private getTileUnderCursor(): TileRef | null {
    // The position is converted only when a key is pressed, so the result is the tile that is
    // under the pointer now, even if the camera has moved since the last mouse event.
    if (!this.lastMousePosition || this.game.inSpawnPhase()) return null;
    return this.tileAt(this.lastMousePosition);
  }

  private readonly onMouseMove = ({ x, y }: MouseMoveEvent): void => {
    this.lastMousePosition = { x, y };
  };

  // A click or a tap.

  private readonly inputEvent = async (point: Point): Promise<void> => {
    // This click places the structure instead.
    if (this.renderer.uiState.ghostStructure !== null) return;
    const tile = this.tileAt(point);
    if (tile === null) return;
    // Must be tested before the attacks: in this phase a click can only choose a spawn.
    if (this.game.inSpawnPhase()) {
      this.chooseSpawn(tile);
      return;
    }
    const player = this.game.myPlayer();
    if (!player) return;
    // The question names the transport ship so that one answer serves both choices. An attack by
    // land takes precedence, and a boat is considered only if `canAttack` is false.
    const actions = await player.actions(tile, [UnitType.TransportShip]);
    if (actions.canAttack) this.sendAttackIntent(player, tile);
    else if (this.canAutoBoat(actions.buildableUnits, tile))
      this.sendBoatAttackIntent(player, tile);
  };

  private chooseSpawn(tile: TileRef): void {
    const { game } = this;
    // A tile that isn't free is ignored silently, while a free tile outside the permitted area
    // brings a message.
    if (!isFreeToSpawn(game, tile)) return;
    if (canSpawnAt(game, tile)) this.eventBus.emit(new SendSpawnIntentEvent(tile));
    else showToast(translate("heads_up_message.spawn_invalid_area"));
  }

  private canAutoBoat(buildables: readonly BuildableUnit[], tile: TileRef): boolean {
    const spawn = boatSpawn(buildables);
    if (spawn === false || !this.game.isLand(tile)) return false;
    // Compares squares, so no root is needed. A distance of 99 gives 9801, which is below 10000,
    // while a distance of 100 gives 10000 and is refused.
    return this.game.euclideanDistSquared(tile, spawn) < autoBoatRange ** 2;
  }

  // The hotkeys.

  private readonly doBoatAttackUnderCursor = async (): Promise<void> => {
    const tile = this.getTileUnderCursor();
    if (tile === null) return;
    const player = this.game.myPlayer();
    if (!player) return;
    const buildables = await player.buildables(tile, [UnitType.TransportShip]);
    // Only the simulation's answer counts here; unlike for a click, the tile isn't tested for
    // land.
    if (boatSpawn(buildables) !== false) this.sendBoatAttackIntent(player, tile);
    else console.warn("Boat attack triggered but can't send Transport Ship to tile");
  };

  private readonly doGroundAttackUnderCursor = async (): Promise<void> => {
    const tile = this.getTileUnderCursor();
    if (tile === null) return;
    const player = this.game.myPlayer();
    if (!player) return;
    const { canAttack } = await player.actions(tile, null);
    if (canAttack) this.sendAttackIntent(player, tile);
  };

  private sendAttackIntent(player: PlayerView, tile: TileRef): void {
    // Land without an owner needs no special case, since its `owner` has the ID null, which
    // becomes the target.
    const targetID = this.game.owner(tile).id();
    this.eventBus.emit(new SendAttackIntentEvent(targetID, this.troopsToSend(player)));
  }

  private sendBoatAttackIntent(player: PlayerView, tile: TileRef): void {
    this.eventBus.emit(new SendBoatAttackIntentEvent(tile, this.troopsToSend(player)));
  }

  /**
   * Reads the troops when the intent is sent, after the simulation has answered. The product isn't
   * rounded: 1001 troops at a ratio of 0.3 give 300.3.
   */
  private troopsToSend(player: PlayerView): number {
    return player.troops() * this.renderer.uiState.attackRatio;
  }

  // The middle button.

  private readonly autoUpgradeEvent = async (point: Point): Promise<void> => {
    const tile = this.tileAt(point);
    if (tile === null) return;
    const player = this.game.myPlayer();
    if (!player || this.game.inSpawnPhase()) return;
    const { buildableUnits } = await player.actions(tile, structureTypes.types);
    const [nearest] = buildableUnits
      .flatMap(({ type, canUpgrade }) => {
        // `canUpgrade` is the ID of a unit, or false. Units that the view doesn't know or that are
        // no longer active are dropped, as the game may have moved on during the wait.
        const unit = canUpgrade === false ? undefined : this.game.unit(canUpgrade);
        if (!unit?.isActive()) return [];
        const distance = this.game.manhattanDist(tile, unit.tile());
        return [{ unitId: unit.id(), type, distance }];
      })
      .sort((a, b) => a.distance - b.distance);
    // The sort is stable, so at equal distance the unit that the simulation listed first is
    // chosen. If nothing can be upgraded, no intent is sent.
    if (nearest) {
      this.eventBus.emit(new SendUpgradeStructureIntentEvent(nearest.unitId, nearest.type));
    }
  };
}

/** The tile from which the boat would start, or false if it can't be sent. */
function boatSpawn(buildables: readonly BuildableUnit[]): TileRef | false {
  // Uses `??` because tile 0 is a valid start, which `||` would turn into false. Callers compare
  // with false for the same reason.
  return buildables.find(({ type }) => type === UnitType.TransportShip)?.canBuild ?? false;
}
