/*
 * Chooses the animations for a unit that has ended, from its type and from whether it reached its
 * target. It only builds the effects; the caller has to play them. An empty list means that the
 * unit vanishes without a trace.
 */
import { structureTypes, UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import type { UnitRenderRecord } from "../../session/view/UnitRenders";
import type { AnimatedSpriteLoader } from "../sprites/effects/AnimatedSpriteLoader";
import type { Fx } from "../sprites/effects/Fx";
import { FxType } from "../sprites/effects/fxSprites";
import { createNukeFx } from "../sprites/effects/nukeFx";
import { ShipSinkFx } from "../sprites/effects/ShipSinkFx";
import { ShockwaveFx } from "../sprites/effects/ShockwaveFx";
import { SpriteFx } from "../sprites/effects/SpriteFx";

/** The effects at the place where a unit ended, such as its explosion. */
export function createUnitEndFx(
  loader: AnimatedSpriteLoader,
  game: GameView,
  { unitType, ownerID, reachedTarget }: UnitRenderRecord,
  x: number,
  y: number,
): Fx[] {
  switch (unitType) {
    case UnitType.AtomBomb:
    case UnitType.MIRVWarhead:
    case UnitType.HydrogenBomb: {
      // A bomb that ended before its target was stopped on the way, so it gets a small explosion
      // and a shockwave instead of the nuclear one.
      if (!reachedTarget) {
        return [new SpriteFx(loader, x, y, FxType.SAMExplosion), new ShockwaveFx(x, y, 800, 40)];
      }
      // Only the hydrogen bomb gets the larger size; warheads share 70 with the atom bomb.
      return createNukeFx(loader, x, y, unitType === UnitType.HydrogenBomb ? 160 : 70, game);
    }
    case UnitType.Warship: {
      // Turns null into undefined, the form in which the argument before it is left out too.
      const owner = game.playerOrNull(ownerID) ?? undefined;
      const theme = game.config().theme();
      return [
        new ShipSinkFx(loader, x, y, game),
        new SpriteFx(loader, x, y, FxType.SinkingShip, undefined, owner, theme),
      ];
    }
    case UnitType.Shell:
      // Shells and trains are mirror images: a shell explodes when it arrives, a train when it
      // does not.
      return reachedTarget ? [new SpriteFx(loader, x, y, FxType.MiniExplosion)] : [];
    case UnitType.Train:
      return reachedTarget ? [] : [new SpriteFx(loader, x, y, FxType.MiniExplosion)];
    default:
      // Other types, such as transport ships, end without an effect.
      return structureTypes.has(unitType)
        ? [new SpriteFx(loader, x, y, FxType.BuildingExplosion)]
        : [];
  }
}
