import type { Execution } from "../../model/Execution";
import type { Unit } from "../../model/Unit";

/** A post does nothing by itself: it makes the land around it harder to take. */
export class DefensePostExecution implements Execution {
  constructor(private readonly post: Unit) {}

  init(): void {}

  tick(): void {}

  isActive(): boolean {
    return this.post.isActive();
  }
}
