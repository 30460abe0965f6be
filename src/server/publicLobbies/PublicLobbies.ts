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

type OpenLobbies = PublicLobbiesMessage["games"];

/**
 * Keeps a lobby of every tier open. Where several processes share a database, each opens some
 * of the tiers, and all show the same list.
 */
export class PublicLobbies {
  private readonly homeScreens = new Set<Connection>();
  private readonly mine: readonly PublicGameType[];
  private readonly open = new Map<PublicGameType, Match>();
  /** As the database has them. */
  private readonly announced = new Map<Match, string>();
  private games: OpenLobbies = emptyLobbies();
  private timer?: NodeJS.Timeout;
  private looking = Promise.resolve();

  constructor(
    private readonly settings: Settings,
    private readonly matches: Matches,
    private readonly database: Database,
    private readonly log: Log,
  ) {
    this.mine = publicLobbyTiers.filter((_, place) => matches.carriesWorker(place));
  }

  async start(): Promise<void> {
    for (const match of this.matches) {
      const { publicGameType } = match;
      if (!publicGameType) continue;
      // The last process may have left another word about it.
      this.announced.set(match, "");
      if (match.isOpen) this.open.set(publicGameType, match);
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
    homeScreen.send(this.message());
    this.homeScreens.add(homeScreen);
  }

  forget(homeScreen: Connection): void {
    this.homeScreens.delete(homeScreen);
  }

  private async look(): Promise<void> {
    for (const tier of this.mine) {
      if (!this.open.get(tier)?.isOpen) this.open.set(tier, await this.openLobby(tier));
    }
    for (const match of new Set([...this.open.values(), ...this.announced.keys()])) {
      await this.announce(match);
    }
    const games = await this.read();
    if (JSON.stringify(games) === JSON.stringify(this.games)) return;
    this.games = games;
    const message = this.message();
    await eachInSteps(this.homeScreens, (homeScreen) => homeScreen.send(message));
  }

  private async openLobby(tier: PublicGameType): Promise<Match> {
    const maps = Object.values(await this.read())
      .flat()
      .flatMap((lobby) => lobby?.gameConfig?.gameMap ?? []);
    const config = choosePublicConfig(tier, this.settings.publicLobbies, maps);
    for (;;) {
      const gameID = generateID();
      if (!this.matches.carries(gameID)) continue;
      const match = await this.matches.create(gameID, { publicGameType: tier, config });
      if (!match) continue;
      await this.announce(match);
      return match;
    }
  }

  /** Writes down what has changed, for all processes. */
  private async announce(match: Match): Promise<void> {
    const info = match.publicInfo();
    const lobby = info && JSON.stringify(info);
    if (lobby === this.announced.get(match)) return;
    await this.database
      .updateTable("matches")
      .set({ openLobby: lobby ?? null })
      .where("gameId", "=", match.gameID)
      .execute();
    if (lobby) this.announced.set(match, lobby);
    else this.announced.delete(match);
  }

  private async read(): Promise<OpenLobbies> {
    const rows = await this.database
      .selectFrom("matches")
      .select("openLobby")
      .where("endedAt", "is", null)
      .where("openLobby", "is not", null)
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

function emptyLobbies(): Record<PublicGameType, PublicLobbyInfo[]> {
  return {
    public_1: [],
    public_10: [],
    public_100: [],
    public_500: [],
    public_1000: [],
    public_3000: [],
  };
}
