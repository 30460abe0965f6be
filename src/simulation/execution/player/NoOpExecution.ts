import { InstantExecution } from "../InstantExecution";

/** What an intent comes to when nobody in the match has sent it. */
export class NoOpExecution extends InstantExecution {
  init(): void {}
}
