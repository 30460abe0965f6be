import { hasZodFastifySchemaValidationErrors } from "fastify-type-provider-zod";
import { QuotaUsedUp } from "../sharing/Quota";

/** Thrown when a request fails. The client gets the status, the code and the message. */
export class HttpError extends Error {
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

/** Hides the details of unexpected errors from the client. */
export function toHttpError(error: unknown): HttpError {
  if (error instanceof HttpError) return error;
  if (error instanceof QuotaUsedUp) {
    return new HttpError(429, "rate_limited", "Too many requests. Try again in a minute.");
  }
  if (hasZodFastifySchemaValidationErrors(error)) {
    const [{ instancePath, message }] = error.validation;
    const field = instancePath.slice(1).replaceAll("/", ": ");
    return new HttpError(400, "invalid_input", [field, message].filter(Boolean).join(": "));
  }
  const { code, statusCode = 500 } = error as { code?: unknown; statusCode?: number };
  if (code === notTextCode)
    return new HttpError(400, "invalid_input", "The text contains a zero byte.");
  const known = knownErrors[statusCode];
  return known
    ? new HttpError(...known)
    : new HttpError(500, "internal_error", "Something went wrong here.");
}

/** Replacements for errors of Fastify and its plugins, by status. */
const knownErrors: Readonly<Record<number, ConstructorParameters<typeof HttpError>>> = {
  400: [400, "invalid_path", "This is no address."],
  // Clients must not learn which forbidden files exist.
  403: [404, "not_found", "There is nothing here."],
  404: [404, "not_found", "There is nothing here."],
  413: [413, "body_too_large", "The body is too large."],
  414: [414, "path_too_long", "The path is too long."],
  416: [416, "invalid_range", "The file has no such part."],
};
