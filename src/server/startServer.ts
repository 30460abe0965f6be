/*
 * Builds a whole server from its settings. It opens the database, creates the objects that share
 * it, gathers them in one `backend` and hands that to the services, the page and the sockets. Then
 * it resumes the matches, opens the port, and only after that starts the public lobbies and the
 * repeated tasks. If one of these last steps fails, the same `close` that callers get undoes the
 * start.
 */
import type { AddressInfo } from "node:net";
import { networkInterfaces } from "node:os";
import type { Dialect } from "kysely";
import { Accounts } from "./accounts/Accounts";
import { Sessions } from "./accounts/Sessions";
import { Tokens } from "./accounts/Tokens";
import { Archive } from "./archive/Archive";
import { OldMatches } from "./archive/OldMatches";
import { Ledger } from "./coins/Ledger";
import { openDatabase, postgresAt, reserveConnections, sqliteIn } from "./data/openDatabase";
import { WorkerLock } from "./data/WorkerLock";
import { openServices } from "./http/openServices";
import { Sockets } from "./http/Sockets";
import { WorkQueue } from "./http/WorkQueue";
import { Log } from "./Log";
import { Matches } from "./matches/Matches";
import { PublicLobbies } from "./publicLobbies/PublicLobbies";
import { Replays } from "./replay/Replays";
import { openAccountBackend } from "./services/AccountBackend";
import type { Backend } from "./services/Backend";
import { openCompetitionBackend } from "./services/CompetitionBackend";
import { addDuelEvents } from "./services/contests/duelEvents";
import { addDuels } from "./services/contests/duels";
import { addEvents } from "./services/contests/events";
import { addLeaderboards } from "./services/contests/leaderboards";
import { addAssignments, addMatchmaking } from "./services/contests/matchmaking";
import { addRematches } from "./services/contests/rematches";
import { addGameSocket } from "./services/match/gameSocket";
import { addLobbyFeed } from "./services/match/lobbyFeed";
import { addNameReports } from "./services/match/nameReports";
import { addPrivateLobbies } from "./services/match/privateLobbies";
import { addSoloRecords } from "./services/match/soloRecords";
import { addVoice } from "./services/match/voice";
import { addDisplayNameReports } from "./services/player/displayNameReports";
import { addProfiles } from "./services/player/profiles";
import { addReferrals } from "./services/player/referrals";
import { addTutorial } from "./services/player/tutorial";
import { addUserMe } from "./services/player/userMe";
import { addCosmetics } from "./services/shop/cosmetics";
import { addPayments } from "./services/shop/payments";
import { addShop } from "./services/shop/shop";
import { addTestPayments } from "./services/shop/testPayments";
import { addWallet } from "./services/shop/wallet";
import { addGuestToken } from "./services/signIn/guestToken";
import { addKeySet } from "./services/signIn/keySet";
import { addLogout } from "./services/signIn/logout";
import { addPhoneSignIn } from "./services/signIn/phoneSignIn";
import { addRefresh } from "./services/signIn/refresh";
import { addTokenLogin } from "./services/signIn/tokenLogin";
import { addAnnouncements } from "./services/site/announcements";
import { addEnvironment } from "./services/site/environment";
import { addHealth } from "./services/site/health";
import { addTelemetry } from "./services/site/telemetry";
import type { Settings } from "./settings";
import { Wardrobe } from "./shop/Wardrobe";
import { Environment } from "./site/Environment";
import { addFiles, type PrepareMap } from "./site/files";
import { addPage, readBuiltPage } from "./site/page";
import { bundleThreadProgram } from "./threads/program";

/**
 * `startServer` calls each of these with the HTTP server and the backend. It does not wait for a
 * promise, so a new service has to add its routes before it returns.
 */
const services = [
  addEnvironment,
  addKeySet,
  addGuestToken,
  addRefresh,
  addLogout,
  addPhoneSignIn,
  addTokenLogin,
  addUserMe,
  addWallet,
  addShop,
  addPayments,
  addTestPayments,
  addReferrals,
  addProfiles,
  addTutorial,
  addPrivateLobbies,
  addCosmetics,
  addNameReports,
  addVoice,
  addDisplayNameReports,
  addDuels,
  addRematches,
  addAssignments,
  addLeaderboards,
  addEvents,
  addAnnouncements,
  addSoloRecords,
  addTelemetry,
  addHealth,
];

/** What a program can add to a server or replace. */
export interface ServerOptions {
  /**
   * Also given to the replays. Without it, map files are served just as they are in the folders.
   */
  prepareMap?: PrepareMap;
  /** Returns the HTML of the page: by default, of the built page. */
  readPage?(): Promise<string>;
  writeLog?(line: string): void;
  /** Replaces the database of the settings. */
  dialect?: Dialect;
}

export interface RunningServer {
  /**
   * The port that was really opened, which differs from the settings if they ask for port 0.
   */
  port: number;
  /**
   * The same object that the services use, so a test can create accounts or tokens without a
   * request.
   */
  backend: Backend;
  /** The next server with the same data resumes the matches. */
  close(): Promise<void>;
}

