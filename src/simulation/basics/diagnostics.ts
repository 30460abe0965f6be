const verbose = typeof process !== "undefined" && process.env?.DUSKWARD_SIM_VERBOSE === "1";

/** Says why the simulation refused something, when a developer asked to hear it. */
export function verboseLog(message: string): void {
  if (verbose) console.warn(message);
}
