import { fetchMatchCompletionStatus } from "../../api/services/wallet";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { tabStore } from "../../foundation/storage";

const key = "quellmark.wonMatch";
const pollMs = 5000;
/** The server plays a long match again for a minute or two, and others may have to wait in line. */
const maxPolls = 60;

/** The winner may be back at home before the server has judged the match. */
export function expectPrize(gameID: string): void {
  tabStore.set(key, gameID);
}

/** For a page that starts: waits until the last match that was won is settled, and shows the coins. */
export async function followPrize(): Promise<void> {
  const gameID = tabStore.get(key);
  if (gameID === null) return;
  for (let poll = 0; poll < maxPolls; poll++) {
    const match = await fetchMatchCompletionStatus(gameID);
    if (match?.status === "completed") break;
    await new Promise((resolve) => setTimeout(resolve, pollMs));
  }
  // Another match may have been won meanwhile.
  if (tabStore.get(key) === gameID) tabStore.remove(key);
  dispatchDocumentEvent("wallet-refresh-requested");
}
