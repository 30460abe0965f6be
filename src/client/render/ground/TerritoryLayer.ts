/*
 * Keeps a picture of who owns each tile and draws it over the map. tick() collects work: changed
 * tiles go into a queue, while a change of relations or of the focused player repaints whole
 * borders past the queue. renderLayer() works in small portions: one step of a full repaint, then
 * a share of the queue and some rows of animated colours under a common time limit, then a copy of
 * the visible part. Painting goes through the painter, which shares the set of tiles with unknown
 * owners with this class.
 */
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType } from "../../../protocol/vocabulary";
import type { Theme } from "../../session/colors/Theme";
import { isMobileLayout } from "../../session/device/deviceProfile";
import { AlternateViewEvent, MouseOverEvent } from "../../session/events/inputEvents";
import type { MatchContext } from "../../session/MatchContext";
import {
  animatedPaletteSmallIDs,
  animationIntervalMs,
  animationScale,
  type RenderQualityLevel,
  renderQualityLevel,
} from "../../session/quality/renderQuality";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { Layer } from "../Layer";
import { LayerProfiler } from "../LayerProfiler";
import { inBands } from "./inBands";
import { SpawnHighlight } from "./SpawnHighlight";
import { TerritoryPainter } from "./TerritoryPainter";
import { TileQueue } from "./TileQueue";
import { takeSteps } from "./takeSteps";

/**
 * The least time between two refreshes. At 60 frames per second each frame refreshes, at 144 every
 * second one.
 */
const REFRESH_MS = 10;
/** Changed tiles are painted little by little over this time, so that borders move smoothly. */
const PAINT_DELAY_MS = 160;
/** The time limit of a refresh. Tiles that are left wait for the next one. */
const MAX_REFRESH_MS = 10;
/**
 * After the spawn phase, a refresh paints at least the queue's length divided by this number,
 * even beyond its time limit. Otherwise the queue could grow without end.
 */
const MIN_SHARE_DIVISOR = 10;
const TILES_PER_TIME_CHECK = 64;
/** How many tiles of unknown owners are painted again in each tick. */
const UNKNOWN_OWNER_RETRIES = 300;
/** The spawn highlight is updated in every tick but each fifth. */
const HIGHLIGHT_SKIP_INTERVAL = 5;

/** In tiles. `right` and `bottom` are the last column and row inside the rectangle. */
interface Rectangle {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** Draws the land of the players. */
export class TerritoryLayer implements Layer {
  private readonly game: GameView;
  private readonly theme: Theme;
  private readonly queue: TileQueue;
  /**
   * Filled by the painter. These tiles are tried again in each tick, because an owner can become
   * known without a change of the tile.
   */
  private readonly unknownOwnerTiles = new Set<TileRef>();
  private readonly readRecords;
  private readonly painter: TerritoryPainter;
  /** Paints all tiles again, one step in each frame. */
  private repainting: Iterator<void> | null = null;
  /** Paints the land of players with animated colours, one visible row in each step. */
  private recoloring: Iterator<void> | null = null;
  private spawnHighlight: SpawnHighlight | null = null;
  private alternativeView = false;
  private lastRefresh = 0;
  private lastAnimRefresh = 0;
  private lastFocusedPlayer: PlayerView | null = null;

  constructor(private readonly match: MatchContext) {
    this.game = match.game;
    this.theme = this.game.config().theme();
    this.queue = new TileQueue(this.game.width() * this.game.height());
    this.readRecords = this.game.records.createReader();
    this.painter = new TerritoryPainter(this.game, this.theme, this.unknownOwnerTiles);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(MouseOverEvent, this.onMouseOver, signal);
    eventBus.on(AlternateViewEvent, this.onAlternateView, signal);
    this.renewSpawnHighlight();
  }

  /**
   * Starts again on a new canvas. A repaint that is still running is dropped, since the new one
   * includes its tiles.
   */
  redraw(): void {
    console.log("redrew territory layer");
    this.painter.renewCanvas();
    this.renewSpawnHighlight();
    this.repainting = this.paintAll();
  }

  private paintAll(): Generator<void> {
    return inBands(this.game, (tile) => this.painter.paint(tile));
  }

  private renewSpawnHighlight(): void {
    const { game, theme } = this;
    this.spawnHighlight = game.inSpawnPhase() ? new SpawnHighlight(game, theme) : null;
  }

  // Ticks.

  tick(): void {
    if (!this.game.inSpawnPhase()) this.spawnHighlight = null;
    else if (this.game.ticks() % HIGHLIGHT_SKIP_INTERVAL !== 0) this.spawnHighlight?.update();
    this.retryUnknownOwnerTiles();
    for (const tile of this.game.drainRenderUpdatedTiles()) this.enqueue(tile);
    this.enqueueBordersNearDefensePosts();
    this.redrawChangedRelations();
    const focused = this.game.focusedPlayer();
    // This must stay the last part of the tick: whatever follows is skipped while the focus
    // remains the same.
    if (focused === this.lastFocusedPlayer) return;
    void this.redrawBorder(this.lastFocusedPlayer);
    void this.redrawBorder(focused);
    this.lastFocusedPlayer = focused;
  }

