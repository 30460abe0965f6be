import { clanTagOf } from "../../protocol/names/clanTag";
import type { PlayerType } from "../../protocol/vocabulary";
import type { Cell } from "../board/Cell";

/** The identity of a player. It never changes during a match. */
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

/** A country that the computer plays. */
export class Nation {
  constructor(
    /** Where the nation spawns. Generated nations have no fixed place. */
    readonly spawnCell: Cell | undefined,
    readonly playerInfo: PlayerInfo,
  ) {}
}
