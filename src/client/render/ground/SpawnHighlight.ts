/*
 * Paints the markings of the spawn phase on a canvas of one pixel per tile, which drawTo() lays
 * over the map. update() wipes that canvas and paints it anew in a fixed order: the team's area,
 * the pulsing rings, then the discs of the other humans, which therefore cover the middle of a
 * teammate's ring. It also moves the pulse on, so the rate of its calls sets the speed. The
 * methods whose names begin with "add" extend the current path, which their callers must begin and
 * fill.
 */
import { PlayerType, type Team, TeamName } from "../../../protocol/vocabulary";
import type { Color } from "../../session/colors/Color";
import type { Theme } from "../../session/colors/Theme";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import { MapCanvas } from "./MapCanvas";

const SPAWN_RADIUS = 9;
const AREA_OPACITY = 0.22;
const TEAM_OPACITY = 0.5;

interface Ring {
  readonly inner: number;
  readonly outer: number;
}

const ownRing: Ring = { inner: 8, outer: 24 };
const teammateRing: Ring = { inner: 5, outer: 14 };

/** Shows where all human players spawn, during the spawn phase. */
export class SpawnHighlight {
  private readonly map: MapCanvas;
  /**
   * The phase of the pulse in radians. It grows by 0.5 in each update that has a ring to draw, so
   * a full pulse takes 2π / 0.5, about 12.6 updates.
   */
  private borderAnimTime = 0;

  constructor(
    private readonly game: GameView,
    private readonly theme: Theme,
  ) {
    this.map = new MapCanvas(game.width(), game.height());
  }

  drawTo(context: CanvasRenderingContext2D): void {
    this.map.drawTo(context);
  }

  update(): void {
    const { context } = this.map;
    // The area and the rings are partly transparent. Without clearing, they would add up to solid
    // colours after a few updates.
    context.clearRect(0, 0, this.game.width(), this.game.height());
    this.drawTeamSpawnArea();
    this.drawTeamRings();
    this.drawOtherHumans();
  }

  private drawTeamSpawnArea(): void {
    const { game } = this;
    const team = game.myPlayer()?.team() ?? null;
    const area = game.teamSpawnArea(team);
    if (team === null || !area || game.config().isRandomSpawn()) return;
    const { context } = this.map;
    context.beginPath();
    for (let row = area.y; row < area.y + area.height; row++) {
      this.addFreeTiles(row, area.x, area.x + area.width - 1, true);
    }
    context.fillStyle = this.theme.teamColor(team).alpha(AREA_OPACITY).toRgbString();
    context.fill();
  }

  /** Draws pulsing rings around this page's player and the teammates. */
  private drawTeamRings(): void {
    const { game, theme } = this;
    const focused = game.focusedPlayer();
    if (!focused?.nameLocation()) return;
    this.borderAnimTime += 0.5;
    // Moves the sine from the range -1 to 1 into 0 to 1, so the ring grows from nothing to its
    // full width.
    const pulse = 0.5 + 0.5 * Math.sin(this.borderAnimTime);
    const self = theme.spawnHighlightSelfColor();
    this.drawBreathingRing(focused, ownRing, pulse, self, this.namedTeamColor(focused) ?? self);

    const me = game.myPlayer();
    if (!me || me.team() === null) return;
    for (const player of game.playerViews()) {
      if (player === focused || player.type() !== PlayerType.Human) continue;
      if (!player.isOnSameTeam(me)) continue;
      const color = this.namedTeamColor(player) ?? theme.spawnHighlightTeamColor();
      this.drawBreathingRing(player, teammateRing, pulse, color, color);
    }
  }

  private namedTeamColor(player: PlayerView): Color | undefined {
    const team = player.team();
    return isNamedTeam(team) ? this.theme.teamColor(team).alpha(TEAM_OPACITY) : undefined;
  }