/** Resolves when the server accepts requests. */
export async function startServer(
  settings: Settings,
  {
    prepareMap,
    readPage = () => readBuiltPage(settings.siteFolders),
    writeLog = console.log,
    dialect: otherDialect,
  }: ServerOptions = {},
): Promise<RunningServer> {
  // Replays must use this build, even if the source files change while the server runs.
  if (settings.gitCommit !== "DEV") bundleThreadProgram();
  const log = new Log(writeLog);
  const environment = new Environment(settings);
  // A given dialect skips `dialectFor`, and with it the lock on the workers.
  const dialect = otherDialect ?? (await dialectFor(settings, environment, log));
  const database = await openDatabase(dialect);
  // A second handle, for the matches and the public lobbies. `close` has to destroy it as well as
  // `database`.
  const matchDatabase = reserveConnections(database, dialect);
  const archive = new Archive(database);
  const replays = new Replays(settings.siteFolders, prepareMap);
  const accounts = new Accounts(database);
  // Tokens get the same audience that the page and the environment reply tell to clients.
  const tokens = await Tokens.open(database, environment.audience);
  const wardrobe = await Wardrobe.open(database, settings.siteFolders);
  const ledger = new Ledger(database);
  const { serverConfig } = environment;
  const matches = new Matches(
    settings,
    serverConfig,
    log,
    matchDatabase,
    database,
    archive,
    replays,
  );
  const parts = { settings, log, database, tokens, wardrobe, archive, replays };
  const workQueue = new WorkQueue(settings);
  // The two spreads come first, so a field named below them wins over one of the same name. Fields
  // such as `careers`, `soloWins` and `matchmaker` come from the spreads.
  const backend: Backend = {
    ...(await openAccountBackend(parts)),
    ...openCompetitionBackend({ settings, log, database, ledger, matches }),
    settings,
    log,
    workQueue,
    environment,
    database,
    accounts,
    sessions: new Sessions(database),
    tokens,
    ledger,
    wardrobe,
    matches,
    archive,
  };

  const http = await openServices(log, workQueue);
  // All routes must be added before `listen`, because Fastify refuses new ones once it has
  // started.
  for (const addService of services) addService(http, backend);
  addPage(http, readPage, backend);
  await addFiles(http, settings.siteFolders, prepareMap);
  // Sockets use the HTTP server's own port.
  const sockets = new Sockets(http.server, settings, workQueue, log);
  addGameSocket(sockets, backend);
  addDuelEvents(sockets, backend);
  addMatchmaking(sockets, backend);
  const publicLobbies = new PublicLobbies(settings, backend.matches, matchDatabase, log);
  addLobbyFeed(sockets, publicLobbies);

  // Added before the matches resume, so that one decided soon after a restart is recorded too.
  backend.matches.onDecided.push((match) => backend.careers.record(match));
  const oldMatches = new OldMatches(database, settings.gitCommit, log);
  const repeatedTasks = [backend.duelWatch, backend.matchmaker, backend.events, oldMatches];
  // Whatever may still write stops first, and the databases go last. This also runs after a failed
  // start, so `stop` has to work for lobbies and tasks that were never started.
  const close = async () => {
    await publicLobbies.stop();
    for (const task of repeatedTasks) await task.stop();
    await replays.stop();
    await backend.matches.stop();
    // Before the HTTP server, since a Node server counts as closed only when all its connections
    // have ended.
    sockets.close();
    await http.close();
    await matchDatabase.destroy();
    await database.destroy();
  };
  try {
    // Before the port opens, so that returning players find their matches.
    await backend.matches.resume();
    // Not awaited, so the port does not have to wait for these checks.
    void backend.soloWins.checkAll();
    // After a restart, thousands of players connect at the same time.
    const backlog = 4096;
    await http.listen({ port: settings.port, host: settings.host ?? everyAddress(), backlog });
    // Not before the port is open, since a process that cannot open it would take the public lobbies
    // away from the others.
    await publicLobbies.start();
    for (const task of repeatedTasks) task.start();
  } catch (error) {
    // Otherwise the server would keep running, although no client can reach it.
    await close();
    // Thrown again so that the caller learns why the start failed.
    throw error;
  }
  // Asked of the server, since the system picks the port if the settings say 0. The address is an
  // object, not a string, because the server listens on a port and not on a pipe.
  const { port } = http.server.address() as AddressInfo;
  return { port, backend, close };
}

/**
 * Without a database address, the data is in SQLite in the data folder, and no workers are locked.
 * With one, several processes can share a Postgres database, each with its own workers.
 */
async function dialectFor(
  settings: Settings,
  { serverConfig }: Environment,
  log: Log,
): Promise<Dialect> {
  const { databaseUrl, dataFolder } = settings;
  if (!databaseUrl) return sqliteIn(dataFolder);
  const numWorkers = serverConfig.numWorkers();
  // By default this process takes all workers: if there are 3, the list is [0, 1, 2].
  const { workers = [...Array(numWorkers).keys()] } = settings;
  const onLost = (error: Error) => {
    log.error("another process has taken a worker of this one", {}, error);
    // Ends at once, without `close`: the worker now belongs to the other process, and two must not
    // run it at the same time.
    process.exit(1);
  };
  return postgresAt(databaseUrl, new WorkerLock(databaseUrl, workers, numWorkers, onLost));
}

/** "::" includes all IPv4 addresses, but only works on a machine with IPv6. */
function everyAddress(): string {
  const addresses = Object.values(networkInterfaces()).flat();
  // The loopback address "::1" counts as well, so a machine without an outside IPv6 address can
  // still get "::".
  return addresses.some((address) => address?.family === "IPv6") ? "::" : "0.0.0.0";
}
