/** The time between two turns of a local match, as a multiple of the usual one. */
export enum ReplaySpeedMultiplier {
  slow = 2,
  normal = 1,
  fast = 0.5,
  /** As fast as the device can simulate. */
  fastest = 0,
}
