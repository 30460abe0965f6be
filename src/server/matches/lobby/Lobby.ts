import type { LobbyInfo, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import type { Pot } from "../../coins/Pot";
import type { Log } from "../../Log";
import type { MatchState } from "../MatchState";
import type { MatchTimes } from "../MatchTimes";
import { type Connection, encodeMessage } from "../seats/Connection";
import type { Seat } from "../seats/Seat";
import type { Entrant, Seats } from "../seats/Seats";
import { Appointment } from "./Appointment";
import { Countdown } from "./Countdown";
import { changePrivateConfig } from "./privateConfig";

/** As many as one process has the time for, however many are invited. */
const maxFriends = 120;
/** So that nobody fills a lobby alone, whose start costs the others their fees. */
const maxGuestsOfAddress = 10;

/** Refusals that pages read from a message. The others are the words with which lines are closed. */
const explained = ["full-lobby", "ip-limit", "match-begun"];

/** A match before its start: players come and go, and its creator changes the rules. */
export class Lobby {
  /** Nobody new comes in any more. */
  isClosed = false;
  private readonly countdown?: Countdown | Appointment;
  /** Once the map has been named. */
  private beginsAt?: number;
  /** How many the players have been told of, and whom as their host. */
  private announced = 0;
  private announcedHost?: string;
  private hasNews = false;
  /** Those who were here before a restart are on their way back until then. */
  private gathersUntil = 0;
  private readonly payers = new Set<string>();
  /** Players enter and leave one after the other, so that nobody is in whose fee is back. */
  private entries = Promise.resolve();

  constructor(
    private readonly gameID: string,
    private readonly state: MatchState,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly times: Required<MatchTimes>,
    private readonly log: Log,
    /** Called when the next process would have to know more. */
    private readonly onNews: () => void,
  ) {
    const { publicGameType, config, startsAt } = state;
    if (config.allowedPersistentIds) {
      this.countdown = new Appointment(times.patience, config.allowedPersistentIds.length);
    } else if (publicGameType || startsAt) {
      const minPlayers = publicGameType === "public_3000" ? 2 : 1;
      this.countdown = new Countdown(times.lobby, minPlayers, config.maxPlayers, startsAt);
    }
  }

  /** Not even the map has been named. */
  get isOpen(): boolean {
    return !this.isClosed && this.beginsAt === undefined;
  }

  /** Undefined while that is up to the host. */
  get startsAt(): number | undefined {
    return this.countdown?.startsAt ?? this.beginsAt;
  }

  /** Takes up what another process began. Whoever does not come back has left. */
  async resume(): Promise<void> {
    if (this.isClosed) return;
    this.gathersUntil = Date.now() + this.times.gathering;
    if (!this.pot || this.state.config.prepaidEntry) return;
    for (const playerId of await this.pot.payers()) this.payers.add(playerId);
    // Whose fee had just gone back would play for nothing.
    this.seats.keep([...this.seats].filter(({ record }) => this.payers.has(record.persistentId)));
  }

  /** Gives the player's seat. Whoever gets none hears why. */
  enter(entrant: Entrant, connection: Connection): Promise<Seat | undefined> {
    const entered = this.entries.then(() => this.letIn(entrant, connection));
    this.entries = entered.then(
      () => {},
      () => {},
    );
    return entered;
  }

  /** Resolves when those who are at the door are in, or out. */
  close(): Promise<void> {
    this.isClosed = true;
    return this.entries;
  }

  /** Names the map, so that the players can load it. The start follows by itself. */
  prepareStart(): void {
    if (!this.isOpen) return;
    this.beginsAt = Date.now() + this.times.prestart;
    this.onNews();
    const { gameMap, gameMapSize } = this.state.config;
    this.seats.sendAll(encodeMessage({ type: "prestart", gameMap, gameMapSize }));
  }

  /** Whether it is time for the match to begin. */
  beat(): boolean {
    if (this.isClosed) return false;
    const present = this.seats.present();
    const players = present.length;
    const isHostNew = this.host()?.clientID !== this.announcedHost;
    if (this.hasNews || isHostNew || players !== this.announced) this.announce();
    if (this.payers.size > players) this.returnFees();
    const isGathering =
      Date.now() < this.gathersUntil && present.some(({ isConnected }) => !isConnected);
    if (!isGathering && this.countdown?.isOver(players)) this.prepareStart();
    // Whoever reloads is back in a moment. Whoever does not come back gets the fee back.
    const { beginsAt = Number.POSITIVE_INFINITY } = this;
    return this.seats.countConnected() > 0 && Date.now() >= beginsAt;
  }

  /** Who has waited longest begins the match in place of a creator who has left. */
  isHost(persistentId: string): boolean {
    return (
      this.state.creatorId === persistentId || this.host()?.record.persistentId === persistentId
    );
  }

  /** Not any more once the players load the map. */
  change(change: Partial<GameConfig>, creator: Seat): void {
    if (!this.isOpen) return;
    this.state.config = changePrivateConfig(this.state.config, change);
    this.hasNews = true;
    const { clientID: myClientID } = creator;
    const answer = encodeMessage({ type: "lobby_info", lobby: this.info(), myClientID });
    for (const connection of creator.connections) connection.sendFrame(answer);
  }

  /** The others hear of it with the next turn, together with whatever else is new. */
  greet(connection: Connection): void {
    connection.send({ type: "lobby_snapshot", lobby: this.info() });
    this.hasNews = true;
  }

  /** For the home screens. */
  publicInfo(publicGameType: PublicLobbyInfo["publicGameType"]): PublicLobbyInfo {
    const { createdAt, config } = this.state;
    return {
      gameID: this.gameID,
      numClients: this.seats.present().length,
      startsAt: this.startsAt,
      createdAt,
      gameConfig: visibleConfig(config),
      publicGameType,
    };
  }

  private announce(): void {
    const lobby = this.info();
    this.announced = lobby.clients?.length ?? 0;
    this.announcedHost = lobby.lobbyCreatorClientID;
    this.hasNews = false;
    this.seats.sendAll(encodeMessage({ type: "lobby_snapshot", lobby }));
    this.onNews();
  }

  private info(): LobbyInfo {
    const seats = this.seats.present();
    return {
      gameID: this.gameID,
      clients: seats.map(({ record: { clientID, username } }) => ({ clientID, username })),
      lobbyCreatorClientID: this.host()?.clientID,
      startsAt: this.startsAt,
      serverTime: Date.now(),
      gameConfig: visibleConfig(this.state.config),
      publicGameType: this.state.publicGameType,
    };
  }

  private host(): Seat | undefined {
    const { creatorId } = this.state;
    if (!creatorId) return undefined;
    const creator = this.seats.of(creatorId);
    if (creator && !creator.isEmptyFor(this.times.hostReturn)) return creator;
    return this.seats.present().find((seat) => seat.isConnected);
  }

  private async letIn(entrant: Entrant, connection: Connection): Promise<Seat | undefined> {
    const { persistentId } = entrant;
    const guestIpAddress = connection.guestIpAddress ?? this.seats.of(persistentId)?.guestIpAddress;
    let refusal = this.whyNot(persistentId, guestIpAddress) ?? (await this.takeFee(persistentId));
    let seat = this.seats.of(persistentId);
    // Paying takes its time. Whoever is not in by now gets the fee back.
    const isLate = this.isClosed && !this.seats.present().some((other) => other === seat);
    if (isLate) refusal ??= "match-begun";
    if (refusal && explained.includes(refusal)) connection.send({ type: "error", error: refusal });
    else if (refusal) connection.close(1002, refusal);
    if (refusal || !connection.isOpen) return undefined;

    // A player may leave and come again in other clothes.
    if (seat) Object.assign(seat.record, entrant);
    else seat = this.seats.add(entrant, this.state.creatorId === persistentId);
    seat.guestIpAddress = guestIpAddress;
    return seat;
  }

  private whyNot(persistentId: string, guestIpAddress?: string): string | undefined {
    const { maxPlayers = maxFriends, allowedPersistentIds, entryFee } = this.state.config;
    const seat = this.seats.of(persistentId);
    const isInvited = allowedPersistentIds?.includes(persistentId) ?? true;
    if (seat?.record.isKicked || !isInvited) return "player_not_in_game";
    const others = this.seats.present().filter((other) => other !== seat);
    if (others.length >= maxPlayers) return "full-lobby";
    if (!entryFee || !guestIpAddress) return undefined;
    const neighbours = others.filter((other) => other.guestIpAddress === guestIpAddress);
    return neighbours.length >= maxGuestsOfAddress ? "ip-limit" : undefined;
  }

  /** Gives the reason when that fails. */
  private async takeFee(playerId: string): Promise<string | undefined> {
    const { pot } = this;
    if (!pot) return undefined;
    try {
      const coins = this.state.config.entryFee ?? 0;
      if (!(await pot.pay({ playerId, purpose: "entry fee", coins }))) return "insufficient_funds";
      // Whoever has paid beforehand and leaves has had the chance.
      if (!this.state.config.prepaidEntry) this.payers.add(playerId);
      return undefined;
    } catch (error) {
      this.log.error("entry fee not taken", { game: this.gameID }, error);
      return "wallet_reserve_failed";
    }
  }

  /** To those who have left. */
  private returnFees(): void {
    const isPresent = (id: string) =>
      this.seats.present().some(({ record }) => record.persistentId === id);
    for (const playerId of this.payers) {
      if (isPresent(playerId)) continue;
      this.payers.delete(playerId);
      this.entries = this.entries
        .then(async () => {
          if (isPresent(playerId)) this.payers.add(playerId);
          else await this.pot?.giveBack((stake) => stake.playerId === playerId);
        })
        .catch((error: unknown) => {
          // The next beat tries again.
          this.payers.add(playerId);
          this.log.error("entry fee not returned", { game: this.gameID }, error);
        });
    }
  }
}

/** Players hear nothing of the ids by which the server knows them. */
export function visibleConfig(config: GameConfig): GameConfig {
  return { ...config, allowedPersistentIds: undefined };
}
