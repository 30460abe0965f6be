import { Allowance } from "../http/Allowance";
import type { Log } from "../Log";
import type { Settings } from "../settings";

/** Resolves once the message is on its way. */
export type SendText = (phone: string, text: string) => Promise<void>;

const maxWaitMs = 15_000;
const hourMs = 3_600_000;
/** In one hour. Each costs money, and only an attack needs so many. */
const maxMessages = 3000;

/** The road to the players' phones, if there is one. */
export function openTextMessages({ textMessageUrl, gameEnv }: Settings, log: Log): SendText | null {
  if (textMessageUrl) return withinLimit((phone, text) => post(textMessageUrl, { phone, text }));
  // Who reads the console is the one who signs in.
  if (gameEnv === "dev") return async (_phone, text) => log.info("text message", { text });
  return null;
}

function withinLimit(send: SendText): SendText {
  const allowance = new Allowance(maxMessages, hourMs);
  return async (phone, text) => {
    if (!allowance.spend()) {
      throw new Error(`There have been ${maxMessages} text messages in this hour. No more go out.`);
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
  if (!ok) throw new Error(`The text message was refused: ${status}`);
}
