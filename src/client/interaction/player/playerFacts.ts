/*
 * Renders the upper, informative part of a player's card: `renderIdentity` shows who the player
 * is, `renderFacts` what they own and how they stand with others. Both read the `PlayerView`
 * objects of the `CardContext` at each render and store nothing, so countdowns move on only when
 * the card is rendered again. Helpers return `nothing` for facts that don't apply. Times arrive in
 * ticks and are divided by 10 to get seconds.
 */
import { html, nothing, type TemplateResult } from "lit";
import { flagCatalog } from "../../../protocol/cosmetics/flagCatalog";
import { PlayerType, Relation } from "../../../protocol/vocabulary";
import { formatNumber, formatTroops } from "../../../simulation/basics/formatNumber";
import type { TextKey } from "../../foundation/text/textKeys";
import { formatDurationShort } from "../../foundation/text/timeTexts";
import { translate } from "../../foundation/text/translate";
import { hudIcon } from "../../hud/panel/hudIcon";
import { swapRocketDirection } from "../../session/UiState";
import type { PlayerView } from "../../session/view/PlayerView";
import type { CardContext } from "./playerActions";
import "./UiDivider";

/**
 * From this many seconds down, the dot beside the traitor's countdown pulses.
 */
const TRAITOR_PULSE_SECONDS = 10;

/**
 * Partial on purpose of the lookup: a type without an entry yields undefined, and `renderIdentity`
 * then leaves out the chip.
 */
const kinds: Partial<Record<PlayerType, { sign: string; key: TextKey }>> = {
  [PlayerType.Nation]: { sign: "🏛️", key: "player_type.nation" },
  [PlayerType.Bot]: { sign: "⚔️", key: "player_type.bot" },
};

/**
 * A full `Record`, so a relation added to the enum fails to compile until it gets a text and a
 * colour here.
 */
const relations: Record<Relation, { key: TextKey; color: string }> = {
  [Relation.Hostile]: { key: "relation.hostile", color: "bg-red-500/30 text-red-200" },
  [Relation.Distrustful]: { key: "relation.distrustful", color: "bg-red-400/20 text-red-200" },
  [Relation.Neutral]: { key: "relation.neutral", color: "bg-white/10 text-gray-200" },
  [Relation.Friendly]: { key: "relation.friendly", color: "bg-emerald-500/25 text-emerald-200" },
};

/** The player's flag, name and kind, and the relation to the player at this page. */
export function renderIdentity(card: CardContext): TemplateResult {
  // A traitor's chip takes the place of the relation, so the two never appear together. If neither
  // chip nor kind is drawn, the row contains no span and its CSS class hides it.
  const { target } = card;
  const name = target.displayName();
  const kind = kinds[target.type()];
  return html`
    ${renderFlag(target.cosmetics.flag)}
    <div class="min-w-0 flex-1">
      <h2 class="truncate text-xl font-bold text-white" dir="auto" title=${name}>${name}</h2>
      <div class="flex flex-wrap gap-1 not-has-[span]:hidden">
        ${kind ? html`<span class="chip">${kind.sign} ${translate(kind.key)}</span>` : nothing}
        ${target.isTraitor() ? renderTraitor(target) : renderRelation(card)}
      </div>
    </div>
  `;
}

/** Only flags of the catalog have a picture. Flags that players design appear on the map only. */
function renderFlag(code: string | undefined): TemplateResult | typeof nothing {
  // A player without a flag has an undefined code, which matches no entry, so nothing is drawn. If
  // the picture of a known flag fails to load, the image removes itself instead of showing a
  // broken icon.
  const flag = flagCatalog.find((entry) => entry.code === code);
  if (!flag) return nothing;
  return html`
    <img
      class="size-11 shrink-0 rounded-full object-cover ring-1 ring-white/40"
      src="/flags/${encodeURIComponent(flag.code)}.svg"
      alt=${flag.name || "Flag"}
      @error=${({ target }: Event) => (target as HTMLElement).remove()}
    />
  `;
}

function renderTraitor(target: PlayerView): TemplateResult {
  // Rounded up, so the countdown doesn't reach 0 while ticks remain: 95 ticks show 10 seconds and
  // pulse, 101 ticks show 11 and don't. At 0 the chip stays, but without a time.
  const seconds = Math.ceil(target.getTraitorRemainingTicks() / 10);
  const pulse = seconds <= TRAITOR_PULSE_SECONDS ? "animate-pulse" : "";
  return html`
    <span class="chip bg-red-600/40 text-red-100" role="status">
      ${hudIcon("TraitorIconWhite", "size-4")} ${translate("player_panel.traitor")}
      ${
        seconds > 0
          ? html`<i class="size-1.5 rounded-full bg-red-300 ${pulse}"></i>
            <b class="hud-figure" dir="auto">${formatDurationShort(seconds)}</b>`
          : nothing
      }
    </span>
  `;
}

