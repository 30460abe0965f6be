import { fetchMatchCompletionStatus } from "../../api/services/wallet";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { tabStore } from "../../foundation/storage";
import { wait } from "../../foundation/wait";

const key = "quellmark.wonMatch";
const pollMs = 5000;
/** The server replays the match to verify it. With the queue, that can take up to five minutes. */
const maxPolls = 60;

/** Stores the id, because the winner may leave the match before the server has verified it. */
export function expectPrize(gameID: string): void {
  tabStore.set(key, gameID);
}

/** Called when the page starts. Waits until the last victory is verified and updates the wallet. */
export async function followPrize(): Promise<void> {
  const gameID = tabStore.get(key);
  if (gameID === null) return;
  for (let poll = 0; poll < maxPolls; poll++) {
    const match = await fetchMatchCompletionStatus(gameID);
    if (match?.status === "completed") break;
    await wait(pollMs);
  }
  // The player may have won another match meanwhile.
  if (tabStore.get(key) === gameID) tabStore.remove(key);
  dispatchDocumentEvent("wallet-refresh-requested");
}
