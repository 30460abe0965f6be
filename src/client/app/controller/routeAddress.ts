/*
 * Turns a page address into one action: opening a lobby, a profile or the item store, handing a
 * purchase or login to its handler, or going back to the root page. On CrazyGames an invite is
 * tried first, and one with a valid game id ends the routing. Otherwise the hash and path are
 * tested in a fixed order, and the first match wins. An address that matches nothing changes
 * nothing.
 */
import { isValidId } from "../../../protocol/fieldSchemas";
import { type PageAddress, replaceAddress, withoutSlot } from "../../api/routing/pageAddress";
import { findElement } from "../../foundation/page/findElement";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { showPage } from "../../foundation/showPage";
import { wait } from "../../foundation/wait";
import { loadElement } from "../loadElements";
import { openItemStore } from "./itemStore";
import { openJoinView } from "./lobbyPages";
import { routePurchase, routeTokenLogin } from "./purchaseRoutes";

const inviteDelayMs = 2000;

/** Opens the page, lobby or purchase that a link names. Links are untrusted input. */
export async function routeAddress(address: PageAddress): Promise<void> {
  if (crazyGames.isOnCrazyGames() && (await followInvite())) return;
  // Not awaited, so the address is routed at once, and the page for hosting opens later if the
  // answer is yes.
  void crazyGames.isInstantMultiplayer().then((isWanted) => {
    if (!isWanted) return;
    console.log("CrazyGames: joining instant multiplayer lobby from CrazyGames");
    showPage("page-host-lobby");
  });

  const { pathname, search } = address;
  const hash = decodeHash(address.hash);
  const clearHash = () => replaceAddress(pathname + search);
  // Takes what follows the first question mark of the hash and puts back any later ones:
  // `#token-login?token-login=abc` gives the parameter `token-login` with the value `abc`.
  const params = new URLSearchParams(hash.split("?").slice(1).join("?"));
  const gameID = gameIdOfPath(pathname);
  // Matched against the raw hash and decoded afterwards, so that an encoded slash (`%2F`) does not
  // cut the id short.
  const publicId = /^#profile\/([^/?#]+)/.exec(address.hash)?.[1];

  if (hash.startsWith("#purchase-completed")) {
    routePurchase(params, clearHash);
  } else if (publicId) {
    await openProfile(decodeHash(publicId));
  } else if (hash.startsWith("#token-login")) {
    routeTokenLogin(params.get("token-login"), clearHash);
  } else if (gameID) {
    console.log(`joining lobby ${gameID}`);
    await openJoinView(gameID);
  } else if (hash.startsWith("#affiliate=")) {
    // The hash goes even if no code follows it, but the store opens only with a code.
    clearHash();
    const code = hash.slice("#affiliate=".length);
    if (code) await openItemStore(code);
  } else if (hash.startsWith("#refresh")) {
    // `replace` removes this entry from the history, so that Back does not return here.
    location.replace("/");
  }
}

function decodeHash(hash: string): string {
  try {
    return decodeURIComponent(hash);
  } catch {
    console.warn("The part of the link after # is invalid");
    return "";
  }
}

function gameIdOfPath(pathname: string): string | null {
  // Accepts an optional prefix of `/w` and digits and ignores later segments: `/w3/game/abc/x`
  // gives `abc`, which must then pass `isValidId`.
  const gameID = /^(?:\/w\d+)?\/game\/([^/]+)/.exec(withoutSlot(pathname))?.[1];
  return gameID && isValidId(gameID) ? gameID : null;
}

async function followInvite(): Promise<boolean> {
  const gameID = await crazyGames.getInviteGameId();
  console.log("got game id", gameID);
  // With `false`, `routeAddress` goes on to the address itself.
  if (!gameID || !isValidId(gameID)) return false;
  console.log("game parsed successfully");
  await wait(inviteDelayMs);
  await openJoinView(gameID);
  console.log(`CrazyGames: joining lobby ${gameID} from invite param`);
  return true;
}

export async function openProfile(publicId: string): Promise<void> {
  // The element has `openForPublicId` only once its class is registered.
  await loadElement("player-profile-modal");
  findElement("player-profile-modal")?.openForPublicId(publicId);
}
