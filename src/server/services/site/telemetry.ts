import { z } from "zod";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

const WordSchema = z.string().max(80).optional().catch(undefined);

const body = z.object({
  event: z.string().max(48),
  /** Why a player could not join a match. */
  outcome: WordSchema,
  /** Why a connection was lost. */
  reasonClass: WordSchema,
  platform: WordSchema,
  clientVersion: WordSchema,
});
const options = { schema: { body }, config: { rateLimit: { max: 1200 } } };

const failures = new Set([
  "terminal_failure",
  "reconnect_failure",
  "budget_exhausted",
  "update_required",
]);

/** Pages report how joining and reconnecting went. Only failures are logged. */
export function addTelemetry(services: Services, { log }: Backend): void {
  for (const path of ["/telemetry/join-funnel", "/telemetry/reconnect"]) {
    services.post(path, options, ({ body: { event, ...facts } }) => {
      if (failures.has(event)) log.info(`client reports ${event}`, facts);
      return {};
    });
  }
}
