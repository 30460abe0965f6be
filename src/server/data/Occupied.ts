/** Another server has what this one would need for itself. The operator reads which. */
export class Occupied extends Error {}
