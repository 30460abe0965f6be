/*
 * Builds the parts of the backend for duels, ranked matches and events, and connects them to the
 * matches. Parts that others depend on come first: duels before duel matches, searches before the
 * matchmaker. Ratings, events and duel matches then learn of each decided match through callbacks
 * on the shared `matches`.
 */
import { join } from "node:path";
import { Ratings } from "../boards/Ratings";
import type { Ledger } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import { DuelMatches } from "../duels/DuelMatches";
import { Duels } from "../duels/Duels";
import { DuelWatch } from "../duels/DuelWatch";
import { type PlannedAnnouncement, PlannedAnnouncementSchema } from "../events/announcements";
import { Events } from "../events/Events";
import { HandwrittenList } from "../events/HandwrittenList";
import { PlannedEventSchema } from "../events/PlannedEvent";
import type { Log } from "../Log";
import type { Matches } from "../matches/Matches";
import { Matchmaker } from "../ranked/Matchmaker";
import { Searches } from "../ranked/Searches";
import type { Settings } from "../settings";

/** The part of the backend for duels, ranked matches and events. */
export interface CompetitionBackend {
  duels: Duels;
  duelWatch: DuelWatch;
  duelMatches: DuelMatches;
  searches: Searches;
  matchmaker: Matchmaker;
  ratings: Ratings;
  events: Events;
  announcements: HandwrittenList<PlannedAnnouncement>;
}

interface Dependencies {
  settings: Settings;
  log: Log;
  database: Database;
  ledger: Ledger;
  matches: Matches;
}

export function openCompetitionBackend(dependencies: Dependencies): CompetitionBackend {
  const { settings, log, database, ledger, matches } = dependencies;
  const dataFile = (name: string) => join(settings.dataFolder, name);
  const duels = new Duels(database);
  const duelMatches = new DuelMatches(duels, matches, database, ledger);
  const searches = new Searches(database);
  const ratings = new Ratings(database);
  // Only `Events` gets this list. The announcements below are read from a list of their own, which
  // the backend exposes directly.
  const planned = new HandwrittenList(dataFile("events.json"), PlannedEventSchema, log);
  const events = new Events(database, planned, log);
  // Adds to a list that belongs to the caller's `matches`. Opening this backend twice with the
  // same `matches` would register the callbacks twice, so call it once per instance. The arrow
  // functions keep `this` bound to each part.
  matches.onDecided.push(
    (match) => ratings.record(match),
    (match) => events.record(match),
    (match) => duelMatches.close(match),
  );
  return {
    duels,
    duelWatch: new DuelWatch(duels, matches, database, log),
    duelMatches,
    searches,
    matchmaker: new Matchmaker(searches, matches, log),
    ratings,
    events,
    announcements: new HandwrittenList(
      dataFile("announcements.json"),
      PlannedAnnouncementSchema,
      log,
    ),
  };
}
