import { type ParseArgsConfig, parseArgs } from "node:util";

/** A fault of whoever called the program, told in one line. */
export class InputError extends Error {}

export function readArguments<Config extends ParseArgsConfig>(config: Config) {
  try {
    return parseArgs(config);
  } catch (error) {
    // Node goes on to explain how to pass words that look like options.
    if (error instanceof TypeError) throw new InputError(error.message.split(/\.\s/)[0]);
    throw error;
  }
}

/** The value of an option that counts something. */
export function readCount(option: string, text: string): number {
  if (/^[1-9]\d{0,8}$/.test(text)) return Number(text);
  throw new InputError(`--${option}: "${text}" is no number above 0`);
}

/** Only a fault of the program itself shows where it happened. */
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
