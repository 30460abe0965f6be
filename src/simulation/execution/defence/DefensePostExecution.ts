import type { Execution } from "../../model/Execution";
import type { Unit } from "../../model/Unit";

/** Does nothing. The rules of attacks make the land around a defence post harder to take. */
export class DefensePostExecution implements Execution {
  constructor(private readonly post: Unit) {}

  init(): void {}

  tick(): void {}

  isActive(): boolean {
    return this.post.isActive();
  }
}
