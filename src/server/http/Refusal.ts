import { hasZodFastifySchemaValidationErrors } from "fastify-type-provider-zod";

/** Ends a request with an answer that says why. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    /** For programs. */
    readonly code: string,
    /** For people. */
    message: string,
  ) {
    super(message);
  }

  /** By this the framework knows it, too. */
  get statusCode(): number {
    return this.status;
  }
}

/** By this PostgreSQL refuses a text with a zero in it. */
const notTextCode = "22021";

/** What an error comes to for whoever has asked. */
export function refusalOf(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  if (hasZodFastifySchemaValidationErrors(error)) {
    const [{ instancePath, message }] = error.validation;
    const field = instancePath.slice(1).replaceAll("/", ": ");
    return new Refusal(400, "invalid_input", [field, message].filter(Boolean).join(": "));
  }
  const { code, statusCode = 500 } = error as { code?: unknown; statusCode?: number };
  if (code === notTextCode) return new Refusal(400, "invalid_input", "This is no text.");
  const known = refusals[statusCode];
  return known
    ? new Refusal(...known)
    : new Refusal(500, "internal_error", "Something went wrong here.");
}

/** What the framework and its plugins refuse by themselves. */
const refusals: Readonly<Record<number, ConstructorParameters<typeof Refusal>>> = {
  400: [400, "invalid_path", "This is no address."],
  // Whether there is something behind a closed door is nobody's business.
  403: [404, "not_found", "There is nothing here."],
  404: [404, "not_found", "There is nothing here."],
  413: [413, "body_too_large", "The body is too large."],
  416: [416, "invalid_range", "The file has no such part."],
};
