/*
 * Draws two short panels with lit: one for the owner of a piece of land, one for a ship. Both take
 * their figures from the game's views at the moment of the call and keep no state of their own, so
 * a caller has to render again to show newer numbers. Text goes through the translation helpers,
 * while troops, gold and health go through number formatters. The colour of a player's name
 * follows from friendship first and then from the relation between a nation and the viewer, who
 * may be absent.
 */
import { html, nothing, type TemplateResult } from "lit";
import { PlayerType, Relation, UnitType } from "../../../protocol/vocabulary";
import { formatNumber, formatTroops } from "../../../simulation/basics/formatNumber";
import { teamColorName } from "../../foundation/text/matchLabels";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey, TextKeyPart } from "../../foundation/text/textKeys";
import { formatDurationShort } from "../../foundation/text/timeTexts";
import { translate } from "../../foundation/text/translate";
import { unitName } from "../../foundation/text/unitName";
import { buildEntriesOf } from "../../hud/building/buildTable";
import { hudIcon } from "../../hud/panel/hudIcon";
import { renderTroopBar } from "../../hud/panel/troopBar";
import { findLargestPlayer, getPlayerIcons } from "../../render/names/playerIcons";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";
import type { PlayerRelations } from "./PlayerRelations";

/**
 * Built once when the module loads. Units that the match has disabled are therefore filtered out
 * at render time, where the rules are known.
 */
const countedUnits = buildEntriesOf([
  UnitType.City,
  UnitType.Factory,
  UnitType.Port,
  UnitType.MissileSilo,
  UnitType.SAMLauncher,
  UnitType.Warship,
]);

/**
 * The `Record` type makes a missing player type a compile error. Humans use the key that ends in
 * "player".
 */
const kindKeys: Record<PlayerType, TextKey> = {
  [PlayerType.Bot]: "player_type.bot",
  [PlayerType.Nation]: "player_type.nation",
  [PlayerType.Human]: "player_type.player",
};

/**
 * Tailwind classes for the player's name. The friendly colour also serves for friends of any
 * player type, not just for nations.
 */
const relationColors: Record<Relation, string> = {
  [Relation.Hostile]: "text-red-500",
  [Relation.Distrustful]: "text-red-300",
  [Relation.Neutral]: "text-white",
  [Relation.Friendly]: "text-green-400",
};

/** A summary of the player who owns the land under the pointer. */
export function renderPlayerInfo(
  game: GameView,
  player: PlayerView,
  relations: PlayerRelations,
  flag: HTMLElement | null,
): TemplateResult {
  const rules = game.config();
  const me = game.myPlayer();
  const troops = player.troops();
  const max = rules.maxTroops(player);
  // Troops that are out on attacks are summed apart from `troops`, because the bar takes both.
  // Attacks of 300 and 200 give 500, and no attacks give 0.
  const attacking = player.outgoingAttacks().reduce((sum, attack) => sum + attack.troops, 0);
  // `flag` is a live element rather than a template, so it can be in only one place in the page at
  // a time. If it is null, lit renders nothing for it.
  return html`
    <div class="flex items-center gap-2">
      ${flag}
      <strong class="min-w-0 truncate text-base ${getPlayerNameColor(me, player, relations)}" dir="auto"
        >${player.displayName()}</strong
      >
      ${renderIcons(game, player)}
      <span class="ms-auto shrink-0 text-right text-xs leading-tight">
        ${translate(kindKeys[player.type()])} ${renderTeam(game, player)}
      </span>
    </div>
    <div class="flex items-center gap-2">
      <div class="h-6 flex-1">
        ${renderTroopBar(
          { troops, attacking, max },
          html`
            <span class="hud-figure">${formatTroops(troops)}</span>
            ${hudIcon("SoldierIcon", "size-4")}
            <span class="hud-figure">${formatTroops(max)}</span>
          `,
        )}
      </div>
      <span class="hud-figure flex items-center gap-1 text-gold">
        ${hudIcon("GoldCoinIcon", "size-4")} ${formatNumber(player.gold())}
      </span>
    </div>
    <div class="flex justify-between gap-2">
      ${countedUnits
        .filter(({ unitType }) => !rules.isUnitDisabled(unitType))
        .map(
          ({ unitType, icon, key }) => html`
            <span class="hud-figure flex items-center gap-1" title=${translate(key)}>
              <img class="size-4" src=${icon} alt=${translate(key)} />
              ${player.totalUnitLevels(unitType)}
            </span>
          `,
        )}
    </div>
  `;
}

