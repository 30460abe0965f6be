import type { TileRef } from "../../../../protocol/match/terrain";
import type { BuildableUnit } from "../../../../protocol/match/workerMessages";
import { GameType, UnitType } from "../../../../protocol/vocabulary";
import { buildOrUpgrade } from "../../../session/buildOrUpgrade";
import type { MatchContext } from "../../../session/MatchContext";
import { isAimedBomb, isTouchLayout, setGhostStructure } from "../../../session/UiState";
import type { PlayerView } from "../../../session/view/PlayerView";
import type { UnitView } from "../../../session/view/UnitView";
import { bombVictims } from "./bombVictims";
import { type PlacementAim, type ScreenPoint, tileFor } from "./PlacementAim";

/** What the player is about to place, with the simulation's last answer. */
export interface Ghost {
  readonly type: UnitType;
  readonly owner: PlayerView;
  cost: bigint;
  /** Whether it can be placed where the player aims. */
  isReady: boolean;
  /** Whether the simulation has answered that it can't be placed there. */
  isRefused: boolean;
  /** The player's structure that would be upgraded instead. */
  upgrade: UnitView | null;
  /** The level that the structure would have. */
  level: number;
  /** Whether the bomb would end an alliance. */
  breaksAlliance: boolean;
}

const QUERY_INTERVAL_MS = 50;

/** Asks the simulation whether the ghost can be placed, and sends the order to build it. */
export class BuildGhost {
  current: Ghost | null = null;
  private lastGhostQueryAt = 0;

  constructor(
    private readonly match: MatchContext,
    private readonly aim: PlacementAim,
  ) {}

  /** Called before each frame, to follow the player's choice. */
  update(): void {
    const { game, uiState } = this.match;
    const type = uiState.ghostStructure;
    if (this.current && this.current.type !== type) this.clear();
    const owner = game.myPlayer();
    if (type === null || !owner) return;
    this.current ??= {
      type,
      owner,
      cost: 0n,
      isReady: false,
      isRefused: false,
      upgrade: null,
      level: 1,
      breaksAlliance: false,
    };
    const now = performance.now();
    if (now - this.lastGhostQueryAt < QUERY_INTERVAL_MS) return;
    this.lastGhostQueryAt = now;
    void this.query(this.current);
  }

  clear(): void {
    this.current = null;
    this.showRailroads(undefined);
  }

  private async query(ghost: Ghost): Promise<void> {
    const tile = tileFor(ghost.type, this.match, this.aim.point());
    const breaksAlliance = tile !== null && this.breaksAlliance(ghost, tile);
    const buildable = await this.ask(ghost, tile ?? undefined);
    if (this.current !== ghost) return;
    ghost.breaksAlliance = breaksAlliance;
    this.applyAnswer(ghost, buildable);
  }

  private async ask({ type, owner }: Ghost, tile?: TileRef): Promise<BuildableUnit | undefined> {
    const buildables = await owner.buildables(tile, [type]);
    return buildables.find((buildable) => buildable.type === type);
  }

  private applyAnswer(ghost: Ghost, buildable: BuildableUnit | undefined): void {
    // 0 is a valid tile and a valid unit id, so these are compared with `false`.
    const upgradeId = buildable?.canUpgrade ?? false;
    const upgrade = upgradeId === false ? undefined : this.match.game.unit(upgradeId);
    ghost.cost = buildable?.cost ?? 0n;
    ghost.isReady = upgradeId !== false || (buildable?.canBuild ?? false) !== false;
    ghost.isRefused = !ghost.isReady;
    ghost.upgrade = upgrade?.ownerID() === ghost.owner.smallID() ? upgrade : null;
    ghost.level = upgrade ? upgrade.level() + 1 : 1;
    if (upgradeId !== false && !upgrade && ghost.type === UnitType.SAMLauncher) {
      console.error("Failed to find existing SAMLauncher for upgrade");
    }
    this.showRailroads(ghost.isReady && upgradeId === false ? buildable : undefined);
  }

  /** Shows the railroads that the structure would get, and those that it would stand on. */
  private showRailroads(buildable: BuildableUnit | undefined): void {
    const { uiState } = this.match;
    uiState.overlappingRailroads = buildable?.overlappingRailroads ?? [];
    uiState.ghostRailPaths = buildable?.ghostRailPaths ?? [];
  }

  /** A hit on a disconnected ally ends no alliance. */
  private breaksAlliance({ type, owner }: Ghost, target: TileRef): boolean {
    if (!isAimedBomb(type)) return false;
    const allies = owner.allies().filter((ally) => !ally.isDisconnected());
    if (allies.length === 0) return false;
    const victims = bombVictims(this.match.game, type, target);
    return allies.some((ally) => victims.has(ally.smallID()));
  }

  /** Called when the player places the ghost at a point of the page. */
  async confirm(point: ScreenPoint): Promise<void> {
    this.update();
    const ghost = this.current;
    if (!ghost || this.isRefusedByPause()) return;
    // The last answer may be for another tile.
    if (!ghost.isReady) await this.query(ghost);
    if (ghost.isReady && ghost === this.current) await this.place(ghost, point);
  }

  /** A paused single-player match accepts no orders. A server keeps them until the pause ends. */
  private isRefusedByPause(): boolean {
    const { game } = this.match;
    return game.isPaused() && game.config().gameConfig().gameType === GameType.Singleplayer;
  }

  private async place(ghost: Ghost, point: ScreenPoint): Promise<void> {
    const { eventBus, uiState } = this.match;
    const { type } = ghost;
    const tile = tileFor(type, this.match, point);
    if (tile === null) return;
    const buildable = await this.ask(ghost, tile);
    if (buildable) buildOrUpgrade(this.match, buildable, tile);
    // Meanwhile the player may have chosen something else.
    if (this.current !== ghost) return;
    // Keeps the ghost for another bomb, and on touch screens, where it can't be chosen by a key.
    if (isAimedBomb(type) ? (buildable?.canBuild ?? false) !== false : isTouchLayout()) {
      this.applyAnswer(ghost, buildable);
    } else {
      this.clear();
      setGhostStructure(uiState, eventBus, null);
    }
  }
}
