/*
 * Answers map queries by passing them on to one GameMap, with the same arguments and results. A
 * subclass can therefore stand wherever a `ReadonlyGameMap` is expected and add its own state.
 * Nothing is cached here, so an answer reflects the map at the moment of the call. The methods
 * that change tiles aren't passed on: a subclass reaches them through the protected `board`.
 */
import type { TerrainType } from "../../protocol/vocabulary";
import type { Cell } from "./Cell";
import type { GameMap, ReadonlyGameMap, TileFilter, TileRef } from "./GameMap";
import type { TileSet } from "./TileSet";

/** The base of classes that contain a map and answer all queries about its tiles. */
export abstract class BoardQueries implements ReadonlyGameMap {
  /**
   * Holds the map itself and no copy, so changes made to it elsewhere show up here at once.
   */
  constructor(protected readonly board: GameMap) {}

  width(): number {
    return this.board.width();
  }

  height(): number {
    return this.board.height();
  }

  numLandTiles(): number {
    return this.board.numLandTiles();
  }

  numTilesWithFallout(): number {
    return this.board.numTilesWithFallout();
  }

  ref(x: number, y: number): TileRef {
    // Throws if the coordinates are fractions or outside the map, so check doubtful ones with
    // `isValidCoord` first.
    return this.board.ref(x, y);
  }

  isValidRef(ref: number): boolean {
    return this.board.isValidRef(ref);
  }

  isValidCoord(x: number, y: number): boolean {
    return this.board.isValidCoord(x, y);
  }

  x(tile: TileRef): number {
    return this.board.x(tile);
  }

  y(tile: TileRef): number {
    return this.board.y(tile);
  }

  cell(tile: TileRef): Cell {
    return this.board.cell(tile);
  }

  isLand(tile: TileRef): boolean {
    return this.board.isLand(tile);
  }

  isWater(tile: TileRef): boolean {
    return this.board.isWater(tile);
  }

  isOcean(tile: TileRef): boolean {
    return this.board.isOcean(tile);
  }

  isLake(tile: TileRef): boolean {
    return this.board.isLake(tile);
  }

  isShoreline(tile: TileRef): boolean {
    return this.board.isShoreline(tile);
  }

  isShore(tile: TileRef): boolean {
    return this.board.isShore(tile);
  }

  isOceanShore(tile: TileRef): boolean {
    return this.board.isOceanShore(tile);
  }

  isImpassable(tile: TileRef): boolean {
    return this.board.isImpassable(tile);
  }

  magnitude(tile: TileRef): number {
    return this.board.magnitude(tile);
  }

  terrainByte(tile: TileRef): number {
    return this.board.terrainByte(tile);
  }

  terrainType(tile: TileRef): TerrainType {
    return this.board.terrainType(tile);
  }

  cost(tile: TileRef): number {
    return this.board.cost(tile);
  }

  ownerID(tile: TileRef): number {
    return this.board.ownerID(tile);
  }

  hasOwner(tile: TileRef): boolean {
    return this.board.hasOwner(tile);
  }

  hasFallout(tile: TileRef): boolean {
    return this.board.hasFallout(tile);
  }

  hasDefenseBonus(tile: TileRef): boolean {
    return this.board.hasDefenseBonus(tile);
  }

  tileState(tile: TileRef): number {
    return this.board.tileState(tile);
  }

  neighbors(tile: TileRef): TileRef[] {
    return this.board.neighbors(tile);
  }

  neighborsInto(tile: TileRef, out: Uint32Array): number {
    // `out` needs room for four tiles. Only as many entries as the returned number are valid, the
    // rest may be left from an earlier call.
    return this.board.neighborsInto(tile, out);
  }

  isOnEdgeOfMap(tile: TileRef): boolean {
    return this.board.isOnEdgeOfMap(tile);
  }

  isBorder(tile: TileRef): boolean {
    // The map compares owners with its own methods, so overriding `ownerID` in a subclass doesn't
    // change this answer.
    return this.board.isBorder(tile);
  }

  forEachTile(visit: (tile: TileRef) => void): void {
    this.board.forEachTile(visit);
  }

  manhattanDist(a: TileRef, b: TileRef): number {
    return this.board.manhattanDist(a, b);
  }

  euclideanDistSquared(a: TileRef, b: TileRef): number {
    return this.board.euclideanDistSquared(a, b);
  }

  circleSearch(
    center: TileRef,
    radius: number,
    filter?: (tile: TileRef, distSquared: number) => boolean,
  ): TileSet {
    // Without a filter, the result has all tiles of the circle.
    return this.board.circleSearch(center, radius, filter);
  }

  bfs(start: TileRef, passes: TileFilter): TileSet {
    // The filter gets the inner map as its first argument, not this object.
    return this.board.bfs(start, passes);
  }
}
