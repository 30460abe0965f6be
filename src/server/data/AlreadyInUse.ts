/** Another server uses the data or the workers of this one. The message is for the operator. */
export class AlreadyInUse extends Error {}
