import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { AttackUpdate } from "../../../protocol/match/gameUpdates";
import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import { formatTroops } from "../../../simulation/basics/formatNumber";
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
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";
import { hudIcon } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { IncomingBoats } from "./IncomingBoats";

interface Fights {
  readonly outgoingAttacks: readonly AttackUpdate[];
  readonly outgoingLandAttacks: readonly AttackUpdate[];
  readonly outgoingBoats: readonly UnitView[];
  readonly incomingAttacks: readonly AttackUpdate[];
  readonly incomingBoats: readonly UnitView[];
}

interface Row {
  tone: "own" | "land" | "hostile";
  sign: unknown;
  troops: number;
  name: string;
  isRetreating: boolean;
  /** Shows the fight on the map. */
  onClick?: () => void;
  /** Calls the fight off, or answers it. */
  action?: unknown;
}

const tones = { own: "text-blue-200", land: "text-white/70", hostile: "text-red-300" };

/** The fights that the player is in: who attacks whom, with how many, and what can be done. */
@customElement("attacks-display")
export class AttacksDisplay extends MatchElement {
  @state() private fights: Fights | null = null;
  private invasions: IncomingBoats | null = null;
  /** Pictures of boats, by the ids of their owners. */
  private readonly spriteDataURLCache = new Map<string, string>();

  protected override forgetMatch(): void {
    this.fights = null;
    this.invasions = this.match && new IncomingBoats(this.match.game);
    this.spriteDataURLCache.clear();
  }

  tick(): void {
    const me = this.match?.game.myPlayer();
    const isPlaying = me?.isAlive() && !this.match?.game.inSpawnPhase();
    const fights = me && isPlaying ? this.fightsOf(me) : null;
    const isFighting = fights && Object.values(fights).some((list) => list.length > 0);
    this.fights = isFighting ? fights : null;
  }

  private fightsOf(me: PlayerView): Fights {
    const attacks = me.outgoingAttacks();
    return {
      outgoingAttacks: attacks.filter(({ targetID }) => targetID !== 0),
      outgoingLandAttacks: attacks.filter(({ targetID }) => targetID === 0),
      outgoingBoats: me.units(UnitType.TransportShip),
      // There are too many bots, and they hardly hurt.
      incomingAttacks: me
        .incomingAttacks()
        .filter(({ attackerID }) => this.playerOf(attackerID)?.type() !== PlayerType.Bot),
      incomingBoats: this.invasions?.underWay(me) ?? [],
    };
  }

  private playerOf(smallID: number): PlayerView | null {
    return this.match?.game.playerOrNull(smallID) ?? null;
  }

  private handleRetaliate({ eventBus, uiState, game }: MatchContext, attack: AttackUpdate): void {
    const attacker = this.playerOf(attack.attackerID);
    const me = game.myPlayer();
    if (!attacker || !me) return;
    const troops = Math.min(attack.troops, uiState.attackRatio * me.troops());
    eventBus.emit(new SendAttackIntentEvent(attacker.id(), troops));
  }

  private async goToAttack(match: MatchContext, { attackerID, id }: AttackUpdate): Promise<void> {
    const attacker = this.playerOf(attackerID);
    if (!attacker) return;
    const position = await attacker.attackAveragePosition(attackerID, id);
    if (this.match !== match) return;
    match.eventBus.emit(
      position ? new GoToPositionEvent(position.x, position.y) : new GoToPlayerEvent(attacker),
    );
  }

