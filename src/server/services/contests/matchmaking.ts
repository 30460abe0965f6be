/*
 * Lets players search for a ranked match over a socket, and look up or cancel that search over
 * HTTP. A socket has to send a join message first; beginSearch checks its token and account,
 * stores a search and hands it to the matchmaker together with functions to send and close. Later
 * the page accepts an assignment on the same socket. Closing the socket removes the search, except
 * when it closes with restartCode. The HTTP routes need only the id of the search and its owner's
 * sign-in.
 */
import { z } from "zod";
import {
  MATCHMAKING_PROTOCOL_VERSION,
  type MatchmakingAssignmentStatus,
  type MatchmakingClientMessage,
  MatchmakingClientMessageSchema,
  type MatchmakingErrorCode,
  type MatchmakingJoinMessage,
} from "../../../protocol/services/matchmaking";
import { firstRating } from "../../boards/exchangePoints";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { restartCode, type Sockets } from "../../http/Sockets";
import { originOf } from "../../http/sender";
import type { SearchSocket } from "../../ranked/Matchmaker";
import type { Search } from "../../ranked/Searches";
import { Allowance } from "../../sharing/Allowance";
import { activeSlot } from "../../site/Environment";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

/**
 * A socket that has sent no join message by then is closed as unauthorized, so idle connections do
 * not pile up.
 */
const maxJoinMs = 15_000;
/** A page sends only two messages in all. */
const maxMessagesInSecond = 10;

const params = z.object({ id: z.guid() });
const body = z.object({ reason: z.string().max(100) });

/** Shows and cancels a search whose socket is closed. */
export function addAssignments(services: Services, backend: Backend): void {
  const { searches } = backend;
  // Another player's search gets the same 404 as an unknown id.
  const ownSearch = async (id: string, playerId: string): Promise<Search> => {
    const [search] = await searches.find([id]);
    if (search?.playerId === playerId) return search;
    throw new HttpError(404, "not_found", "You have no such search.");
  };

  services.get(
    "/matchmaking/assignments/:id/status",
    { schema: { params } },
    async ({ raw, params: { id } }): Promise<MatchmakingAssignmentStatus> => {
      const account = await signedInAccount(raw, backend);
      const { status, gameId } = await ownSearch(id, account.id);
      // Until there is a game, the reply has neither a game id nor a deployment slot.
      if (!gameId) return { status, assignmentId: id };
      return { status, assignmentId: id, gameId, deploymentSlot: activeSlot };
    },
  );

  services.post(
    "/matchmaking/assignments/:id/cancel",
    { schema: { params, body } },
    async ({ raw, params: { id } }) => {
      const account = await signedInAccount(raw, backend);
      // The result is not needed, but the call has to come first: searches.cancel receives only
      // the id and cannot tell whose search it is.
      await ownSearch(id, account.id);
      if (await searches.cancel(id)) return {};
      throw new HttpError(409, "invalid_state", "The search is over, or has led to a match.");
    },
  );
}

export function addMatchmaking(sockets: Sockets, backend: Backend): void {
  const { accounts, duels, log, matchmaker, ratings, searches, settings, tokens } = backend;

  sockets.on(/^\/matchmaking\/join$/, (socket, request, client) => {
    let searchSocket: SearchSocket | undefined;
    let hasJoined = false;
    // Each player has only one search.
    client.isInUse = () => searchSocket !== undefined;
    // The reason travels in an error message, since the socket closes with the normal code 1000
    // either way. Without a code, it closes silently.
    const close = (code?: MatchmakingErrorCode) => {
      if (code && socket.readyState === socket.OPEN) {
        socket.send(JSON.stringify({ type: "error", code }));
      }
      socket.close(1000);
    };
    const joinTimer = setTimeout(() => close("unauthorized"), maxJoinMs);

    const beginSearch = async (
      message: MatchmakingJoinMessage,
    ): Promise<MatchmakingErrorCode | undefined> => {
      // A page that sends no version counts as version 1.
      if ((message.protocolVersion ?? 1) < MATCHMAKING_PROTOCOL_VERSION) return "upgrade_required";
      const claims = await tokens.check(message.jwt, originOf(request, settings));
      // Guests get a code of their own, before any account is looked up. A token that fails the
      // check has no claims and ends as unauthorized below.
      if (claims?.auth_level === "guest") return "guest_forbidden";
      const account = claims && (await accounts.find(claims.sub));
      if (!account || account.isDisabled) return "unauthorized";
      if (await duels.liveOf(account.id)) return "duel_committed";
      // The checks above take time. If the player has left by now, no search is stored at all.
      if (socket.readyState !== socket.OPEN) return undefined;
      const rating = (await ratings.of("1v1", account.id))?.rating ?? firstRating;
      const search = await searches.begin(account.id, rating);
      searchSocket = { search, send: (message) => socket.send(JSON.stringify(message)), close };
      // If the socket closed during searches.begin, its close handler ran while searchSocket was
      // still unset and removed nothing. The check below makes up for that.
      matchmaker.add(searchSocket);
      // The player may have left meanwhile.
      if (socket.readyState !== socket.OPEN) await matchmaker.remove(searchSocket);
      return undefined;
    };

    const fail = (error: unknown) => {
      log.error("search failed", {}, error);
      close("service_unavailable");
    };
    socket.on("close", (code) => {
      clearTimeout(joinTimer);
      if (searchSocket && code !== restartCode) matchmaker.remove(searchSocket).catch(fail);
    });
    const allowance = new Allowance(maxMessagesInSecond);
    return (text) => {
      // Each message is counted before it is parsed.
      if (!allowance.spend()) {
        close("rate_limited");
        return;
      }
      const message = parseMessage(text);
      if (!message) close("malformed");
      else if (message.type === "join" && !hasJoined) {
        // This is set before the checks begin, so a second join message is ignored even while the
        // first is still being checked.
        hasJoined = true;
        clearTimeout(joinTimer);
        // A returned code refuses the player and closes the socket, while undefined leaves it open
        // for the search. A thrown error is logged and reported as service_unavailable.
        client.ask(() => beginSearch(message)).then((code) => code && close(code), fail);
      } else if (
        message.type === "accept-assignment" &&
        searchSocket?.search.id === message.assignmentId
      ) {
        // Only the id of this socket's own search gets here. An accept message with another id is
        // ignored without an answer.
        matchmaker.accept(searchSocket).catch(fail);
      }
    };
  });
}

/**
 * Text that is not JSON and JSON of the wrong shape both give undefined, because safeParse has no
 * data when it fails.
 */
function parseMessage(text: string): MatchmakingClientMessage | undefined {
  try {
    return MatchmakingClientMessageSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
