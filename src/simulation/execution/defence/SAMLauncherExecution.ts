/*
 * Runs a launcher, which does at most one thing per tick: reload, intercept warheads or fire at a
 * bomb. Warheads are deleted on the spot, while a bomb is left to a `SAMMissileExecution` that has
 * to fly to it first. The cheap checks come first, so the searches run only if the launcher is
 * ready and there is something to shoot at.
 */
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { verboseLog } from "../../basics/diagnostics";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";
import { SAMMissileExecution } from "./SAMMissileExecution";
import { SAMTargetingSystem } from "./SAMTargetingSystem";

/**
 * Limits how far from the launcher a warhead may be at the moment.
 */
const MIRV_WARHEAD_SEARCH_RADIUS = 400;
/**
 * Limits how far from the launcher a warhead may be aimed. A distance of 49 counts, 50 doesn't.
 */
const MIRV_WARHEAD_PROTECTION_RADIUS = 50;
const targetTypes = [UnitType.AtomBomb, UnitType.HydrogenBomb, UnitType.MIRVWarhead];

/** Destroys all MIRV warheads that will fall near the launcher, or else fires at one bomb. */
export class SAMLauncherExecution implements Execution {
  private game!: Game;
  private targetingSystem!: SAMTargetingSystem;

  constructor(private readonly sam: Unit) {}

  init(game: Game): void {
    this.game = game;
    this.targetingSystem = new SAMTargetingSystem(game, this.sam);
  }

  tick(ticks: number): void {
    const { game, sam } = this;
    if (sam.isUnderConstruction()) return;
    if (sam.isInCooldown()) {
      const [oldestLaunch] = sam.missileTimerQueue();
      if (ticks - oldestLaunch >= game.config().SAMCooldown()) sam.reloadMissile();
      // This also follows a reload, so the launcher can fire in the next tick at the earliest.
      return;
    }
    // Hundreds of launchers run this cheap check in every tick, usually without a bomb in the air.
    if (targetTypes.every((type) => game.unitCount(type) === 0)) return;

    const warheads = this.warheadsInbound();
    if (warheads.length > 0) {
      // One launch covers all the warheads, whether there are two or twenty.
      sam.launch();
      this.destroyWarheads(warheads);
      return;
    }
    const target = this.targetingSystem.getSingleTarget(ticks);
    if (target === null) return;
    verboseLog("Target acquired");
    sam.launch();
    // The mark is set before the missile is built. `SAMMissileExecution` clears it if the flight
    // is called off.
    target.unit.setTargetedBySAM(true);
    game.addExecution(new SAMMissileExecution(sam, target.unit, target.tile));
  }

  isActive(): boolean {
    return this.sam.isActive();
  }

  private warheadsInbound(): Unit[] {
    const { game, sam } = this;
    const owner = sam.owner();
    // A warhead 300 tiles away counts if it is aimed at a tile 30 from the launcher, but one
    // overhead that is aimed 60 away doesn't. Those of the owner and of friendly players are left
    // out.
    return game
      .nearbyUnits(sam.tile(), MIRV_WARHEAD_SEARCH_RADIUS, UnitType.MIRVWarhead, ({ unit }) => {
        const target = unit.targetTile();
        return (
          target !== undefined &&
          game.manhattanDist(target, sam.tile()) < MIRV_WARHEAD_PROTECTION_RADIUS &&
          unit.owner() !== owner &&
          !owner.isFriendly(unit.owner())
        );
      })
      .map(({ unit }) => unit);
  }

  /**
   * The list must not be empty, since the message and the statistics are written for any count.
   */
  private destroyWarheads(warheads: readonly Unit[]): void {
    const { game } = this;
    const owner = this.sam.owner();
    const count = warheads.length;
    game.displayMessage(
      "events_display.mirv_warheads_intercepted",
      MessageType.SAM_HIT,
      owner.id(),
      undefined,
      { count },
    );
    for (const warhead of warheads) warhead.delete(false);
    game.stats().bombIntercept(owner, UnitType.MIRVWarhead, count);
  }
}
