import { type ParseArgsConfig, parseArgs } from "node:util";

/** A mistake in the program's input. Shown in one line. */
export class InputError extends Error {}

export function readArguments<Config extends ParseArgsConfig>(config: Config) {
  try {
    return parseArgs(config);
  } catch (error) {
    // The rest of Node's message explains how to pass words that look like options.
    if (error instanceof TypeError) throw new InputError(error.message.split(/\.\s/)[0]);
    throw error;
  }
}

/** Reads an option that has to be a whole number above 0. */
export function readCount(option: string, text: string): number {
  if (/^[1-9]\d{0,8}$/.test(text)) return Number(text);
  throw new InputError(`--${option}: "${text}" is not a whole number above 0`);
}

/** Shows a stack trace only for faults of the program itself. */
export async function runProgram(program: () => Promise<void>): Promise<void> {
  try {
    await program();
  } catch (error) {
    const isForeseen =
      error instanceof InputError || (error instanceof Error && "syscall" in error);
    console.error(isForeseen ? error.message : error);
    process.exitCode = 1;
  }
}
