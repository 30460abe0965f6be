/*
 * Finds the silo for the bomb being aimed and draws its predicted flight. Ticks send throttled
 * requests to the simulation, whose answers arrive later and leave only a silo tile behind.
 * Rendering combines that tile with the current target and plans a new path only when an input or
 * the game tick has changed. The aim follows the pointer only after init has run.
 */
import type { TileRef } from "../../../../protocol/match/terrain";
import { SwapRocketDirectionEvent } from "../../../session/events/inputEvents";
import type { MatchContext } from "../../../session/MatchContext";
import { isAimedBomb } from "../../../session/UiState";
import type { PlayerView } from "../../../session/view/PlayerView";
import type { Layer } from "../../Layer";
import { drawTrajectory } from "./drawTrajectory";
import { PlacementAim } from "./PlacementAim";
import { planTrajectory, type Trajectory } from "./planTrajectory";

const QUERY_INTERVAL_MS = 50;
/** Older answers are requested again, because silos can be lost or have reloaded. */
const MAX_AGE_MS = 1000;

/** Shows the trajectory of a bomb while the player aims it. */
export class NukeTrajectoryPreviewLayer implements Layer {
  private readonly aim: PlacementAim;
  /** The tile of the silo that would launch the bomb. */
  private cachedSpawnTile: TileRef | null = null;
  /** The bomb and the target of the last request. Empty when a new request is needed. */
  private lastQuery = "";
  private lastQueryAt = 0;
  private trajectory: Trajectory | null = null;
  private trajectoryKey = "";

  constructor(private readonly match: MatchContext) {
    this.aim = new PlacementAim(match);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    this.aim.init();
    const { eventBus, signal } = this.match;
    eventBus.on(SwapRocketDirectionEvent, this.onSwapDirection, signal);
  }

  private readonly onSwapDirection = (): void => {
    // Makes the next tick that is at least 50 ms after the last request ask again, even for the
    // same target.
    this.lastQuery = "";
  };

  tick(): void {
    const { game, uiState } = this.match;
    const type = uiState.ghostStructure;
    const me = game.myPlayer();
    const target = this.aim.tile();
    // Forgetting the silo keeps an old answer from being drawn when the player starts to aim
    // again.
    if (!isAimedBomb(type) || !me || target === null) {
      this.cachedSpawnTile = null;
      this.lastQuery = "";
      return;
    }
    if (this.hasLaunched(me)) this.lastQuery = "";
    const now = performance.now();
    const age = now - this.lastQueryAt;
    const query = `${type} ${target}`;
    // A new target is requested after 50 ms, an unchanged one after 1000 ms. A skipped target
    // isn't stored in lastQuery, so a later tick still asks for it.
    if (age < QUERY_INTERVAL_MS || (query === this.lastQuery && age < MAX_AGE_MS)) return;
    this.lastQuery = query;
    this.lastQueryAt = now;
    void me.buildables(target, [type]).then((buildables) => {
      // The player may have moved on while the simulation worked, and an answer for another bomb
      // or target must not replace the silo.
      if (query !== this.lastQuery) return;
      // Tile 0 is valid, so a missing silo is recognised by `false` and not by a falsy value.
      const silo = buildables.find((buildable) => buildable.type === type)?.canBuild ?? false;
      this.cachedSpawnTile = silo === false ? null : silo;
    });
  }

  /** After a launch, the silo of the last answer is no longer ready. */
  private hasLaunched(me: PlayerView): boolean {
    return this.match.game
      .pendingUnitRenderRecords()
      .some(
        ({ becameActive, ownerID, unitType }) =>
          becameActive && ownerID === me.smallID() && isAimedBomb(unitType),
      );
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { game, uiState } = this.match;
    const type = uiState.ghostStructure;
    // After the target moves, this is still the silo of the previous answer, so the line keeps
    // following the pointer between requests.
    const silo = this.cachedSpawnTile;
    if (!isAimedBomb(type) || silo === null) return;
    const me = game.myPlayer();
    const target = this.aim.tile();
    if (!me || target === null) return;
    const directionUp = uiState.rocketDirectionUp;
    // The tick is part of the key because launchers and alliances can change with it. Frames
    // within one tick reuse the path.
    const key = [type, silo, target, directionUp, game.ticks()].join();
    if (!this.trajectory || key !== this.trajectoryKey) {
      this.trajectoryKey = key;
      this.trajectory = planTrajectory(game, me, { type, silo, target, directionUp });
    }
    drawTrajectory(context, game, this.trajectory);
  }
}
