/** This server cannot use the data or its workers. The message tells the operator why. */
export class UnusableData extends Error {}
