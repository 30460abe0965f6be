import type { LobbyInfo } from "../../../protocol/connection/lobby";

/** The current state of the lobby in which the player waits. */
export class LobbyInfoEvent {
  constructor(
    readonly lobby: LobbyInfo,
    readonly myClientID: string,
  ) {}
}
