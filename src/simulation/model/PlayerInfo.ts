import { clanTagOf } from "../../protocol/names/clanTag";
import type { PlayerType } from "../../protocol/vocabulary";
import type { Cell } from "../board/Cell";

/** Who a player is, fixed for the whole match. */
export class PlayerInfo {
  readonly clan: string | null;

  constructor(
    readonly name: string,
    readonly playerType: PlayerType,
    /** Null for bots and nations. */
    readonly clientID: string | null,
    readonly id: string,
    readonly isLobbyCreator = false,
  ) {
    this.clan = clanTagOf(name);
  }
}

/** A computer-controlled country of the match. */
export class Nation {
  constructor(
    /** Where it settles; a generated nation has no place of its own. */
    readonly spawnCell: Cell | undefined,
    readonly playerInfo: PlayerInfo,
  ) {}
}
