/*
 * Tests events and announcements from the operator's file to what players receive. The first test
 * takes one event through its whole life on each database: matches, ranks, the end, a restart, the
 * payment and a reused id. Its steps build on each other, so their order matters. The other two
 * write faulty lists and check that mistakes stay limited to their own entries.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { generateID } from "../../protocol/generateID";
import { AnnouncementFeedSchema } from "../../protocol/services/announcements";
import {
  ActiveEventsResponseSchema,
  EventLeaderboardResponseSchema,
} from "../../protocol/services/events";
import { testGameConfig } from "../../simulation/testing/testConfig";
import { Log } from "../Log";
import type { DecidedMatch } from "../matches/DecidedMatch";
import { databases } from "../testing/databases";
import { openTestServer, restart } from "../testing/openTestServer";
import { Rival } from "../testing/Rival";
import { HandwrittenList } from "./HandwrittenList";
import { PlannedEventSchema } from "./PlannedEvent";

const hourMs = 3_600_000;
/**
 * Times are relative to the current clock, so the events are live or over whenever the tests run.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * hourMs).toISOString();

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("an event counts the matches during its time, and pays its rewards once", async () => {
    // Kept in a variable because the restarted server has to open the same database.
    const sharedDatabase = serverOptions();
    const server = await openTestServer({}, {}, sharedDatabase);
    const [fox, owl, jay, elk, cheat] = await Promise.all(
      ["Red Fox", "Grey Owl", "Blue Jay", "Old Elk", "Sly Cat"].map((name) =>
        Rival.join(server, name),
      ),
    );
    const folder = join(server.folder, "data");
    mkdirSync(folder, { recursive: true });
    const file = join(folder, "events.json");
    const cup = {
      id: "cup",
      titleEn: "Winter cup",
      startsAt: inHours(-1),
      endsAt: inHours(1),
      rewardConfig: {
        top: [
          { rank: 1, coins: 500 },
          { rank: 2, coins: 200 },
        ],
        badgeTopN: 1,
      },
    };
    // Comes before the cup in the file although it starts later, so the live event has to be found
    // by its status.
    const next = { ...cup, id: "next", startsAt: inHours(24), endsAt: inHours(48) };
    writeFileSync(file, JSON.stringify([next, cup]));

    // Each match brings Red Fox 130 points, Grey Owl 35, and Blue Jay and Old Elk 10 each. The
    // guest has no account and takes no rank.
    const play = async (publicGameType: DecidedMatch["publicGameType"]) => {
      const match: DecidedMatch = {
        gameID: generateID(),
        publicGameType,
        config: testGameConfig(),
        players: [
          { playerId: fox.id, hasWon: true, place: 1, lastTick: 6059, stats: { conquests: [2n] } },
          { playerId: owl.id, hasWon: false, place: 3, lastTick: 6059 },
          { playerId: jay.id, hasWon: false, lastTick: 599, stats: { conquests: [0n, 1n, 40n] } },
          { playerId: elk.id, hasWon: false, lastTick: 599, stats: { conquests: [1n] } },
          { playerId: cheat.id, hasWon: true, lastTick: 6059, stats: { conquests: [99n] } },
          { playerId: "a guest", hasWon: false, place: 2, lastTick: 6059 },
        ],
      };
      // The result of a match is published again when it ends.
      for (let i = 0; i < 2; i++) {
        // Awaiting the handlers makes sure that the points are stored before the next step reads
        // them.
        for (const handler of server.backend.matches.onDecided) await handler(match);
      }
    };
    await play("public_10");
    await play("public_10");
    // This tier brings no points for the cup, so the totals below are those of two matches.
    await play("public_100");
    const { database } = server.backend;
    // With this rating the player would lead the public leaderboard, so only the closed account
    // can keep the name off its top.
    await database
      .updateTable("standings")
      .set({ rating: 3000 })
      .where("playerId", "=", cheat.id)
      .execute();
    // Has to happen before the first request for a rank. The point counts are cached for 30
    // seconds, and would otherwise still contain this player.
    await database
      .updateTable("accounts")
      .set({ isDisabled: 1 })
      .where("id", "=", cheat.id)
      .execute();

    const active = async () =>
      ActiveEventsResponseSchema.parse((await owl.ask("/events/active")).body);
    expect(await active()).toMatchObject({
      event: { id: "cup", status: "live", tier: "public_10", userRank: 2, userPoints: 70 },
      scheduled: { id: "next", status: "scheduled" },
      recent: null,
    });
    const board = async (rival: Rival, query = "") =>
      EventLeaderboardResponseSchema.parse(
        (await rival.ask(`/events/cup/leaderboard${query}`)).body,
      );
    // The page holds a single entry, yet its 260 - 70 + 1 = 191 points to the next rank need the
    // player before it.
    expect((await board(jay, "?offset=1&limit=1")).entries).toMatchObject([
      { rank: 2, username: "Grey Owl", points: 70, thirdPlaces: 2, pointsToNextRank: 191 },
    ]);
    // The page ranks by position and the own entry by counting, so both ways have to agree for
    // everyone. Blue Jay and Old Elk are tied at 20 points, which also covers the order among
    // equals.
    for (const rival of [fox, owl, jay, elk]) {
      const { entries, currentUserEntry } = await board(rival);
      expect(entries.map(({ points }) => points)).toEqual([260, 70, 20, 20]);
      expect(currentUserEntry).toEqual(entries.find((one) => one.public_id === rival.publicId));
    }
    const ratings = (await fox.ask("/leaderboard/public-lobby")).body.publicLobby;
    // Three matches were played and each was published twice, so 3 shows that repeats are not
    // counted. Here the match of the other tier counts too.
    expect(ratings[0]).toMatchObject({ username: "Red Fox", wins: 3, total: 3 });
    expect((await fox.ask("/leaderboard/public-lobby?page=101")).body.message).toContain(
      "Page must be between",
    );

    // Moves the end into the past, as the operator could do by editing the file.
    const over = { ...cup, endsAt: inHours(-0.5) };
    // Its time was over before any match was recorded, so nobody has points in it.
    const mistyped = { ...over, id: "mistyped", endsAt: inHours(-0.9) };
    writeFileSync(file, JSON.stringify([next, mistyped, over]));
    // Played after the end, so it must not change the standings. The 70 points checked near the
    // end of this test confirm it.
    await play("public_10");
    // Gives the server a chance to pay too early. The file has just changed, so the time for
    // corrections is still running and the balance stays at 100.
    server.backend.events.start();
    await server.backend.events.stop();
    expect((await server.backend.ledger.wallet(fox.id)).balance).toBe(100);
    await server.close();
    // From now on, the operator can't correct the file any more.
    vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + hourMs / 6 });
    // Only `Date` is replaced. Real timers go on, which `waitFor` and the server's repeated check
    // depend on.
    onTestFinished(() => void vi.useRealTimers());
    const lines: string[] = [];
    const writeLog = (line: string) => void lines.push(line);
    const again = await restart(server.folder, {}, { ...sharedDatabase, writeLog });
    const balanceOf = async (id: string) => (await again.backend.ledger.wallet(id)).balance;
    // The restarted server pays without being asked: 100 + 500 coins for the first place.
    await vi.waitFor(async () => expect(await balanceOf(fox.id)).toBe(600));
    // Another check after the payment must not pay again.
    again.backend.events.start();
    await again.backend.events.stop();
    // Grey Owl gets 200 coins for the second place. Blue Jay has no prize, and the closed account
    // gets nothing despite its wins.
    expect(await Promise.all([fox, owl, jay, cheat].map(({ id }) => balanceOf(id)))).toEqual([
      600, 300, 100, 100,
    ]);
    const rewarded = lines.filter((line) => line.includes("event rewarded"));
    expect(rewarded).toEqual([expect.stringContaining("event=cup winners=2")]);
    // An event without points stays locked instead of being marked as rewarded, so its times can
    // still be corrected.
    const typo = await again.backend.events.leaderboard("mistyped", 0, 1);
    expect(typo?.event.status).toBe("locked");
    const badgesOf = async (id: string) =>
      (await again.backend.events.badgesOf(id)).map(({ titleEn, place }) => [titleEn, place]);
    expect(await badgesOf(fox.id)).toEqual([["Winter cup", 1]]);
    // The second place brought coins, but `badgeTopN` is 1.
    expect(await badgesOf(owl.id)).toEqual([]);
    // Of the two events that are over, the cup ended later and is therefore the recent one.
    expect((await again.backend.events.active(owl.id)).recent).toMatchObject({
      status: "rewarded",
      userPoints: 70,
    });

    // Reuses the id of the rewarded cup with an end in the future. It would be live now, but must
    // be left out so that it doesn't start with the old points.
    const copied = { ...cup, titleEn: "Spring cup", endsAt: inHours(24) };
    writeFileSync(file, JSON.stringify([copied]));
    expect((await again.backend.events.active()).event).toBeNull();
    expect(lines.join("\n")).toContain("an earlier event had the same id entry=cup");
  });
});

test("announcements appear on their platforms, and during their time", async () => {
  const { folder, origin } = await openTestServer();
  // Two entries are outside their time, one is for phones, and two are invalid: a link without a
  // scheme and an unknown severity. "calm" stands before "urgent" to show that the priority sorts
  // them.
  const news = [
    { id: "soon", titleEn: "Soon", startsAt: inHours(1) },
    { id: "over", titleEn: "Over", endsAt: inHours(-1) },
    { id: "phones", titleEn: "Phones", platforms: ["ios"] },
    { id: "mistyped", titleEn: "Mistyped", ctaUrl: "quellmark.example/cup" },
    { id: "misspelt", titleEn: "Misspelt", severity: "warnig" },
    { id: "calm", titleEn: "Calm" },
    { id: "urgent", titleEn: "Urgent", priority: 5, severity: "critical" },
  ];
  const write = (text: string) => writeFileSync(join(folder, "data", "announcements.json"), text);
  const read = async (platform: string) => {
    const reply = await fetch(`${origin}/announcements/feed?platform=${platform}`);
    return AnnouncementFeedSchema.parse(await reply.json()).announcements.map(({ id }) => id);
  };
  // The file doesn't exist yet, which counts as an empty list.
  expect(await read("web")).toEqual([]);
  write(JSON.stringify(news));
  expect(await read("web")).toEqual(["urgent", "calm"]);
  // "phones" and "calm" have the same priority and stay in the order of the file.
  expect(await read("ios")).toEqual(["urgent", "phones", "calm"]);
  // Broken JSON must not empty the feed; the last list stays.
  write("[{");
  expect(await read("web")).toEqual(["urgent", "calm"]);
});

test("an invalid event is left out alone, and never ends one that was valid before", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "events.json");
  const lines: string[] = [];
  const log = new Log((line) => void lines.push(line));
  const list = new HandwrittenList(file, PlannedEventSchema, log);
  const write = (events: object[]) => writeFileSync(file, JSON.stringify(events));
  const top = [{ rank: 1, coins: 500 }];
  const cup = { id: "cup", titleEn: "Cup", startsAt: inHours(1), endsAt: inHours(2) };
  // Five entries each have one mistake: a misspelt field, an unknown field in a prize, one in the
  // rewards, a rank below 1, and a rank given twice. Only the last entry is valid.
  write([
    { ...cup, rewardConfg: { top } },
    { ...cup, id: "prize", rewardConfig: { top: [{ rank: 1, coins: 500, coin: 1 }] } },
    { ...cup, id: "badge", rewardConfig: { top, badgeTop: 3 } },
    { ...cup, id: "rank", rewardConfig: { top: [{ rank: 0, coins: 500 }] } },
    { ...cup, id: "ranks", rewardConfig: { top: [...top, ...top] } },
    { ...cup, id: "good", rewardConfig: { top } },
  ]);
  expect(await list.read()).toMatchObject([{ id: "good", rewardConfig: { top } }]);
  // The log has to name both the entry and the wrong field, so that the operator can find the
  // mistake.
  for (const word of ["entry=cup", "rewardConfg", "entry=prize", "entry=badge", "badgeTop"]) {
    expect(lines.join("\n")).toContain(word);
  }
  // "good" now has an unknown field, so its earlier version with the prizes stays. "cup" was never
  // valid before and is accepted now.
  write([cup, { ...cup, id: "good", rewards: top }]);
  expect(await list.read()).toMatchObject([{ id: "cup" }, { id: "good", rewardConfig: { top } }]);
  // Makes sure that the message expected below comes from the next list.
  expect(lines.join("\n")).not.toContain("same id");
  write([cup, { ...cup, titleEn: "Copied cup" }]);
  await list.read();
  expect(lines.join("\n")).toContain("same id");
});
