import { hasZodFastifySchemaValidationErrors } from "fastify-type-provider-zod";

/** Thrown to refuse a request. The client gets the status, the code and the message. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    /** Read by programs. */
    readonly code: string,
    /** Read by people. */
    message: string,
  ) {
    super(message);
  }

  /** Fastify reads the status under this name. */
  get statusCode(): number {
    return this.status;
  }
}

/** PostgreSQL's error code for a text that contains a zero byte. */
const notTextCode = "22021";

/** The refusal that the client gets for an error. */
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

/** Refusals for errors of Fastify and its plugins, by status. */
const refusals: Readonly<Record<number, ConstructorParameters<typeof Refusal>>> = {
  400: [400, "invalid_path", "This is no address."],
  // Clients must not learn which forbidden files exist.
  403: [404, "not_found", "There is nothing here."],
  404: [404, "not_found", "There is nothing here."],
  413: [413, "body_too_large", "The body is too large."],
  416: [416, "invalid_range", "The file has no such part."],
};
