/**
 * Counts changes that can begin or end a trade: embargoes, and changes to ports and factories.
 * While the count stays the same, ships and ports need no new check.
 */
export class TradeChanges {
  count = 0;
}
