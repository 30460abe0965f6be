import type { Execution } from "../../model/Execution";
import type { RailNetwork } from "../../model/Rail";

/** Stands before all stations of a match, so that no train leaves for a place cut off. */
export class RecomputeRailClusterExecution implements Execution {
  constructor(private readonly railNetwork: RailNetwork) {}

  init(): void {}

  tick(): void {
    this.railNetwork.recomputeClusters();
  }

  isActive(): boolean {
    return true;
  }
}
