import type { PublicLobbiesMessage, PublicLobbyInfo } from "../../protocol/connection/lobby";
import { generateID } from "../../protocol/generateID";
import { type PublicGameType, publicLobbyTiers } from "../../protocol/lobby/tiers";
import type { Database } from "../data/openDatabase";
import { eachInSteps } from "../eachInSteps";
import type { Log } from "../Log";
import type { Match } from "../matches/Match";
import type { Matches } from "../matches/Matches";
import { type Connection, encodeFrame } from "../matches/seats/Connection";
import type { Settings } from "../settings";
import { choosePublicConfig } from "./publicConfig";

const lookMs = 500;
const renewMs = 2000;
/** A lobby that has not been renewed for so long has lost its process. */
const lostMs = 5000;
/** So many looks later, the next worker opens a lobby that nobody else has opened. */
const looksPerWorker = 2;

type OpenLobbies = Record<PublicGameType, PublicLobbyInfo[]>;

/**
 * Keeps a lobby of every tier open. Where several processes share a database, each opens some
 * of the tiers, and those of a process that has died. All show the same list.
 */
export class PublicLobbies {
  private readonly homeScreens = new Set<Connection>();
  /** The lobbies of this process, as the database has them. */
  private readonly announced = new Map<Match, { lobby?: string; renewedAt: number }>();
  /** For how many looks a tier has had no lobby. */
  private readonly emptyLooks = new Map<PublicGameType, number>();
  private games: OpenLobbies = emptyLobbies();
  private timer?: NodeJS.Timeout;
  private looking = Promise.resolve();

  constructor(
    private readonly settings: Settings,
    private readonly matches: Matches,
    private readonly database: Database,
    private readonly log: Log,
  ) {}

  async start(): Promise<void> {
    for (const match of this.matches) {
      // The last process may have left another word about it.
      if (match.publicGameType) this.announced.set(match, { renewedAt: 0 });
    }
    await this.look();
    const again = () => {
      this.looking = this.look().catch((error: unknown) =>
        this.log.error("public lobbies are stuck", {}, error),
      );
      void this.looking.then(() => {
        if (this.timer) this.timer = setTimeout(again, lookMs);
      });
    };
    this.timer = setTimeout(again, lookMs);
  }

  async stop(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    await this.looking;
  }

  /** Tells a home screen at once and on every change. */
  show(homeScreen: Connection): void {
    homeScreen.sendFrame(this.message());
    this.homeScreens.add(homeScreen);
  }

  forget(homeScreen: Connection): void {
    this.homeScreens.delete(homeScreen);
  }

  private async look(): Promise<void> {
    for (const match of [...this.announced.keys()]) await this.announce(match);
    const games = await this.read();
    this.closeSpares(games);
    for (const [place, tier] of publicLobbyTiers.entries()) {
      const looks = games[tier].length > 0 ? 0 : (this.emptyLooks.get(tier) ?? 0) + 1;
      this.emptyLooks.set(tier, looks);
      if (looks > this.matches.workersUpFrom(place) * looksPerWorker) {
        await this.openLobby(tier, games);
      }
    }
    if (JSON.stringify(games) === JSON.stringify(this.games)) return;
    this.games = games;
    const message = this.message();
    await eachInSteps(this.homeScreens, (homeScreen) => homeScreen.sendFrame(message));
  }

  /**
   * A process that was taken for dead, be it only by a pause of the database, finds lobbies beside
   * its own. New players see the first of a tier: whoever waits in another could wait alone.
   */
  private closeSpares(games: OpenLobbies): void {
    for (const match of this.announced.keys()) {
      const lobby = match.publicInfo();
      if (!lobby || lobby.numClients > 0) continue;
      const lobbies = games[lobby.publicGameType];
      const place = lobbies.findIndex(({ gameID }) => gameID === lobby.gameID);
      const isSpare = lobbies.some((other, i) => i < place || (i > place && other.numClients > 0));
      if (isSpare) match.close(1002, "game_ended");
    }
  }

  private async openLobby(tier: PublicGameType, games: OpenLobbies): Promise<void> {
    const maps = Object.values(games)
      .flat()
      .flatMap((lobby) => lobby.gameConfig?.gameMap ?? []);
    const config = choosePublicConfig(tier, this.settings.publicLobbies, maps);
    for (;;) {
      const gameID = generateID();
      if (!this.matches.carries(gameID)) continue;
      const match = await this.matches.create(gameID, { publicGameType: tier, config });
      if (!match) continue;
      // Should it fail now, the next look does it.
      this.announced.set(match, { renewedAt: 0 });
      await this.announce(match);
      const info = match.publicInfo();
      if (info) games[tier].push(info);
      return;
    }
  }

  /** Writes down what has changed, for all processes, and that this one is still there. */
  private async announce(match: Match): Promise<void> {
    const info = match.publicInfo();
    const lobby = info && JSON.stringify(info);
    const { lobby: before, renewedAt = 0 } = this.announced.get(match) ?? {};
    const now = Date.now();
    if (lobby === before && now - renewedAt < renewMs) return;
    await this.database
      .updateTable("matches")
      .set({ openLobby: lobby ?? null, openLobbySeenAt: now })
      .where("gameId", "=", match.gameID)
      .execute();
    if (lobby) this.announced.set(match, { lobby, renewedAt: now });
    else this.announced.delete(match);
  }

  private async read(): Promise<OpenLobbies> {
    const rows = await this.database
      .selectFrom("matches")
      .select("openLobby")
      .where("endedAt", "is", null)
      .where("openLobby", "is not", null)
      .where("openLobbySeenAt", ">", Date.now() - lostMs)
      .orderBy("createdAt")
      .execute();
    const games = emptyLobbies();
    for (const { openLobby } of rows) {
      const lobby = JSON.parse(String(openLobby)) as PublicLobbyInfo;
      games[lobby.publicGameType]?.push(lobby);
    }
    return games;
  }

  private message(): Buffer {
    const message: PublicLobbiesMessage = { serverTime: Date.now(), games: this.games };
    return encodeFrame(JSON.stringify(message));
  }
}

function emptyLobbies(): OpenLobbies {
  return {
    public_1: [],
    public_10: [],
    public_100: [],
    public_500: [],
    public_1000: [],
    public_3000: [],
  };
}
