/*
 * Sets or clears a player's disconnected mark as soon as the execution is initialised, with no
 * work left for later ticks.
 */
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

export class MarkDisconnectedExecution extends InstantExecution {
  constructor(
    private readonly player: Player,
    private readonly isDisconnected: boolean,
  ) {
    super();
  }

  init(): void {
    this.player.markDisconnected(this.isDisconnected);
  }
}
