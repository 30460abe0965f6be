import { z } from "zod";
import type { Services } from "../../http/openServices";
import { ipAddressOf } from "../../http/sender";
import { Quota } from "../../sharing/Quota";
import type { Backend } from "../Backend";

/** Per IP address and minute. A few log lines are enough to notice a failure. */
const maxReports = 60;
/** Other characters would be several times as long in the log. */
const WordSchema = z
  .string()
  .regex(/^[\w.:/ -]{0,80}$/)
  .optional()
  .catch(undefined);

const body = z.object({
  event: z.string().max(48),
  /** Why a player could not join a match. */
  outcome: WordSchema,
  /** Why a connection was lost. */
  reasonClass: WordSchema,
  platform: WordSchema,
  clientVersion: WordSchema,
});

const failures = new Set([
  "terminal_failure",
  "reconnect_failure",
  "budget_exhausted",
  "update_required",
]);

/** Pages report how joining and reconnecting went. Only failures are logged. */
export function addTelemetry(services: Services, { log, settings }: Backend): void {
  const quota = new Quota(maxReports);
  for (const path of ["/telemetry/join-funnel", "/telemetry/reconnect"]) {
    services.post(path, { schema: { body } }, ({ raw, body: { event, ...facts } }) => {
      if (!failures.has(event)) return {};
      quota.spend(ipAddressOf(raw, settings));
      log.info(`client reports ${event}`, facts);
      return {};
    });
  }
}