  override render(): TemplateResult | typeof nothing {
    const { match, fights } = this;
    if (!match || !fights) return nothing;
    const { eventBus } = match;
    const goTo = (attack: AttackUpdate) => () => void this.goToAttack(match, attack);
    const goToBoat = (boat: UnitView) => () => eventBus.emit(new GoToUnitEvent(boat));
    const cancelAttack = ({ id }: AttackUpdate) =>
      renderCancelButton(() => eventBus.emit(new CancelAttackIntentEvent(id)));

    const rows: Row[] = [
      ...fights.outgoingAttacks.map((attack) => ({
        ...describeAttack(attack),
        tone: "own" as const,
        name: this.playerOf(attack.targetID)?.displayName() ?? "",
        onClick: goTo(attack),
        action: cancelAttack(attack),
      })),
      ...fights.outgoingLandAttacks.map((attack) => ({
        ...describeAttack(attack),
        tone: "land" as const,
        name: translate("help_modal.ui_wilderness"),
        action: cancelAttack(attack),
      })),
      ...fights.outgoingBoats.map((boat) => ({
        ...this.describeBoat(match, boat),
        tone: "own" as const,
        name: boatTargetName(match, boat),
        isRetreating: boat.retreating(),
        action: renderCancelButton(() => eventBus.emit(new CancelBoatIntentEvent(boat.id()))),
        onClick: goToBoat(boat),
      })),
      ...fights.incomingAttacks.map((attack) => ({
        ...describeAttack(attack),
        tone: "hostile" as const,
        name: this.playerOf(attack.attackerID)?.displayName() ?? "",
        onClick: goTo(attack),
        action: html`
          <button
            type="button"
            class="hud-button rounded-l-none bg-red-900/70 text-red-300"
            aria-label=${translate("help_modal.radial_attack")}
            @click=${() => this.handleRetaliate(match, attack)}
          >
            ${hudIcon("SwordIcon")}
          </button>
        `,
      })),
      ...fights.incomingBoats.map((boat) => ({
        ...this.describeBoat(match, boat),
        tone: "hostile" as const,
        name: this.playerOf(boat.ownerID())?.displayName() ?? "",
        isRetreating: false,
        onClick: goToBoat(boat),
      })),
    ];
    return html`
      <div
        dir="ltr"
        class="grid max-h-[30vh] grid-cols-2 gap-1 overflow-y-auto overscroll-contain text-sm"
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        ${rows.map(renderRow)}
      </div>
    `;
  }

  private describeBoat(match: MatchContext, boat: UnitView): Pick<Row, "sign" | "troops"> {
    const picture = this.getBoatSpriteDataURL(match, boat);
    const sign = picture
      ? html`<img class="size-5 object-contain [image-rendering:pixelated]" src=${picture} alt="" />`
      : nothing;
    return { sign, troops: boat.troops() };
  }

  private getBoatSpriteDataURL({ game }: MatchContext, boat: UnitView): string {
    const key = `boat-${boat.owner().id()}`;
    let url = this.spriteDataURLCache.get(key);
    if (url === undefined && sharedUnitSprites.isSpriteLoaded(boat)) {
      url = sharedUnitSprites.getColoredSprite(boat, game.config().theme()).toDataURL();
      this.spriteDataURLCache.set(key, url);
    }
    return url ?? "";
  }
}

function describeAttack({ troops, retreating }: AttackUpdate) {
  return { sign: hudIcon("SwordIcon"), troops, isRetreating: retreating };
}

function boatTargetName({ game }: MatchContext, boat: UnitView): string {
  const target = boat.targetTile();
  return target === undefined ? "" : (game.playerOrNull(game.ownerID(target))?.displayName() ?? "");
}

function renderCancelButton(cancel: () => void): TemplateResult {
  const label = translate("common.cancel");
  return html`<button type="button" class="hud-button text-xs" aria-label=${label} @click=${cancel}>❌</button>`;
}

function renderRow({ tone, sign, troops, name, isRetreating, onClick, action }: Row) {
  const content = html`
    ${sign}
    <span class="hud-figure min-w-11 text-right">${formatTroops(troops)}</span>
    <span class="truncate" dir="auto">${name}</span>
    ${
      isRetreating
        ? html`<small class="min-w-0 truncate text-white/70" dir="auto">
          (${translate("events_display.retreating")}...)
        </small>`
        : nothing
    }
  `;
  const layout = "flex min-w-0 flex-1 items-center gap-1.5 self-stretch px-2 text-left";
  return html`
    <div class="hud-panel flex min-h-9 min-w-0 items-center pointer-coarse:min-h-11 ${tones[tone]}">
      ${
        onClick
          ? html`<button type="button" class=${layout} @click=${onClick}>${content}</button>`
          : html`<div class=${layout}>${content}</div>`
      }
      ${isRetreating ? nothing : action}
    </div>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "attacks-display": AttacksDisplay;
  }
}
