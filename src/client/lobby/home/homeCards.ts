/*
 * Builds the contents of the home screen's cards as Lit templates: for an action, for an open
 * lobby and for a tier without one. The functions keep no state. Texts, text direction, house
 * bonuses and times are read or passed in at each call, so a countdown moves only when the caller
 * renders again. Lobby and placeholder cards share the badges for fees and prizes, and all three
 * kinds wrap their texts with renderCopy.
 */
import { html, nothing, type TemplateResult } from "lit";
import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import {
  computeNetPrize,
  countRealClients,
  type PublicGameType,
  publicTierFee,
} from "../../../protocol/lobby/tiers";
import { publicGameModifierBadgeTexts, translateMapName } from "../../foundation/text/matchLabels";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { formatDurationShort } from "../../foundation/text/timeTexts";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { countdownText, getLobbyTitle, opensWithinText, secondsUntilStart } from "./lobbyTexts";
import { getPublic10HouseBonusCoins, getPublic100HouseBonusCoins } from "./publicTiers";

/** One card of the home screen, with what a press on the card does. */
export interface HomeCard {
  content: TemplateResult;
  /** Also the background of the page while the card is in the middle. */
  picture?: string;
  /** A press on the card does nothing. */
  disabled?: boolean;
  /** The player cannot join now. A press on the card shows the reason. */
  dimmed?: boolean;
  /** The tier has no open lobby now. */
  isPlaceholder?: boolean;
  act?: () => void;
}

/** The prizes, in coins, of tiers in which the prize does not depend on the players. */
const fixedNetPrizes: Partial<Record<PublicGameType, number>> = { public_1: 100 };

/**
 * Builds the text keys from the tier, such as public_tier.public_1.name, so each tier needs both
 * texts under its exact name.
 */
export function getTierBranding(tier: PublicGameType): { name: string; subtitle: string } {
  return {
    name: translate(`public_tier.${tier}.name`),
    subtitle: translate(`public_tier.${tier}.subtitle`),
  };
}

/**
 * The picture has an empty alt text, because the title on the card already names the action.
 */
export function actionCardContent(titleKey: TextKey, subtitleKey: TextKey, picture: string) {
  return html`
    <img class="home-card-picture" loading="lazy" src=${picture} alt="" draggable="false" />
    ${renderCopy(html`
      <strong class="home-card-title">${translate(titleKey)}</strong>
      <span class="home-card-subtitle">${translate(subtitleKey)}</span>
    `)}
  `;
}

export interface LobbyView {
  tier: PublicGameType;
  lobby: PublicLobbyInfo;
  /** The current time on the server's clock, in milliseconds. */
  serverTime: number;
  /** In seconds. */
  defaultLobbyTime: number;
  /**
   * Chooses between the picture classes `whole` and `map`.
   */
  isMapElongated: boolean;
}

/**
 * Undefined while the lobby has no game config. The card then has no picture.
 */
export function lobbyPicture({ gameConfig }: PublicLobbyInfo): string | undefined {
  return gameConfig && cachedMapLoader.getMapData(gameConfig.gameMap).webpPath;
}

export function lobbyCardContent(view: LobbyView) {
  const { tier, lobby, serverTime, defaultLobbyTime } = view;
  const { name, subtitle } = getTierBranding(tier);
  const secondsLeft = secondsUntilStart(lobby, serverTime);
  // Both the map name and the mode can be missing, and their lines are then left out. The
  // picture's alt text falls back to `map`.
  const mapName = translateMapName(lobby.gameConfig?.gameMap);
  const mode = getLobbyTitle(lobby);
  const picture = lobbyPicture(lobby);
  return html`
    ${
      picture
        ? html`<img
          class="home-card-picture ${view.isMapElongated ? "whole" : "map"}"
          loading="lazy"
          src=${picture}
          alt=${mapName ?? "map"}
          draggable="false"
        />`
        : nothing
    }
    <span class="home-card-top" dir=${textDirection()}>
      <span class="home-badge">
        ${icon("clock", "size-[1.2em]")} ${countdownText(lobby, secondsLeft, defaultLobbyTime)}
      </span>
      ${renderModifiers(lobby)}
    </span>
    ${renderCopy(html`
      <span class="home-badges">
        ${renderPlayerCount(lobby)} ${renderStakes(tier, lobby)}
      </span>
      ${renderInvitation(lobby, secondsLeft, defaultLobbyTime)}
      ${mapName ? html`<span class="home-card-map">${mapName}</span>` : nothing}
      <strong class="home-card-title">${name}</strong>
      <span class="home-card-subtitle">${subtitle}</span>
      ${mode ? html`<span class="home-card-mode">${mode}</span>` : nothing}
    `)}
  `;
}

