import type { Execution } from "../../model/Execution";
import type { RailNetwork } from "../../model/Rail";

/**
 * Must run before all station executions, so that no train leaves for a station that is cut off.
 */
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