  private enqueue(tile: TileRef): void {
    this.queue.push(tile, this.game.ticks());
  }

  private retryUnknownOwnerTiles(): void {
    let left = UNKNOWN_OWNER_RETRIES;
    for (const tile of this.unknownOwnerTiles) {
      // The limit also guards the loop itself. If painting removes a tile from the set and adds it
      // again, the loop meets it once more, and might not end without a count.
      if (left-- === 0) return;
      this.painter.paint(tile);
    }
  }

  /** Borders near a defense post look different as long as it protects them. */
  private enqueueBordersNearDefensePosts(): void {
    const { game } = this;
    const range = game.config().defensePostRange();
    for (const record of game.pendingUnitRenderRecords()) {
      if (record.unitType !== UnitType.DefensePost || record.underConstruction) continue;
      for (const tile of game.circleSearch(record.latestTile, range)) {
        const owner = game.ownerID(tile);
        // When a post changes hands, the borders of its former owner change their look too, so
        // both owners count.
        const isTheirs = owner === record.ownerID || owner === record.lastOwnerID;
        if (isTheirs && game.isBorder(tile)) this.enqueue(tile);
      }
    }
  }

  /** The colours of borders show alliances and embargoes between neighbours. */
  private redrawChangedRelations(): void {
    const { ticks, fellBehind } = this.readRecords();
    if (fellBehind) {
      this.repainting = this.paintAll();
      return;
    }
    const changed = new Set<number>();
    const myID = this.game.myPlayer()?.smallID();
    for (const { updates } of ticks) {
      for (const { traitorID, betrayedID } of updates[GameUpdateType.BrokeAlliance]) {
        changed.add(traitorID).add(betrayedID);
      }
      for (const { player1ID, player2ID } of updates[GameUpdateType.AllianceExpired]) {
        changed.add(player1ID).add(player2ID);
      }
      for (const { request, accepted } of updates[GameUpdateType.AllianceRequestReply]) {
        if (accepted) changed.add(request.requestorID).add(request.recipientID);
      }
      for (const { playerID, embargoedID } of updates[GameUpdateType.EmbargoEvent]) {
        // An embargo between two other players changes nothing for this page's player. Without
        // such a player, `myID` is undefined and no embargo matches.
        if (playerID === myID || embargoedID === myID) changed.add(playerID).add(embargoedID);
      }
    }
    for (const smallID of changed) void this.redrawBorder(this.game.playerOrNull(smallID));
  }

  /**
   * Paints the border of a player directly, without the delay of the queue. The tiles arrive after
   * a wait in which some may have changed hands, hence paintIfOwned(). Failures end here, so
   * callers can ignore the promise.
   */
  private async redrawBorder(player: PlayerView | null): Promise<void> {
    if (!player) return;
    try {
      const { borderTiles } = await player.borderTiles();
      for (const tile of borderTiles) this.painter.paintIfOwned(tile);
    } catch {
      // The border tiles are painted when they next change.
    }
  }

  // Drawing.

  renderLayer(context: CanvasRenderingContext2D): void {
    // Comes before the refresh, so that the tiles of this step can be copied in the same frame.
    if (this.repainting?.next().done) this.repainting = null;
    const now = Date.now();
    const quality = renderQualityLevel({ pendingTurns: this.game.pendingTurns() });
    const isMobile = isMobileLayout();
    // A running pass is finished before the next one starts. Starting over at each interval could
    // keep the lower rows from ever being reached.
    if (
      !this.recoloring &&
      quality !== "minimal" &&
      now > this.lastAnimRefresh + animationIntervalMs(quality, { isMobile })
    ) {
      this.lastAnimRefresh = now;
      this.recoloring = this.refreshAnimatedPalettes(now, quality, isMobile);
    }
    if (now > this.lastRefresh + REFRESH_MS) {
      // After 16 ms, a refresh may paint 16/160 of the queue. After a long pause, and in the first
      // frame, the cap limits this to the whole queue.
      const elapsed = Math.min(now - this.lastRefresh, PAINT_DELAY_MS);
      this.lastRefresh = now;
      this.refresh(elapsed);
    }
    const start = LayerProfiler.start();
    this.painter.drawTo(context);
    LayerProfiler.end("TerritoryLayer:drawCanvas", start);
    // The highlight is dropped in a tick. Frames between the end of the spawn phase and that tick
    // would still draw it without this check.
    if (!this.game.inSpawnPhase()) return;
    const highlightStart = LayerProfiler.start();
    this.spawnHighlight?.drawTo(context);
    LayerProfiler.end("TerritoryLayer:drawHighlightCanvas", highlightStart);
  }

