/*
 * Tests how a nation answers alliance requests and extensions, and when it betrays an ally. The
 * scene puts red between two neighbours and replaces chance with a constant, so each outcome
 * depends only on troops, relations, treason and difficulty. The first table lists one answer per
 * difficulty, from Easy to Impossible.
 */
import { describe, expect, it } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameMode, PlayerType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Player } from "../../model/Player";
import { constantRandom } from "../../testing/constantRandom";
import { testGame } from "../../testing/testGame";
import { AllianceBehavior } from "./AllianceBehavior";
import { EmojiBehavior } from "./EmojiBehavior";

const { Easy, Medium, Hard, Impossible } = Difficulty;

/** Red is a nation with 100,000 troops, and decides about its human neighbour `other`. */
function scene(config: Partial<GameConfig> = {}, random: SeededRandom = constantRandom(0.99)) {
  const { game, players, tick } = testGame({
    map: ["oooorrrrnnnn"],
    players: {
      red: { type: PlayerType.Nation, troops: 100_000 },
      other: { troops: 10_000 },
      neighbor: { type: PlayerType.Nation, troops: 10_000 },
    },
    config,
  });
  const { red, other, neighbor } = players;
  const behavior = new AllianceBehavior(random, game, red, new EmojiBehavior(random, game, red));
  return { game, red, other, neighbor, behavior, tick };
}

function ally(a: Player, b: Player): void {
  a.createAllianceRequest(b)?.accept();
}

describe("an alliance request", () => {
  type Scene = ReturnType<typeof scene>;
  const strong = ({ other }: Scene) => other.setTroops(160_000);
  const friendly = ({ red, other }: Scene) => red.updateRelation(other, 60);
  const disliked = ({ red, other }: Scene) => {
    red.updateRelation(other, -10);
    // Equal troops would normally be enough for a yes, so the refusal can only come from the
    // relation.
    other.setTroops(100_000);
  };
  const dislikedGiant = (scene: Scene) => {
    disliked(scene);
    // Just above 2.5 times red's 100,000 troops, the limit on Medium, and well above the 1.5 times
    // that Impossible asks for. Hard also compares the troop caps, and Easy sees no threat at all.
    scene.other.setTroops(251_000);
  };
  const traitor = (scene: Scene) => {
    scene.other.markTraitor();
    // A friend would be accepted, so this relation shows that treason alone causes the refusal.
    friendly(scene);
  };
  const enoughFriends = (scene: Scene) => {
    // One of red's two neighbours is now a friend. Accepting the other would leave nobody to
    // attack, which Hard and Impossible refuse.
    ally(scene.red, scene.neighbor);
    scene.other.setTroops(100_000);
  };
  const team = { gameMode: GameMode.Team, playerTeams: 2 };

  it.each([
    // Weak neutral players are not useful late in the match.
    ["a weak neutral player", () => {}, {}, [false, false, false, false]],
    ["an equal", ({ other }: Scene) => other.setTroops(100_000), {}, [true, true, true, true]],
    ["a friend", friendly, {}, [true, true, true, true]],
    ["a player with a bad relation", disliked, {}, [false, false, false, false]],
    ["a traitor", traitor, {}, [false, false, false, false]],
    // Nations accept players who could beat them, even with a bad relation.
    ["a very strong player with a bad relation", dislikedGiant, {}, [false, true, false, true]],
    ["a strong player of another team", strong, team, [true, true, true, true]],
    ["a friend of another team", friendly, team, [true, true, true, false]],
    // On higher levels, nations keep one neighbour whom they can attack.
    ["the last neighbour who is not allied", enoughFriends, {}, [true, true, false, false]],
  ] as const)("from %s", (_name, prepare, config, answers) => {
    const decisions = [Easy, Medium, Hard, Impossible].map((difficulty) => {
      const match = scene({ difficulty, ...config });
      // Runs past the early game, in which nations accept neutral players more freely. Red's
      // troops change in that time, so they are set again before the case is prepared.
      match.tick(3100);
      match.red.setTroops(100_000);
      prepare(match);
      return match.behavior.getAllianceDecision(match.other, true);
    });
    expect(decisions).toEqual(answers);
  });
});

it("answers requests and extensions, but rejects requests right after the spawn phase", () => {
  const { game, red, other, neighbor, behavior, tick } = scene();
  const early = game.config().numSpawnPhaseTurns() + 1;
  other.setTroops(900_000);
  neighbor.setTroops(900_000);
  const request = other.createAllianceRequest(red);
  const earlyRequest = neighbor.createAllianceRequest(red);
  // A request made exactly on the last early tick still counts as early. It is rejected although
  // its sender is as strong as the one who is accepted.
  if (earlyRequest) earlyRequest.createdAt = () => early;
  behavior.handleAllianceRequests();
  expect([request?.status(), earlyRequest?.status()]).toEqual(["accepted", "rejected"]);

  tick(5);
  const alliance = red.allianceWith(other);
  const end = alliance?.expiresAt() ?? 0;
  // Only the other side has agreed, which is the state that the handler looks for. The extension
  // is queued as an execution, so it needs one more tick to take effect.
  alliance?.addExtensionRequest(other);
  behavior.handleAllianceExtensionRequests();
  tick();
  expect(alliance?.expiresAt()).toBeGreaterThan(end);
});

it.each([
  // Difficulty, the ally's troops, whether the ally is a traitor, the number of neighbours, and
  // whether red betrays the ally.
  [Easy, 10_000, true, 1, true],
  [Easy, 10_001, true, 1, false],
  [Medium, 10_000, false, 2, true],
  [Medium, 10_001, false, 2, false],
  [Medium, 33_000, false, 1, true],
  [Medium, 34_000, false, 1, false],
  [Medium, 119_000, true, 2, true],
  [Hard, 20_000, false, 2, true],
  [Hard, 24_000, false, 2, false],
  [Impossible, 121_000, true, 2, false],
])("betrays on %s an ally with %i troops (traitor: %s) among %i neighbours: %s", (...row) => {
  // Red has 100,000 troops, so the rows sit on both sides of each limit. A tenth is 10,000. With a
  // single neighbour, 3 * 33,000 is below red's troops and 3 * 34,000 is not. A traitor is
  // betrayed below 120,000, except on Easy, which looks only at the tenth.
  const [difficulty, troops, isTraitor, neighbors, expected] = row;
  const { red, other, behavior } = scene({ difficulty });
  ally(red, other);
  other.setTroops(troops);
  if (isTraitor) other.markTraitor();
  expect(behavior.maybeBetray(other, neighbors)).toBe(expected);
  expect(red.isAlliedWith(other)).toBe(!expected);
});
