import { InstantExecution } from "../InstantExecution";

/** The execution of an intent whose sender is not in the match. */
export class NoOpExecution extends InstantExecution {
  init(): void {}
}