/**
 * Friendship wins over any relation. For everyone else only nations get a relation colour, so
 * other humans and bots stay neutral white, as does every player when `me` is null.
 */
export function getPlayerNameColor(
  me: PlayerView | null,
  player: PlayerView,
  relations: PlayerRelations,
): string {
  if (me?.isFriendly(player)) return relationColors[Relation.Friendly];
  const isForeignNation = me && player.type() === PlayerType.Nation && player !== me;
  const relation = isForeignNation ? relations.towards(me, player) : null;
  // `??` replaces only a missing relation, so a relation whose value is 0 would still find its own
  // colour.
  return relationColors[relation ?? Relation.Neutral];
}

function renderTeam(game: GameView, player: PlayerView): TemplateResult | typeof nothing {
  // Bots count as having no team here, so no bracketed label is drawn for them.
  const team = player.type() === PlayerType.Bot ? null : player.team();
  const label = team === null ? "" : teamColorName(team);
  if (team === null || label === "") return nothing;
  const color = game.config().theme().teamColor(team).toRgbString();
  return html`<b class="block" style="color: ${color}">[${label}]</b>`;
}

function renderIcons(game: GameView, player: PlayerView): TemplateResult {
  // The alliance icon is left out of this list because the template below draws one itself, with
  // the remaining time beside it.
  const icons = getPlayerIcons({
    game,
    player,
    includeAllianceIcon: false,
    firstPlace: findLargestPlayer(game),
    onPanel: true,
  });
  // Without a player of our own, the chain ends in undefined and the alliance part isn't drawn.
  const alliance = game
    .myPlayer()
    ?.alliances()
    .find(({ other }) => other === player.id());
  // Dividing by 10 turns ticks into seconds. An alliance that expires at tick 1250 shows 24
  // seconds at tick 1003, since 247 / 10 is rounded down. The lower bound of 0 keeps an alliance
  // that has just run out from showing a negative time.
  const secondsLeft = Math.floor(Math.max(0, (alliance?.expiresAt ?? 0) - game.ticks()) / 10);
  return html`
    <span class="flex shrink-0 items-center gap-1">
      ${icons.map((icon) =>
        icon.kind === "emoji"
          ? html`<span class="font-emoji">${icon.text}</span>`
          : html`<img class="size-4" src=${icon.src} alt="" />`,
      )}
      ${
        alliance
          ? html`<img class="size-5" src="/images/AllianceIcon.svg" alt="" />
            <span class="hud-figure text-xs" dir="auto">${formatDurationShort(secondsLeft)}</span>`
          : nothing
      }
    </span>
  `;
}

export function renderShipInfo(game: GameView, ship: UnitView): TemplateResult {
  const owner = ship.owner();
  const me = game.myPlayer();
  // The player's own ships are tested by identity, so their colour doesn't depend on what
  // `isFriendly` says about oneself. With no player of our own the result is falsy and the name
  // stays white.
  const isOurs = owner === me || me?.isFriendly(owner);
  const isTransport = ship.type() === UnitType.TransportShip;
  // The type of `name` admits only keys that exist under this prefix. `bdi` keeps the direction of
  // the translated text from disturbing its neighbours.
  const figure = (name: TextKeyPart<"player_info_overlay.">, amount: string) =>
    html`<bdi>${translate(`player_info_overlay.${name}`, { amount })}</bdi>`;
  return html`
    <strong class="truncate text-base ${isOurs ? "text-green-400" : "text-white"}" dir="auto"
      >${owner.displayName()}</strong
    >
    <span>${isTransport ? translate("player_info_overlay.ship_transport") : unitName(ship.type())}</span>
    ${ship.hasHealth() ? figure("ship_health", localNumber(ship.health())) : nothing}
    ${isTransport ? figure("ship_troops", formatTroops(ship.troops())) : nothing}
  `;
}
