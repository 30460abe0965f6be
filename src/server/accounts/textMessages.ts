import type { Log } from "../Log";
import type { Settings } from "../settings";
import { Allowance } from "../sharing/Allowance";

/** Resolves once the message has been handed over. */
export type SendText = (phone: string, text: string, hasAccount: boolean) => Promise<void>;

const maxWaitMs = 15_000;
const hourMs = 3_600_000;
/** Each message costs money, and only an attack needs more. */
const maxMessagesPerHour = 3000;
/**
 * Further messages, only for phones with an account. So their owners can sign in even after a
 * stranger has used up the first limit with made-up phones.
 */
const maxReservedPerHour = 1000;

/** Null when no service for text messages is set up. */
export function openTextMessages({ textMessageUrl, gameEnv }: Settings, log: Log): SendText | null {
  if (textMessageUrl) return limitPerHour((phone, text) => post(textMessageUrl, { phone, text }));
  // Developers read the code on the console.
  if (gameEnv === "dev") return async (_phone, text) => log.info("text message", { text });
  return null;
}

function limitPerHour(send: (phone: string, text: string) => Promise<void>): SendText {
  const messages = new Allowance(maxMessagesPerHour, hourMs);
  const reserve = new Allowance(maxReservedPerHour, hourMs);
  return async (phone, text, hasAccount) => {
    if (!messages.spend() && !(hasAccount && reserve.spend())) {
      throw new Error(
        `The limit of ${maxMessagesPerHour} text messages per hour has been reached.`,
      );
    }
    await send(phone, text);
  };
}

async function post(url: string, message: { phone: string; text: string }): Promise<void> {
  const { ok, status } = await fetch(url, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify(message),
    signal: AbortSignal.timeout(maxWaitMs),
  });
  if (!ok) throw new Error(`The text message service refused the message: ${status}`);
}
