/*
 * Lists the player's running attacks and boats next to those coming in. Each tick collects them
 * into `fights`, and each render turns that snapshot into uniform rows, which `renderFightRow`
 * draws. The rows carry their own callbacks, which send cancel, retaliation and camera events over
 * the match's bus. The keys of the rows link the list to `places`, which is updated before it is
 * asked about a row. Boat pictures are cached for the length of a match.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import type { AttackUpdate } from "../../../protocol/match/gameUpdates";
import { translate } from "../../foundation/text/translate";
import { sharedUnitSprites } from "../../render/sprites/sharedUnitSprites";
import {
  CancelAttackIntentEvent,
  CancelBoatIntentEvent,
  SendAttackIntentEvent,
} from "../../session/events/intentEvents";
import {
  GoToPlayerEvent,
  GoToPositionEvent,
  GoToUnitEvent,
} from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { UnitView } from "../../session/view/UnitView";
import { MatchElement } from "../panel/MatchElement";
import { type FightRow, renderFightRow } from "./fightRow";
import { type Fights, findFights, retaliationTroops } from "./fights";
import { IncomingBoats } from "./IncomingBoats";
import { RowPlaces } from "./RowPlaces";

/** Lists the attacks of and against the player, with buttons to cancel or to retaliate. */
@customElement("attacks-display")
export class AttacksDisplay extends MatchElement {
  /**
   * Null until the first tick of a match, which `render` treats like an empty list.
   */
  @state() private fights: Fights | null = null;
  private invasions: IncomingBoats | null = null;
  private readonly places = new RowPlaces(() => this.requestUpdate());
  /** The pictures of boats, by a key with the id of their owner. */
  private readonly spriteDataURLCache = new Map<string, string>();

  protected override resetForMatch(): void {
    this.fights = null;
    // A fresh object for each match, because it is bound to that match's game. Without a match it
    // is null, and `tick` then does nothing.
    this.invasions = this.match && new IncomingBoats(this.match.game);
    // The keys contain player ids, which belong to one match. Old entries could show a wrong
    // colour in the next one.
    this.spriteDataURLCache.clear();
  }

  tick(): void {
    if (this.match && this.invasions) this.fights = findFights(this.match.game, this.invasions);
  }

  override render(): TemplateResult | typeof nothing {
    const rows = this.match && this.fights ? this.rowsOf(this.match, this.fights) : [];
    // Runs before the early return, so `places` also learns when the list has become empty.
    this.places.update(rows.map(({ key }) => key));
    if (rows.length === 0) return nothing;
    return html`
      <div
        dir="ltr"
        class="grid max-h-[30vh] grid-cols-2 gap-1 overflow-y-auto overscroll-contain text-sm"
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        ${repeat(
          rows,
          ({ key }) => key,
          (row) => renderFightRow(row, this.places.isSettled(row.key)),
        )}
      </div>
    `;
  }

  private rowsOf(match: MatchContext, fights: Fights): FightRow[] {
    const { eventBus } = match;
    const attackRow = (attack: AttackUpdate) => ({
      key: attack.id,
      troops: attack.troops,
      isRetreating: attack.retreating,
    });
    const cancel =
      ({ id }: AttackUpdate) =>
      () =>
        eventBus.emit(new CancelAttackIntentEvent(id));
    // The prefix keeps the keys of boats apart from the ids of attacks, since `repeat` needs
    // unique keys within the one list.
    const boatRow = (boat: UnitView) => ({
      key: `boat ${boat.id()}`,
      picture: this.getBoatSpriteDataURL(match, boat),
      troops: boat.troops(),
      onClick: () => eventBus.emit(new GoToUnitEvent(boat)),
    });
    // The player's own actions come first, then the hostile ones. Outgoing rows can be cancelled,
    // while only incoming attacks over land offer retaliation. Attacks on wilderness have no click
    // action.
    return [
      ...fights.outgoingAttacks.map((attack) => ({
        ...attackRow(attack),
        tone: "own" as const,
        name: nameOf(match, attack.targetID),
        onClick: () => void this.goToAttack(match, attack),
        onCancel: cancel(attack),
      })),
      ...fights.outgoingLandAttacks.map((attack) => ({
        ...attackRow(attack),
        tone: "land" as const,
        name: translate("help_modal.ui_wilderness"),
        onCancel: cancel(attack),
      })),
      ...fights.outgoingBoats.map((boat) => ({
        ...boatRow(boat),
        tone: "own" as const,
        name: boatTargetName(match, boat),
        isRetreating: boat.retreating(),
        onCancel: () => eventBus.emit(new CancelBoatIntentEvent(boat.id())),
      })),
      ...fights.incomingAttacks.map((attack) => ({
        ...attackRow(attack),
        tone: "hostile" as const,
        name: nameOf(match, attack.attackerID),
        onClick: () => void this.goToAttack(match, attack),
        onRetaliate: () => retaliate(match, attack),
      })),
      ...fights.incomingBoats.map((boat) => ({
        ...boatRow(boat),
        tone: "hostile" as const,
        name: nameOf(match, boat.ownerID()),
        isRetreating: false,
      })),
    ];
  }

  /**
   * Works for both directions, because it looks up the attacker: for an outgoing attack that is
   * the player. Without a known position, the camera goes to the attacker instead.
   */
  private async goToAttack(match: MatchContext, { attackerID, id }: AttackUpdate): Promise<void> {
    const attacker = match.game.playerOrNull(attackerID);
    if (!attacker) return;
    const position = await attacker.attackAveragePosition(attackerID, id);
    // The player may have left or changed the match while the position was awaited. A late answer
    // must not move the camera for a match that is over.
    if (this.match !== match) return;
    match.eventBus.emit(
      position ? new GoToPositionEvent(position.x, position.y) : new GoToPlayerEvent(attacker),
    );
  }

  /** Empty until the sprites are loaded. */
  private getBoatSpriteDataURL({ game }: MatchContext, boat: UnitView): string {
    // One picture per owner is enough, so several boats of the same player share an entry.
    const key = `boat-${boat.owner().id()}`;
    const known = this.spriteDataURLCache.get(key);
    // The empty text isn't stored. Otherwise a boat first seen before the sprites were loaded
    // would stay without a picture for the rest of the match.
    if (known !== undefined || !sharedUnitSprites.isSpriteLoaded(boat)) return known ?? "";
    const url = sharedUnitSprites.getColoredSprite(boat, game.config().theme()).toDataURL();
    this.spriteDataURLCache.set(key, url);
    return url;
  }
}

/**
 * The attack names its attacker by the small number used in the game's updates, while the intent
 * needs the player's `id()`, hence the lookup. If either player is missing, nothing is sent.
 */
function retaliate({ game, eventBus, uiState }: MatchContext, attack: AttackUpdate): void {
  const attacker = game.playerOrNull(attack.attackerID);
  const me = game.myPlayer();
  if (!attacker || !me) return;
  const troops = retaliationTroops(attack, me, uiState);
  eventBus.emit(new SendAttackIntentEvent(attacker.id(), troops));
}

/** Empty for land without an owner. */
function nameOf({ game }: MatchContext, smallID: number): string {
  return game.playerOrNull(smallID)?.displayName() ?? "";
}

/**
 * Empty if the boat has no target tile, and also if the tile belongs to nobody, through `nameOf`.
 */
function boatTargetName(match: MatchContext, boat: UnitView): string {
  const target = boat.targetTile();
  return target === undefined ? "" : nameOf(match, match.game.ownerID(target));
}

declare global {
  interface HTMLElementTagNameMap {
    "attacks-display": AttacksDisplay;
  }
}
