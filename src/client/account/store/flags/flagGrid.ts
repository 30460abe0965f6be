/*
 * Draws the searchable grid of flags and decides for each tile whether the player can pick it,
 * must buy it or must sign in first. It holds no state: the caller passes the search, the account
 * and the running purchase, and gets clicks back through callbacks. The picture helpers are shared
 * with the flag button, so both address and replace pictures in the same way.
 */
import { html, nothing, type TemplateResult } from "lit";
import { repeat } from "lit/directives/repeat.js";
import {
  type FlagCatalogEntry,
  flagCatalog,
  flagPrice,
  ownsFlag,
} from "../../../../protocol/cosmetics/flagCatalog";
import type { UserMeResponse } from "../../../../protocol/services/account";
import { hasLinkedAccount } from "../../../api/services/userMe";
import { formatCoins } from "../../../foundation/text/numberTexts";
import { translate } from "../../../foundation/text/translate";

export const noFlag = "xx";
/**
 * Works before the definition of flagUrl further down because function declarations are hoisted.
 * The value is /flags/xx.svg.
 */
const noFlagUrl = flagUrl(noFlag);

export interface FlagGridParams {
  search: string;
  userMe: UserMeResponse | false;
  /** The flag whose purchase is running. Meanwhile, the player can't buy another one. */
  purchasing?: string | null;
  /**
   * Called for every unlocked tile, thus also for a flag with a price that the player already
   * owns.
   */
  onPickFree(code: string): void;
  onBuy(code: string): void;
  onSignIn(): void;
}

/**
 * Filtered once, when the module loads. Restricted flags are therefore not found by any search,
 * even if the player owns them.
 */
const offers = flagCatalog.filter((flag) => !flag.restricted);

/** The flags that match the search, each with its price for this player. */
export function renderFlagGrid(params: FlagGridParams): TemplateResult {
  const isSignedIn = hasLinkedAccount(params.userMe);
  // Without an account, or with one that lists no flares, the player counts as owning nothing.
  const flares = params.userMe ? (params.userMe.player.flares ?? []) : [];
  const found = offers.filter((flag) => flagMatchesSearch(flag, params.search));
  return html`
    <div class="flag-grid">
      ${repeat(
        found,
        ({ code }) => code,
        (flag) => renderFlagTile(flag, isSignedIn, flares, params),
      )}
    </div>
  `;
}

export function renderFlagSearch(search: string, onSearch: (event: Event) => void): TemplateResult {
  const label = translate("flag_input.search_flag");
  return html`
    <input
      type="search"
      class="flag-search"
      placeholder=${label}
      aria-label=${label}
      .value=${search}
      @input=${onSearch}
    />
  `;
}

function flagMatchesSearch({ name, code }: FlagCatalogEntry, search: string): boolean {
  // An empty search matches every flag, since each string includes the empty one. Spaces are not
  // trimmed, so they must match too.
  const query = search.toLowerCase();
  return name.toLowerCase().includes(query) || code.toLowerCase().includes(query);
}

function renderFlagTile(
  { code, name }: FlagCatalogEntry,
  isSignedIn: boolean,
  flares: readonly string[],
  { purchasing, onPickFree, onBuy, onSignIn }: FlagGridParams,
) {
  const price = flagPrice(code);
  // Without a linked account only "xx" can be picked, whatever the price of the others.
  const needsSignIn = !isSignedIn && code !== noFlag;
  // Excludes needsSignIn, so a tile never shows both extra buttons. For example, a signed-in
  // player sees a flag for 50 coins as locked until it is owned, while one for 0 coins is open at
  // once.
  const isLocked = isSignedIn && price > 0 && !ownsFlag(flares, code);
  return html`
    <div class="flag-tile">
      <button
        type="button"
        class="flag-choice"
        ?disabled=${needsSignIn || isLocked}
        @click=${() => onPickFree(code)}
      >
        <img src=${flagUrl(code)} alt="" loading="lazy" draggable="false" @error=${showNoFlag} />
        <span class="flag-name"><bdi>${name}</bdi></span>
        ${price > 0 ? html`<bdi class="flag-price">🪙 ${formatCoins(price)}</bdi>` : nothing}
        ${isLocked ? html`<span class="flag-hint">${translate("flag_input.locked")}</span>` : nothing}
      </button>
      ${
        needsSignIn
          ? html`
            <button type="button" class="skin-action" @click=${onSignIn}>
              ${translate("flag_input.sign_in_first")}
            </button>
          `
          : nothing
      }
      ${
        isLocked
          ? html`
            <button
              type="button"
              class="skin-action price"
              ?disabled=${Boolean(purchasing)}
              @click=${(event: Event) => {
                event.stopPropagation();
                onBuy(code);
              }}
            >
              ${translate(
                purchasing === code
                  ? "territory_patterns.purchase_in_progress"
                  : "flag_input.buy_with_wallet",
              )}
            </button>
          `
          : nothing
      }
    </div>
  `;
}

/** Escapes the code, which may contain spaces. */
export function flagUrl(code: string): string {
  // A code such as "a b" becomes /flags/a%20b.svg.
  return `/flags/${encodeURIComponent(code)}.svg`;
}

/** Replaces a flag that could not be loaded, unless it is the picture for "no flag" itself. */
export function showNoFlag({ target }: Event): void {
  const picture = target as HTMLImageElement;
  // The browser returns src as an absolute address, so only its end can be compared. Without the
  // check, a missing picture for "xx" would set itself again and fail in an endless loop.
  if (!picture.src.endsWith(noFlagUrl)) picture.src = noFlagUrl;
}
