import { z } from "zod";

const ServiceErrorSchema = z.object({
  error: z.object({
    code: z.string().optional().catch(undefined),
    message: z.string().optional().catch(undefined),
  }),
});

export interface ServiceError {
  code?: string;
  message?: string;
}

/** The code and message of a service's error reply. Empty for any other body. */
export function parseErrorBody(body: unknown): ServiceError {
  const parsed = ServiceErrorSchema.safeParse(body);
  return parsed.success ? parsed.data.error : {};
}

export async function readErrorCode(response: Response): Promise<string | undefined> {
  return (await readAuthErrorBody(response))?.code;
}

/**
 * Returns null if the response is not from a service, but from a proxy or the sign-in page of a
 * public network. The response's body can still be read afterwards.
 */
export async function readAuthErrorBody(
  response: Response,
): Promise<{ code: string; message: string } | null> {
  const type = response.headers.get("content-type");
  if (type !== null && !/json|text\/plain/.test(type)) return null;
  try {
    const { code, message = "" } = parseErrorBody(JSON.parse(await response.clone().text()));
    return code === undefined ? null : { code, message };
  } catch {
    return null;
  }
}
