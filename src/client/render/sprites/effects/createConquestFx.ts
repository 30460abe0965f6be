import type { ConquestEventUpdate, NameViewData } from "../../../../protocol/match/gameUpdates";
import type { AnimatedSpriteLoader } from "./AnimatedSpriteLoader";
import { FadeFx } from "./FadeFx";
import type { Fx } from "./Fx";
import { FxType } from "./fxSprites";
import { SpriteFx } from "./SpriteFx";

interface NamedPlayers {
  player(id: string): { nameLocation(): Pick<NameViewData, "x" | "y"> | undefined };
}

/** Shows crossed swords at the name of the conquered player. Undefined if the name had no place. */
export function createConquestFx(
  loader: AnimatedSpriteLoader,
  conquest: Pick<ConquestEventUpdate, "conqueredId">,
  game: NamedPlayers,
): Fx | undefined {
  const place = game.player(conquest.conqueredId).nameLocation();
  if (!place) return undefined;
  return new FadeFx(new SpriteFx(loader, place.x, place.y, FxType.Conquest, 2500), 0.1, 0.6);
}
