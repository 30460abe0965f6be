/** A fault of whoever called the program, told in one line. */
export class InputError extends Error {}
