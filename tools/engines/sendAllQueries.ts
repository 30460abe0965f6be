/*
 * Asks a match one query of each type and drops the answers. What matters is the effect of asking:
 * a query must not change how the match continues.
 */
import { SeededRandom } from "../../src/simulation/basics/SeededRandom";
import { answerQuery } from "../../src/simulation/match/answerQuery";
import type { Game } from "../../src/simulation/model/Game";

/** Sends every kind of query that a page can send, for a random player and place. */
export function sendAllQueries(game: Game): void {
  const players = game.players();
  if (players.length === 0) return;
  // Seeded with the tick, so that every engine asks about the same player and place at the same
  // moment, without drawing from the match's own random numbers.
  const random = new SeededRandom(game.ticks());
  const player = random.randElement(players);
  const x = random.nextInt(0, game.width());
  const y = random.nextInt(0, game.height());
  const id = "question";
  const playerID = player.id();
  const [attack] = player.incomingAttacks();

  answerQuery(game, { type: "player_actions", id, playerID, x, y });
  // The player must own at least one tile, since the first one is used without a check.
  const home = game.cell(player.tiles().values().next().value!);
  answerQuery(game, { type: "player_buildables", id, playerID, x: home.x, y: home.y });
  answerQuery(game, { type: "player_profile", id, playerID: player.smallID() });
  answerQuery(game, { type: "player_border_tiles", id, playerID });
  answerQuery(game, { type: "transport_ship_spawn", id, playerID, targetTile: game.ref(x, y) });
  // This query needs an existing attack, so it is left out while nobody attacks the player.
  if (attack) {
    const attackID = attack.id();
    answerQuery(game, {
      type: "attack_average_position",
      id,
      playerID: player.smallID(),
      attackID,
    });
  }
}