  private refresh(elapsed: number): void {
    const start = LayerProfiler.start();
    // One time limit for both: the queue comes first, and the animated colours get what is left of
    // the 10 ms.
    const end = performance.now() + MAX_REFRESH_MS;
    this.renderTerritory(elapsed, end);
    this.recoloring = takeSteps(this.recoloring, end);
    LayerProfiler.end("TerritoryLayer:renderTerritory", start);
    const copyStart = LayerProfiler.start();
    const { left, top, right, bottom } = this.visibleTiles();
    this.painter.copy(left, top, right, bottom);
    LayerProfiler.end("TerritoryLayer:putImageData", copyStart);
  }

  /**
   * With 1000 tiles waiting and 40 ms elapsed, up to 250 tiles are painted. The first 100 ignore
   * the clock, so it is first read at i = 128, the next multiple of 64. After 16 ms both bounds
   * are 100, and the clock is not read at all. In the spawn phase the whole queue may be painted
   * at once, but the time limit holds from the start.
   */
  private renderTerritory(elapsed: number, end: number): void {
    const { queue } = this;
    // Read once, because pop() shrinks the queue. If the queue is empty, `maxTiles` is 0 and
    // nothing is popped.
    const { size } = queue;
    const isSpawning = this.game.inSpawnPhase();
    const maxTiles = isSpawning ? size : (size * elapsed) / PAINT_DELAY_MS;
    const minTiles = isSpawning ? 0 : size / MIN_SHARE_DIVISOR;
    for (let i = 0; i < maxTiles; i++) {
      if (i >= minTiles && i % TILES_PER_TIME_CHECK === 0 && performance.now() > end) return;
      this.painter.paintAround(queue.pop());
    }
  }

  private visibleTiles(): Rectangle {
    const [topLeft, bottomRight] = this.match.transformHandler.screenBoundingRect();
    // The screen can reach beyond the map. If it lies wholly beside it, the rectangle is empty and
    // loops over it do nothing: a left side of 2100 on a map 2000 tiles wide meets a right side of
    // 1999.
    return {
      left: Math.max(0, topLeft.x),
      top: Math.max(0, topLeft.y),
      right: Math.min(this.game.width() - 1, bottomRight.x),
      bottom: Math.min(this.game.height() - 1, bottomRight.y),
    };
  }

  private *refreshAnimatedPalettes(
    now: number,
    quality: RenderQualityLevel,
    isMobile: boolean,
  ): Generator<void> {
    const { game } = this;
    const players = game.playerViews();
    const animated = animatedPaletteSmallIDs(
      players.map((player) => ({
        smallID: player.smallID(),
        tilesOwned: player.numTilesOwned(),
        hasAnimatedPalette: player.hasAnimatedPalette(),
      })),
      { inSpawnPhase: game.inSpawnPhase(), qualityMode: quality },
    );
    if (animated.length === 0) return;
    const isAnimated: boolean[] = [];
    for (const smallID of animated) {
      isAnimated[smallID] = true;
      // The colours of all these players change before the first row is painted, so the rows of
      // one pass match each other.
      game.playerOrNull(smallID)?.updateAnimatedColors(now, animationScale(quality, { isMobile }));
    }
    // Taken once for the whole pass. If the camera moves meanwhile, rows that come into view wait
    // for the next pass.
    const { left, top, right, bottom } = this.visibleTiles();
    for (let y = top; y <= bottom; y++) {
      const row = y * game.width();
      for (let tile = row + left; tile <= row + right; tile++) {
        if (isAnimated[game.ownerID(tile)]) this.painter.paintIfOwned(tile);
      }
      yield;
    }
  }

  // The alternate view.

  private readonly onAlternateView = ({ alternateView }: AlternateViewEvent): void => {
    this.alternativeView = alternateView;
    this.painter.show(alternateView);
  };

  /** Highlights the border of the player whose land is under the pointer. */
  private readonly onMouseOver = ({ x, y }: MouseOverEvent): void => {
    if (!this.alternativeView) return;
    const { game, painter } = this;
    const cell = this.match.transformHandler.screenToWorldCoordinates(x, y);
    if (!game.isValidCoord(cell.x, cell.y)) return;
    const territory = game.playerOrNull(game.ownerID(game.ref(cell.x, cell.y)));
    const previous = painter.highlighted;
    // Without this check, each move of the pointer within a player's land would paint the border
    // again.
    if (territory === previous) return;
    painter.highlighted = territory;
    void this.redrawBorder(previous);
    void this.redrawBorder(territory);
  };
}