/** Only nations show what they think of the player, and only while they aren't allies. */
function renderRelation({ me, target, relation }: CardContext): TemplateResult | typeof nothing {
  const isSecret = target.type() !== PlayerType.Nation || target.isAlliedWith(me);
  // Null means not loaded yet, which differs from `Relation.Neutral`: the chip stays away rather
  // than showing a relation that may be wrong.
  if (isSecret || relation === null) return nothing;
  const { key, color } = relations[relation];
  return html`<span class="chip ${color}">${translate(key)}</span>`;
}

/** The player's resources, trade and alliances. */
export function renderFacts(card: CardContext): TemplateResult {
  const { me, target } = card;
  // Sets both the text and the colour of the trading figure below, so that they can't disagree.
  const trades = !target.hasEmbargoAgainst(me);
  return html`
    <dl class="figures">
      ${renderFigure("💰", "player_panel.gold", formatNumber(target.gold()))}
      ${renderFigure("🛡️", "player_panel.troops", formatTroops(target.troops()))}
    </dl>
    ${target === me ? renderRocketDirection(card) : nothing}
    <ui-divider></ui-divider>
    <dl class="figures">
      ${renderFigure("⚠️", "player_panel.betrayals", target.betrayals())}
      ${renderFigure(
        "⚓",
        "player_panel.trading",
        translate(trades ? "player_panel.active" : "player_panel.stopped"),
        trades ? "text-blue-300" : "text-amber-300",
      )}
    </dl>
    <ui-divider></ui-divider>
    ${renderAlliances(target)} ${renderAllianceExpiry(card)}
  `;
}

/**
 * Expects a value that is already formatted or translated. `translate="no"` keeps the browser's
 * page translation away from it.
 */
function renderFigure(
  sign: string,
  key: TextKey,
  value: string | number,
  color = "text-white",
): TemplateResult {
  return html`
    <div>
      <dt><span aria-hidden="true">${sign}</span> ${translate(key)}</dt>
      <dd class="hud-figure ${color}" translate="no">${value}</dd>
    </div>
  `;
}

/**
 * Shown only on the player's own card, as the direction is a setting in `uiState` and not a
 * property of the target. The text tells the direction at the time of the render.
 */
function renderRocketDirection({ match }: CardContext): TemplateResult {
  const { uiState, eventBus } = match;
  const isUp = uiState.rocketDirectionUp;
  return html`
    <ui-divider></ui-divider>
    <button
      type="button"
      class="hud-button w-full justify-between bg-white/5 px-3 py-1.5"
      @click=${() => swapRocketDirection(uiState, eventBus)}
    >
      <span class="text-left">
        <b class="block text-white">${translate("player_panel.flip_rocket_trajectory")}</b>
        <small>${translate(isUp ? "player_panel.arc_up" : "player_panel.arc_down")}</small>
      </span>
      <span aria-hidden="true" class="text-xl">🔀</span>
    </button>
  `;
}

function renderAlliances(target: PlayerView): TemplateResult {
  // `map` makes a new array, so sorting leaves the one from `allies()` alone. With the sensitivity
  // "base", upper case and accents don't count: "Émile" and "emile" rank as equal.
  const names = target
    .allies()
    .map((ally) => ally.displayName())
    .sort((a, b) => a.localeCompare(b, undefined, { sensitivity: "base" }));
  return html`
    <h3 class="flex items-center gap-2 text-sm">
      ${translate("player_panel.alliances")} <span class="chip">${names.length}</span>
    </h3>
    <div class="flex max-h-36 flex-wrap gap-1 overflow-y-auto pt-1.5 text-sm" translate="no">
      ${
        names.length > 0
          ? names.map((name) => html`<span class="chip max-w-full" dir="auto">${name}</span>`)
          : html`<span class="text-white/60">${translate("common.none")}</span>`
      }
    </div>
  `;
}

/** The remaining time of the alliance between the player at this page and the target. */
function renderAllianceExpiry({ match, actions }: CardContext): TemplateResult | typeof nothing {
  const expiresAt = actions?.interaction?.allianceInfo?.expiresAt;
  // Without an alliance time the difference counts as 0, so it is treated like an expired one and
  // nothing is drawn. An expiry at tick 1250 seen at tick 1000 leaves 250 ticks, shown as 25
  // seconds in red.
  const ticks = expiresAt === undefined ? 0 : expiresAt - match.game.ticks();
  if (ticks <= 0) return nothing;
  // Rounded down, unlike the traitor's countdown, so the last 9 ticks show 0 seconds.
  const seconds = Math.floor(ticks / 10);
  return html`
    <p class="flex items-center justify-between gap-2 pt-2 text-sm">
      ${translate("player_panel.alliance_time_remaining")}
      <b class="chip hud-figure ${expiryColor(seconds)}" dir="auto">${formatDurationShort(seconds)}</b>
    </p>
  `;
}

/**
 * Both bounds belong to the more urgent colour: 30 seconds are red, 31 to 60 yellow, and 61 or
 * more green.
 */
function expiryColor(seconds: number): string {
  if (seconds <= 30) return "bg-red-500/30 text-red-200";
  return seconds <= 60 ? "bg-yellow-500/25 text-yellow-200" : "bg-emerald-500/25 text-emerald-200";
}