  /**
   * Paints a still halo and a pulsing ring on top of it. For `ownRing`, the halo is transparent at
   * radius 8, strongest from 8.16 to 9.6, and fades out at 24. With a pulse of 0.5, the ring on
   * top reaches from 8 to 16.
   */
  private drawBreathingRing(
    player: PlayerView,
    { inner, outer }: Ring,
    pulse: number,
    outerColor: Color,
    innerColor: Color,
  ): void {
    const place = player.nameLocation();
    if (!place) return;
    const { x, y } = place;
    const { context } = this.map;
    const halo = context.createRadialGradient(x, y, inner, x, y, outer);
    halo.addColorStop(0, outerColor.alpha(0).toRgbString());
    halo.addColorStop(0.01, outerColor.toRgbString());
    halo.addColorStop(0.1, outerColor.toRgbString());
    halo.addColorStop(1, outerColor.alpha(0).toRgbString());
    this.fillRing(x, y, inner, outer, halo);

    // A plain colour: with a gradient, Chromium paints a black disc when the ring is very thin.
    this.fillRing(x, y, inner, inner + (outer - inner) * pulse, innerColor.toRgbString());
  }

  private fillRing(
    x: number,
    y: number,
    inner: number,
    outer: number,
    fill: string | CanvasGradient,
  ): void {
    const { context } = this.map;
    context.beginPath();
    context.arc(x, y, outer, 0, 2 * Math.PI);
    // Runs against the direction of the outer arc, so that the windings cancel out and the inside
    // stays empty. In the same direction, the whole disc would be filled.
    context.arc(x, y, inner, 0, 2 * Math.PI, true);
    context.fillStyle = fill;
    context.fill();
  }

  private drawOtherHumans(): void {
    const { game } = this;
    const { context } = this.map;
    for (const player of game.playerViews()) {
      if (player === game.focusedPlayer() || player.type() !== PlayerType.Human) continue;
      const place = player.nameLocation();
      // Players who have chosen no place yet are reported at (0, 0).
      if (!place || (place.x === 0 && place.y === 0)) continue;
      context.beginPath();
      this.addDisc(place.x, place.y);
      context.fillStyle = this.spotColor(player).alpha(1).toRgbString();
      context.fill();
    }
  }

  /**
   * The order matters: the colour of a named team wins over friendship, so opponents in such a
   * team show their own team's colour. If this page's player has no team, all others get the same
   * colour.
   */
  private spotColor(player: PlayerView): Color {
    const { theme } = this;
    const me = this.game.myPlayer();
    if (!me || me === player || me.team() === null) return theme.spawnHighlightColor();
    const team = player.team();
    if (isNamedTeam(team)) return theme.teamColor(team);
    return me.isFriendly(player) ? theme.spawnHighlightTeamColor() : theme.spawnHighlightColor();
  }

  /** Adds a disc to the path. Its centre is the upper left corner of the tile. */
  private addDisc(x: number, y: number): void {
    for (let dy = -SPAWN_RADIUS; dy < SPAWN_RADIUS; dy++) {
      // Half the width of the disc at the middle of the row. For dy = -9 it is √(81 - 72.25),
      // about 2.96, so the row covers x - 3 to x + 2, six tiles. For dy = 0 it covers x - 9 to x +
      // 8. Both sides of the centre are equally wide.
      const half = Math.sqrt(SPAWN_RADIUS ** 2 - (dy + 0.5) ** 2);
      this.addFreeTiles(y + dy, x - Math.floor(half + 0.5), x + Math.floor(half - 0.5), false);
    }
  }

  /** Adds the tiles of a row without an owner to the path, adjacent tiles as one rectangle. */
  private addFreeTiles(row: number, left: number, right: number, landOnly: boolean): void {
    const { game } = this;
    if (row < 0 || row >= game.height()) return;
    const last = Math.min(right, game.width() - 1);
    const firstTile = game.ref(0, row);
    let start = -1;
    // Goes one column past `last`, where `isFree` is false, to close a run that reaches the end.
    // The check of x comes first in `isFree`, so no tile beyond the row is looked up.
    for (let x = Math.max(0, left); x <= last + 1; x++) {
      const tile = firstTile + x;
      const isFree = x <= last && !game.hasOwner(tile) && !(landOnly && game.isWater(tile));
      if (isFree && start < 0) start = x;
      else if (!isFree && start >= 0) {
        this.map.context.rect(start, row, x - start, 1);
        start = -1;
      }
    }
  }
}

function isNamedTeam(team: Team | null): team is Team {
  return team !== null && Object.values<string>(TeamName).includes(team);
}
