import { type GameMapType, gameMaps, mapDirectory } from "../../src/protocol/maps";
import { InputError } from "../commandLine";

/** Finds a map by its name or by its directory. */
export function findMap(text: string): GameMapType {
  const map = gameMaps.find((name) => name === text || mapDirectory(name) === text);
  if (map === undefined) throw new InputError(`There is no map "${text}"`);
  return map;
}
