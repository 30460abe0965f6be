import type { TileRef } from "../../protocol/match/terrain";
import type { Cell } from "../../simulation/board/Cell";
import type { Layer } from "../render/Layer";
import { isGameStartingModalShown } from "../session/joining/gameStartingModal";
import type { MatchContext } from "../session/MatchContext";
import { setGhostStructure } from "../session/UiState";
import { findClearPlace, isClear } from "./clearPlace";
import type { TutorialHighlight } from "./coach/TutorialStepController";
import { TUTORIAL_OPPONENT_CLIENT_ID } from "./tutorialMatch";
import {
  findMiddleTile,
  findPlayerTile,
  findSeaTile,
  findTutorialSpawnTile,
} from "./tutorialTiles";

/** Provides the current step of the tutorial. */
export interface TutorialGuide {
  snapshot(): { highlight: TutorialHighlight; hintVisible: boolean };
}

const RADIUS = 6;
/** Below this scale, the ring is easy to miss and the land in it is hard to hit. */
const MIN_SCALE = 2;
const GOOD_SCALE = 4;
/** How far panels must be from the highlighted place, in pixels. */
const CLEARANCE = 32;

/** Draws a pulsing ring on the map around the target of the current step. */
export class TutorialHighlightLayer implements Layer {
  private readonly prefersStillness = matchMedia("(prefers-reduced-motion: reduce)");
  /** The result of the last search, which may scan the whole map and so runs only once per tick. */
  private found: { tick: number; kind: TutorialHighlight["kind"]; tile: TileRef | null } | null =
    null;

  /** The target that the camera has shown last. */
  private shownKind: TutorialHighlight["kind"] = "none";
  private hadHint = false;

  constructor(
    private readonly match: MatchContext,
    private readonly guide: TutorialGuide,
  ) {}

  shouldTransform(): boolean {
    return true;
  }

  /** Moves the camera to each new target, and again when the hint appears. */
  tick(): void {
    // This window covers the map, so there is no free place for the target yet.
    if (isGameStartingModalShown()) return;
    const { highlight, hintVisible } = this.guide.snapshot();
    const isNew = highlight.kind !== this.shownKind;
    const isHintNew = hintVisible && !this.hadHint;
    this.hadHint = hintVisible;
    const tile = isNew || isHintNew ? this.tileFor(highlight) : null;
    if (tile === null) return;
    this.shownKind = highlight.kind;
    const { game, uiState, eventBus } = this.match;
    // On touch screens, the last building stays selected, and the next tap would build it.
    if (isNew && uiState.ghostStructure !== null) setGhostStructure(uiState, eventBus, null);
    this.show(game.cell(tile));
  }

  private show({ x, y }: Cell): void {
    const { transformHandler } = this.match;
    const isNear = transformHandler.scale >= MIN_SCALE;
    if (isNear && isClear(transformHandler.worldToScreenCoordinates({ x, y }), CLEARANCE)) return;
    const place = findClearPlace(CLEARANCE);
    transformHandler.lookAt(
      {
        x: x - (place.x - innerWidth / 2) / GOOD_SCALE,
        y: y - (place.y - innerHeight / 2) / GOOD_SCALE,
      },
      GOOD_SCALE,
    );
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { game, transformHandler } = this.match;
    const tile = this.tileFor(this.guide.snapshot().highlight);
    if (tile === null) return;
    const pulse = Math.abs(Math.sin(Date.now() / 400));
    const opacity = this.prefersStillness.matches ? 1 : 0.65 + 0.35 * pulse;
    const lineWidth = 2 / Math.max(transformHandler.scale, 0.5);
    context.save();
    context.beginPath();
    context.arc(
      game.x(tile) - game.width() / 2,
      game.y(tile) - game.height() / 2,
      RADIUS,
      0,
      2 * Math.PI,
    );
    // The white background makes the thin blue ring visible on land and sea.
    context.fillStyle = context.strokeStyle = `rgba(255, 255, 255, ${opacity / 2})`;
    context.fill();
    context.lineWidth = 4 * lineWidth;
    context.stroke();
    context.strokeStyle = `rgba(56, 189, 248, ${opacity})`;
    context.lineWidth = lineWidth;
    context.stroke();
    context.restore();
  }

  private tileFor({ kind }: TutorialHighlight): TileRef | null {
    const tick = this.match.game.ticks();
    if (this.found?.tick !== tick || this.found.kind !== kind) {
      this.found = { tick, kind, tile: this.findTile(kind) };
    }
    return this.found.tile;
  }

  private findTile(kind: TutorialHighlight["kind"]): TileRef | null {
    const { game } = this.match;
    if (kind === "spawn") return findTutorialSpawnTile(game);
    if (kind !== "opponent" && kind !== "coastal") return null;
    const opponent = game.playerByClientID(TUTORIAL_OPPONENT_CLIENT_ID);
    if (!opponent) return null;
    if (kind === "coastal") {
      // The first tile at any water could be at a lake, which boats can't reach.
      return findSeaTile(game, opponent) ?? findPlayerTile(game, opponent, true);
    }
    // In the middle of the opponent's land, a click anywhere in the ring hits the opponent.
    return findMiddleTile(game, opponent) ?? findPlayerTile(game, opponent, false);
  }
}
