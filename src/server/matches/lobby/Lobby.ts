import type { LobbyInfo, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import type { Pot } from "../../coins/Pot";
import type { Log } from "../../Log";
import { isLimitReached } from "../../sharing/limitsOf";
import type { MatchState } from "../MatchState";
import type { MatchTimes } from "../MatchTimes";
import { type Connection, encodeMessage } from "../seats/Connection";
import type { Seat } from "../seats/Seat";
import type { Entrant, Seats } from "../seats/Seats";
import { Appointment } from "./Appointment";
import { Countdown } from "./Countdown";
import { changePrivateConfig } from "./privateConfig";

/** More players would be too much work for one process. */
const maxPrivatePlayers = 120;
/** Each snapshot names all players to all players, so full lobbies get fewer: 100 players one a second. */
const snapshotMsPerPlayer = 10;
/** Keeps one person from filling a lobby with an entry fee. */
const maxGuestsOfAddress = 10;

/** Refusals that are sent as an error message. All others are reasons for closing the socket. */
const errorCodes = ["full-lobby", "ip-limit", "match-begun"];

/** A match before its start: players join and leave, and the creator can change the config. */
export class Lobby {
  /** Set when the match starts, and no new player can join. */
  isClosed = false;
  /** Undefined while the host decides when the match starts. */
  private countdown?: Countdown | Appointment;
  /** When the players were told to load the map. Undefined until then. */
  private preparedAt?: number;
  /** The number of players and the host's client id at the last update. */
  private lastPlayers = 0;
  private lastHost?: string;
  private hasChanged = false;
  /** False while the players wait for a new snapshot. */
  private isAnnounced = true;
  private announcedAt = 0;
  /** When this process has taken over the lobby of an earlier one. */
  private resumedAt?: number;
  /** Persistent ids of players who get a refund if they leave. */
  private readonly payers = new Set<string>();
  /** Entries and refunds wait for one another, so that no refunded player keeps a seat. */
  private lastChange = Promise.resolve();

  constructor(
    private readonly gameID: string,
    private readonly state: MatchState,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly times: Required<MatchTimes>,
    private readonly log: Log,
    /** Called when the lobby has to be saved for the next process. */
    private readonly onChange: () => void,
  ) {
    const { publicGameType, config, startsAt } = state;
    if (config.allowedPersistentIds) {
      this.countdown = new Appointment(times.patience, config.allowedPersistentIds.length);
    } else if (publicGameType || startsAt) {
      const minPlayers = publicGameType === "public_3000" ? 2 : 1;
      this.countdown = new Countdown(times.lobby, minPlayers, config.maxPlayers, startsAt);
    }
  }

  /** False as soon as the players are told to load the map. */
  get isOpen(): boolean {
    return !this.isClosed && this.preparedAt === undefined;
  }

  get startsAt(): number | undefined {
    return this.countdown?.startsAt;
  }

  /** Resumes a lobby of an earlier process. */
  async resume(): Promise<void> {
    if (this.isClosed) return;
    this.resumedAt = performance.now();
    if (!this.pot || this.state.config.prepaidEntry) return;
    for (const playerId of await this.pot.payers()) this.payers.add(playerId);
    // Players whose fee was returned before the restart would play without paying.
    this.seats.keep([...this.seats].filter(({ record }) => this.payers.has(record.persistentId)));
  }

  /** Returns undefined after a refusal, which the client is told. */
  enter(entrant: Entrant, connection: Connection): Promise<Seat | undefined> {
    const entered = this.lastChange.then(() => this.admit(entrant, connection));
    this.lastChange = entered.then(
      () => {},
      () => {},
    );
    return entered;
  }

  /** Resolves when all players who are joining have a seat or a refusal. */
  close(): Promise<void> {
    this.isClosed = true;
    return this.lastChange;
  }

  /** Lets the match start a moment later, because the start has failed. Until then, players can join. */
  postponeStart(): void {
    this.isClosed = false;
    this.preparedAt = performance.now();
  }

  /** Tells the players to load the map. The match starts a moment later. */
  prepareStart(): void {
    if (!this.isOpen) return;
    this.preparedAt = performance.now();
    this.countdown ??= new Countdown(this.times.prestart, 1);
    this.onChange();
    const { gameMap, gameMapSize } = this.state.config;
    this.seats.sendAll(encodeMessage({ type: "prestart", gameMap, gameMapSize }));
  }

  /** Called for every turn. Returns true when the match has to start. */
  update(): boolean {
    if (this.isClosed) return false;
    const present = this.seats.present();
    const players = present.length;
    const host = this.host()?.clientID;
    if (this.hasChanged || host !== this.lastHost || players !== this.lastPlayers) {
      this.onChange();
      this.isAnnounced = false;
    }
    this.hasChanged = false;
    this.lastHost = host;
    this.lastPlayers = players;
    const now = performance.now();
    const nextSnapshotAt = this.announcedAt + snapshotMsPerPlayer * players;
    if (!this.isAnnounced && now >= nextSnapshotAt) this.announce();
    if (this.payers.size > players) this.returnFees();
    const mayStart = !this.isGathering(present) && !this.isCalledOff;
    // A lone player who reloads the page must not wait for the whole countdown again.
    const mayReturn = [...this.seats].some((seat) => !seat.isEmptyFor(this.times.hostReturn));
    if (mayStart && this.countdown?.isOver(players, mayReturn)) this.prepareStart();
    // A match never starts without a player. All of them may just be reloading their pages.
    const { preparedAt = Number.POSITIVE_INFINITY } = this;
    return this.seats.countConnected() > 0 && now - preparedAt >= this.times.prestart;
  }

  /**
   * Players could not leave the lobby while the server was away. So after a restart, the match does not
   * start before the missing players count as absent, and get their fees back.
   */
  private isGathering(present: readonly Seat[]): boolean {
    const { resumedAt = Number.NEGATIVE_INFINITY, times } = this;
    const isJustResumed = performance.now() - resumedAt < times.absence;
    return isJustResumed && present.some(({ isConnected }) => !isConnected);
  }

  /**
   * Whether a match for invited players ends before its start. After a restart, a missing player may
   * never have learned of the match. And a player who has waited for the opponent of a duel in vain
   * must not lose the stake when the opponent joins later.
   */
  get isCalledOff(): boolean {
    const { countdown, isOpen, resumedAt, seats, state } = this;
    if (!isOpen || !(countdown instanceof Appointment)) return false;
    const players = seats.present().length;
    const isDuel = state.config.prepaidEntry === true;
    const hasLeaver = [...seats].length > players;
    return countdown.isMissed(players) && (resumedAt !== undefined || (isDuel && hasLeaver));
  }

  /** While the creator is away, the player who has waited longest is a host, too. */
  isHost(persistentId: string): boolean {
    return (
      this.state.creatorId === persistentId || this.host()?.record.persistentId === persistentId
    );
  }

  /** Does nothing once the players load the map. */
  change(change: Partial<GameConfig>, creator: Seat): void {
    if (!this.isOpen) return;
    this.state.config = changePrivateConfig(this.state.config, change);
    this.hasChanged = true;
    const { clientID: myClientID } = creator;
    const answer = encodeMessage({ type: "lobby_info", lobby: this.info(), myClientID });
    for (const connection of creator.connections) connection.sendFrame(answer);
  }

  /** The other players soon get a snapshot, too. */
  sendSnapshot(connection: Connection): void {
    connection.send({ type: "lobby_snapshot", lobby: this.info() });
    this.hasChanged = true;
  }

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
    this.isAnnounced = true;
    this.announcedAt = performance.now();
    this.seats.sendAll(encodeMessage({ type: "lobby_snapshot", lobby: this.info() }));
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

  private async admit(newcomer: Entrant, connection: Connection): Promise<Seat | undefined> {
    const { persistentId } = newcomer;
    const entrant = { ...newcomer, owner: this.ownerFor(newcomer) };
    let refusal = this.refusalFor(entrant) ?? (await this.takeFee(persistentId));
    let seat = this.seats.of(persistentId);
    // The lobby may have closed during the payment. A player without a seat gets the fee back.
    const isLate = this.isClosed && !this.seats.present().some((other) => other === seat);
    if (isLate) refusal ??= "match-begun";
    if (refusal && errorCodes.includes(refusal)) connection.send({ type: "error", error: refusal });
    else if (refusal) connection.close(1002, refusal);
    if (refusal || !connection.isOpen) return undefined;

    // The player may have another name or other cosmetics now.
    if (seat) Object.assign(seat.record, entrant);
    else seat = this.seats.add(entrant, this.state.creatorId === persistentId);
    return seat;
  }

  /**
   * A seat counts for the IP address that has taken it, as long as it is kept. Otherwise, guests could
   * move to another address, and leave room for more guests at the first one.
   */
  private ownerFor({ persistentId, owner }: Entrant): string | undefined {
    const seat = this.seats.of(persistentId);
    return seat && !seat.isEmptyFor(this.times.absence) ? seat.record.owner : owner;
  }

  private refusalFor({ persistentId, owner = persistentId }: Entrant): string | undefined {
    const { maxPlayers = maxPrivatePlayers, allowedPersistentIds, entryFee } = this.state.config;
    const seat = this.seats.of(persistentId);
    const isInvited = allowedPersistentIds?.includes(persistentId) ?? true;
    if (seat?.record.isKicked || !isInvited) return "player_not_in_game";
    const present = this.seats.present();
    const others = present.filter((other) => other !== seat);
    if (others.length >= maxPlayers) return "full-lobby";
    // A player who reconnects keeps the seat.
    if (!entryFee || others.length < present.length) return undefined;
    const owners = others.map((other) => other.owner);
    return isLimitReached(owner, maxGuestsOfAddress, owners) ? "ip-limit" : undefined;
  }

  /** Returns the reason if the player cannot pay. */
  private async takeFee(playerId: string): Promise<string | undefined> {
    const { pot } = this;
    if (!pot) return undefined;
    const { entryFee: coins = 0, prepaidEntry } = this.state.config;
    let refusal: string | undefined;
    try {
      if (!(await pot.pay({ playerId, purpose: "entry fee", coins }))) return "insufficient_funds";
    } catch (error) {
      // The database may have taken the fee, and only its answer was lost.
      refusal = "wallet_reserve_failed";
      this.log.error("entry fee not taken", { game: this.gameID }, error);
    }
    // Players who leave do not get a prepaid fee back.
    if (!prepaidEntry) this.payers.add(playerId);
    return refusal;
  }

  private returnFees(): void {
    const isPresent = (id: string) =>
      this.seats.present().some(({ record }) => record.persistentId === id);
    for (const playerId of this.payers) {
      if (isPresent(playerId)) continue;
      this.payers.delete(playerId);
      this.lastChange = this.lastChange
        .then(async () => {
          if (isPresent(playerId)) this.payers.add(playerId);
          else await this.pot?.giveBack((stake) => stake.playerId === playerId);
        })
        .catch((error: unknown) => {
          // The next update tries again.
          this.payers.add(playerId);
          this.log.error("entry fee not returned", { game: this.gameID }, error);
        });
    }
  }
}

/** Clients must not get the persistent ids of other players. */
export function visibleConfig(config: GameConfig): GameConfig {
  return { ...config, allowedPersistentIds: undefined };
}
