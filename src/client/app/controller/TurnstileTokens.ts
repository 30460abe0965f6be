/*
 * Obtains the Turnstile tokens that joins need. A prefetch starts one request early and keeps its
 * promise; a later join awaits that promise, clears it and uses the token if it is still fresh.
 * Otherwise the join requests a new one. Both routes wait for the widget script, read the site key
 * from the server config and render the widget into the same container.
 */
import { GameEnv } from "../../../protocol/site/serverConfig";
import { GameType } from "../../../protocol/vocabulary";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { translate } from "../../foundation/text/translate";
import { wait } from "../../foundation/wait";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";

/** The object that the script of the bot check puts on the window. */
interface TurnstileWidget {
  render(
    container: string,
    options: {
      sitekey: string;
      size: "normal";
      appearance: "interaction-only";
      theme: "light";
      callback(token: string): void;
      "error-callback"(code: string): void;
    },
  ): string;
  execute(container: string): void;
  remove(widgetId: string): void;
}

declare global {
  interface Window {
    turnstile?: TurnstileWidget;
  }
}

export interface TurnstileToken {
  token: string;
  /** In milliseconds since the epoch. */
  createdAt: number;
}

/**
 * Three minutes: a token created at 1,000,000 is used up to 1,179,999 and replaced from 1,180,000
 * on.
 */
const TURNSTILE_TOKEN_MAX_AGE_MS = 180_000;
/**
 * With 100 ms between polls, the wait for the script ends after about 10 seconds.
 */
const maxScriptPolls = 100;
const scriptPollMs = 100;
const container = "#turnstile-container";

/** Gets tokens that prove to the game server that a human joins. The first is fetched early. */
export class TurnstileTokens {
  private prefetched: Promise<TurnstileToken | null> | null = null;

  prefetch(): void {
    if (isAppMode() || isSwitchedOff()) return;
    // Turning a failure into null avoids an unhandled rejection while no join awaits the promise.
    // The join that awaits it later gets no token instead of an error.
    this.prefetched = fetchTurnstileToken().catch(() => null);
  }

  async getTurnstileToken({ gameStartInfo }: JoinLobbyDetail): Promise<string | null> {
    if (gameStartInfo?.config.gameType === GameType.Singleplayer) return null;
    if (isAppMode() || isSwitchedOff()) return null;
    if ((await loadServerConfig()).env() === GameEnv.Dev) return null;

    const { prefetched } = this;
    if (!prefetched || crazyGames.isOnCrazyGames()) {
      console.log("No prefetched turnstile token, getting new token");
      return fetchNewToken();
    }
    const held = await prefetched;
    // Turnstile accepts a token only once, so the next join must not find this one.
    this.prefetched = null;
    if (!held) {
      console.log("No turnstile token");
      return null;
    }
    if (Date.now() < held.createdAt + TURNSTILE_TOKEN_MAX_AGE_MS) {
      console.log("Prefetched turnstile token is valid");
      return held.token;
    }
    console.log("Turnstile token expired, getting new token");
    return fetchNewToken();
  }
}

function isSwitchedOff(): boolean {
  // Only an explicit false counts: without a config or this setting, the check stays on.
  return getRuntimeAuthConfig()?.turnstileEnabled === false;
}

/**
 * Unlike the prefetch, this passes a widget error on to the caller. Null means that the script did
 * not load.
 */
async function fetchNewToken(): Promise<string | null> {
  return (await fetchTurnstileToken())?.token ?? null;
}

/** Null when the script of the bot check did not load. */
async function fetchTurnstileToken(): Promise<TurnstileToken | null> {
  for (let polls = 0; !window.turnstile && polls < maxScriptPolls; polls++) {
    await wait(scriptPollMs);
  }
  const widget = window.turnstile;
  if (!widget) return null;
  const sitekey = (await loadServerConfig()).turnstileSiteKey();
  return new Promise((resolve, reject) => {
    const id = widget.render(container, {
      sitekey,
      size: "normal",
      appearance: "interaction-only",
      theme: "light",
      callback: (token) => {
        // Removing the widget on success and on error leaves the container empty for the next
        // request.
        widget.remove(id);
        resolve({ token, createdAt: Date.now() });
      },
      "error-callback": (code) => {
        widget.remove(id);
        console.error(`Turnstile error: ${code}`);
        alert(translate("error_modal.verification_failed", { code }));
        reject(new Error(`Turnstile failed: ${code}`));
      },
    });
    widget.execute(container);
  });
}
