/**
 * Counts whatever may begin or end a trade: embargoes, and changes to ports and factories. Get
 * it with `game.companion(TradeNews)`. Most ticks bring no news, and then none of the many
 * ships and ports has to ask again whether its business still stands.
 */
export class TradeNews {
  count = 0;
}