/** The content of a card while its tier has no open lobby. */
export function placeholderContent(tier: PublicGameType, defaultLobbyTime: number) {
  const { name, subtitle } = getTierBranding(tier);
  // Only public_1 has a fixed prize, so its card shows ~100. The cards of public_10 and public_100
  // show their house bonus if it is above 0, and other tiers show just the fee.
  const fixedPrize = fixedNetPrizes[tier];
  const houseBonus = expectedHouseBonus(tier);
  return html`
    <img class="home-card-picture" loading="lazy" src="/images/RandomMap.webp" alt="" draggable="false" />
    ${renderCopy(html`
      <span class="home-badges">
        ${renderFee(tier)}
        ${fixedPrize ? renderCoins("public_lobby.prize_net_badge", `~${localNumber(fixedPrize)}`) : nothing}
        ${houseBonus > 0 ? renderCoins("public_lobby.pool_badge", `~${localNumber(houseBonus)}`) : nothing}
      </span>
      <span class="home-card-hint">${opensWithinText(defaultLobbyTime)}</span>
      <strong class="home-card-title">${name}</strong>
      <span class="home-card-subtitle">${subtitle}</span>
    `)}
  `;
}

/** The rail runs from left to right in every language, but texts on cards follow the language. */
function renderCopy(texts: TemplateResult) {
  return html`<span class="home-card-copy" dir=${textDirection()}>${texts}</span>`;
}

/**
 * Read at each call, so a change of direction takes effect with the next render. An empty `dir`
 * counts as left to right.
 */
const textDirection = () => document.documentElement.dir || "ltr";

/**
 * The house bonus to announce before a lobby exists. 0 means that no badge is drawn.
 */
function expectedHouseBonus(tier: PublicGameType): number {
  if (tier === "public_10") return getPublic10HouseBonusCoins();
  return tier === "public_100" ? getPublic100HouseBonusCoins() : 0;
}

function renderModifiers({ gameConfig }: PublicLobbyInfo) {
  const texts = publicGameModifierBadgeTexts(gameConfig?.publicGameModifiers);
  if (texts.length === 0) return nothing;
  // Sorts by the length of the displayed texts, so the order of the badges can differ between
  // languages.
  texts.sort((a, b) => a.length - b.length);
  return html`
    <span class="home-card-modifiers">
      ${texts.map((text) => html`<span class="home-badge">${text}</span>`)}
    </span>
  `;
}

function renderPlayerCount({ publicGameType, numClients, gameConfig }: PublicLobbyInfo) {
  if (publicGameType === "public_1") return nothing;
  const count = localNumber(numClients);
  // With a capacity, the badge reads like 3/10. Without one, or with 0, it shows the count alone.
  const capacity = gameConfig?.maxPlayers;
  return html`
    <span class="home-badge">
      ${icon("players", "size-[1.2em]")}<span class="ltr-number"
        >${capacity ? `${count}/${localNumber(capacity)}` : count}</span
      >
    </span>
  `;
}

function renderStakes(tier: PublicGameType, lobby: PublicLobbyInfo) {
  const fixedNetPrize = fixedNetPrizes[tier];
  // The prize rests on countRealClients, while the player badge shows numClients, so the two need
  // not agree.
  const prize = computeNetPrize({
    fixedNetPrize,
    entryFee: publicTierFee(tier),
    eligibleEntrants: countRealClients(lobby),
    housePrizePoolBonus: lobby.gameConfig?.housePrizePoolBonus,
  });
  // A prize that depends on the players stays hidden while the lobby is empty. The fixed prize of
  // public_1 shows even then.
  const isPrizeKnown = fixedNetPrize !== undefined || lobby.numClients > 0;
  // With the table above, public_1 gets the label for a net prize and every other tier the one for
  // a pool.
  const prizeKey = fixedNetPrize ? "public_lobby.prize_net_badge" : "public_lobby.pool_badge";
  return html`
    ${renderFee(tier)}
    ${prize !== undefined && isPrizeKnown ? renderCoins(prizeKey, `~${localNumber(prize)}`) : nothing}
  `;
}

const renderFee = (tier: PublicGameType) =>
  renderCoins("public_lobby.fee_badge", localNumber(publicTierFee(tier)));

/**
 * Takes the amount as finished text, so the caller decides on the number format. Callers put `~`
 * before prizes but not before fees.
 */
function renderCoins(labelKey: TextKey, amount: string) {
  return html`
    <span class="home-badge coins">
      <img class="size-[1.2em]" src="/images/GoldCoinIcon.svg" alt="🪙" draggable="false" />
      ${translate(labelKey)} <b>${amount}</b>
    </span>
  `;
}

function renderInvitation(
  { numClients }: PublicLobbyInfo,
  secondsLeft: number | undefined,
  defaultLobbyTime: number,
) {
  // The hint addresses the first player, so it goes as soon as anyone has joined.
  if (numClients > 0) return nothing;
  // Both undefined and 0 seconds lead to the text with the default lobby time. With 42 seconds
  // left, the hint gives the time until the start instead.
  const text = secondsLeft
    ? translate("public_lobby.be_first_starts_in", { time: formatDurationShort(secondsLeft) })
    : opensWithinText(defaultLobbyTime);
  return html`<span class="home-card-hint">${text}</span>`;
}
