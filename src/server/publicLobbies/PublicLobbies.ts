import type { PublicLobbiesMessage, PublicLobbyInfo } from "../../protocol/connection/lobby";
import { type PublicGameType, publicLobbyTiers } from "../../protocol/lobby/tiers";
import type { Database } from "../data/openDatabase";
import { eachInSteps } from "../eachInSteps";
import type { Log } from "../Log";
import type { Match } from "../matches/Match";
import type { Matches } from "../matches/Matches";
import { type Connection, encodeFrame } from "../matches/seats/Connection";
import type { Settings } from "../settings";
import { choosePublicConfig } from "./publicConfig";

const updateMs = 500;
const renewMs = 2000;
/** If a lobby has not been renewed for this time, its process has ended. */
const lostMs = 5000;
/** How many updates each further worker waits before it opens a missing lobby. */
const updatesPerWorker = 2;

type OpenLobbies = Record<PublicGameType, PublicLobbyInfo[]>;

/**
 * Keeps a lobby of every tier open. If several processes share a database, each opens the lobbies
 * of some tiers, and replaces a process that has ended. All show the same list to players.
 */
export class PublicLobbies {
  private readonly homeScreens = new Set<Connection>();
  /** The lobbies of this process, as the database has them. */
  private readonly stored = new Map<Match, { lobby?: string; renewedAt: number }>();
  /** For how many updates each tier has had no lobby. */
  private readonly updatesWithoutLobby = new Map<PublicGameType, number>();
  /** Undefined until the first update, since an empty list would look as if there were none. */
  private games?: OpenLobbies;
  private timer?: NodeJS.Timeout;
  private updating = Promise.resolve();

  constructor(
    private readonly settings: Settings,
    private readonly matches: Matches,
    private readonly database: Database,
    private readonly log: Log,
  ) {}

  async start(): Promise<void> {
    for (const match of this.matches) {
      // An earlier process may have stored an older lobby, so it is stored again.
      if (match.publicGameType) this.stored.set(match, { renewedAt: 0 });
    }
    await this.update();
    const updateAgain = () => {
      this.updating = this.update().catch((error: unknown) =>
        this.log.error("public lobbies not updated", {}, error),
      );
      void this.updating.then(() => {
        if (this.timer) this.timer = setTimeout(updateAgain, updateMs);
      });
    };
    this.timer = setTimeout(updateAgain, updateMs);
  }

  async stop(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    await this.updating;
  }

  /** Sends the open lobbies to a home screen, now and after every change. */
  show(homeScreen: Connection): void {
    if (this.games) homeScreen.sendFrame(encodeLobbies(this.games));
    this.homeScreens.add(homeScreen);
  }

  forget(homeScreen: Connection): void {
    this.homeScreens.delete(homeScreen);
  }

  private async update(): Promise<void> {
    for (const match of [...this.stored.keys()]) await this.store(match);
    const games = await this.read();
    this.closeDuplicates(games);
    for (const [index, tier] of publicLobbyTiers.entries()) {
      const updates = games[tier].length > 0 ? 0 : (this.updatesWithoutLobby.get(tier) ?? 0) + 1;
      this.updatesWithoutLobby.set(tier, updates);
      if (updates > this.matches.distanceToOwnWorker(index) * updatesPerWorker) {
        await this.openLobby(tier, games);
      }
    }
    if (JSON.stringify(games) === JSON.stringify(this.games)) return;
    this.games = games;
    const message = encodeLobbies(games);
    await eachInSteps(this.homeScreens, (homeScreen) => homeScreen.sendFrame(message));
  }

  /**
   * If this process seemed dead for a while, another process has opened lobbies for its tiers. Home
   * screens show one lobby per tier, so an empty lobby is closed if there is another.
   */
  private closeDuplicates(games: OpenLobbies): void {
    for (const match of this.stored.keys()) {
      const lobby = match.publicInfo();
      if (!lobby || lobby.numClients > 0) continue;
      const lobbies = games[lobby.publicGameType];
      const ownIndex = lobbies.findIndex(({ gameID }) => gameID === lobby.gameID);
      const isDuplicate = lobbies.some(
        (other, i) => i < ownIndex || (i > ownIndex && other.numClients > 0),
      );
      if (isDuplicate) match.close(1002, "game_ended");
    }
  }

  private async openLobby(tier: PublicGameType, games: OpenLobbies): Promise<void> {
    const maps = Object.values(games)
      .flat()
      .flatMap((lobby) => lobby.gameConfig?.gameMap ?? []);
    const config = choosePublicConfig(tier, this.settings.publicLobbies, maps);
    const match = await this.matches.open({ publicGameType: tier, config });
    // If the lobby cannot be stored now, the next update tries again.
    this.stored.set(match, { renewedAt: 0 });
    await this.store(match);
    const info = match.publicInfo();
    if (info) games[tier].push(info);
  }

  /** Stores a changed lobby for all processes, and renews an unchanged one from time to time. */
  private async store(match: Match): Promise<void> {
    const info = match.publicInfo();
    const lobby = info && JSON.stringify(info);
    const { lobby: storedLobby, renewedAt = 0 } = this.stored.get(match) ?? {};
    const now = Date.now();
    if (lobby === storedLobby && now - renewedAt < renewMs) return;
    await this.database
      .updateTable("matches")
      .set({ openLobby: lobby ?? null, openLobbySeenAt: now })
      .where("gameId", "=", match.gameID)
      .execute();
    if (lobby) this.stored.set(match, { lobby, renewedAt: now });
    else this.stored.delete(match);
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
}

function encodeLobbies(games: OpenLobbies): Buffer {
  const message: PublicLobbiesMessage = { serverTime: Date.now(), games };
  return encodeFrame(JSON.stringify(message));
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
