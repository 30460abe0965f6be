import type { z } from "zod";
import { parseJson } from "../http/parseJson";

export type Failure =
  /** The player has no session, so nothing was sent. */
  | { ok: false; reason: "no_session" }
  | { ok: false; reason: "status"; response: Response }
  /** The response has no valid JSON, or doesn't match the schema. */
  | { ok: false; reason: "invalid"; body: unknown; error: unknown }
  | { ok: false; reason: "network"; error: unknown };

export type Answer<T> = { ok: true; record: T } | Failure;

/** Sends a request to a service and checks the response. Returns failures instead of throwing. */
export async function ask<T>(
  schema: z.ZodType<T>,
  request: () => Promise<Response | null>,
): Promise<Answer<T>> {
  try {
    const response = await request();
    if (!response) return { ok: false, reason: "no_session" };
    if (!response.ok) return { ok: false, reason: "status", response };
    const body = parseJson(await response.text());
    const parsed = schema.safeParse(body);
    if (parsed.success) return { ok: true, record: parsed.data };
    return { ok: false, reason: "invalid", body, error: parsed.error };
  } catch (error) {
    return { ok: false, reason: "network", error };
  }
}

/** Messages for the console, which follow the name of the failed call. */
interface Wording {
  status: string;
  invalid: string;
  network: string;
}

const callWording: Wording = {
  status: ": HTTP",
  invalid: ": invalid response",
  network: " failed",
};

export const profileWording: Wording = { ...callWording, invalid: ": validation failed" };

export const feedWording: Wording = {
  status: " failed",
  invalid: " parse error",
  network: " error",
};

export const pageWording: Wording = {
  status: ": unexpected status",
  invalid: ": validation failed",
  network: ": request failed",
};

/** Does not log a missing session, because guests without one are normal. */
export function logFailure(call: string, failure: Failure, wording = callWording): void {
  if (failure.reason === "no_session") return;
  const detail = failure.reason === "status" ? failure.response.status : failure.error;
  console.warn(`${call}${wording[failure.reason]}`, detail);
}

/** Like `ask`, but logs a failure and returns false for it. */
export async function askOrFalse<T>(
  call: string,
  schema: z.ZodType<T>,
  request: () => Promise<Response | null>,
  wording?: Wording,
): Promise<T | false> {
  const answer = await ask(schema, request);
  if (answer.ok) return answer.record;
  logFailure(call, answer, wording);
  return false;
}
