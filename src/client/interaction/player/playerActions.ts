/*
 * Builds the button rows of a player's card from a `CardContext`. The row functions describe
 * buttons as `ActionButton` objects, with `false` for a button that isn't allowed, and `renderRow`
 * draws them. What is allowed comes from `actions`. A click emits an intent on the match's event
 * bus, opens another element of the page or calls back into the card.
 */
import { html, nothing, type TemplateResult } from "lit";
import type { PlayerActions } from "../../../protocol/match/workerMessages";
import { AllPlayers, type Relation } from "../../../protocol/vocabulary";
import { findElement } from "../../foundation/page/findElement";
import { translate } from "../../foundation/text/translate";
import {
  SendAllianceRequestIntentEvent,
  SendBreakAllianceIntentEvent,
  SendEmbargoAllIntentEvent,
  SendEmbargoIntentEvent,
  SendTargetPlayerIntentEvent,
} from "../../session/events/intentEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import { sendEmoji } from "../chat/EmojiTable";
import { type ActionButton, renderActionButton } from "./actionButton";
import type { Resource } from "./donation";
import "../chat/ChatModal";
import "./UiDivider";

/** The content of a player's card, and what its buttons call. */
export interface CardContext {
  readonly match: MatchContext;
  /**
   * Compared with `target` by identity, so the player's own card needs the same `PlayerView`
   * object in both fields.
   */
  readonly me: PlayerView;
  /** The player whom the card shows. */
  readonly target: PlayerView;
  /**
   * The checks compare with `true`, so null counts as having no permission.
   */
  readonly actions: PlayerActions | null;
  /** What `target` thinks of `me`. Null until it is loaded. */
  readonly relation: Relation | null;
  /**
   * This callback and the two below are taken out of the object and called on their own, so they
   * must not rely on `this` being the context.
   */
  close(): void;
  donate(resource: Resource): void;
  moderate(): void;
}

/** Rows of buttons: messages and gifts, trade and alliances, and the host's moderation. */
export function renderPlayerActions(card: CardContext): TemplateResult {
  const { me, target, moderate } = card;
  return html`
    ${renderRow(messageAndGiftButtons(card))}
    <ui-divider spacing="sm"></ui-divider>
    ${renderRow(target === me ? tradeWithAllButtons(card) : tradeAndAllianceButtons(card))}
    ${
      me.isLobbyCreator()
        ? html`
          <ui-divider spacing="sm"></ui-divider>
          ${renderRow([
            {
              icon: "ShieldIconWhite",
              label: translate("player_panel.moderation"),
              type: "red",
              onClick: moderate,
            },
          ])}
        `
        : nothing
    }
  `;
}

/**
 * Takes `false` entries so that callers can write `condition && {…}` inside the list and keep the
 * order of the buttons fixed.
 */
function renderRow(buttons: readonly (ActionButton | false)[]): TemplateResult {
  return html`
    <div class="player-actions">
      ${buttons.map((button) => (button ? renderActionButton(button) : nothing))}
    </div>
  `;
}

function messageAndGiftButtons(card: CardContext): (ActionButton | false)[] {
  const { match, me, target, actions, close, donate } = card;
  const can = actions?.interaction;
  // An emoji sent from the player's own card goes to all players, which has a permission of its
  // own outside `interaction`.
  const canSendEmoji = target === me ? actions?.canSendEmojiAllPlayers : can?.canSendEmoji;
  return [
    {
      icon: "ChatIconWhite",
      label: translate("player_panel.chat"),
      onClick() {
        // If the page has no chat dialog, the click merely closes the card.
        findElement("chat-modal")?.open(me, target);
        close();
      },
    },
    canSendEmoji === true && {
      icon: "EmojiIconWhite",
      label: translate("player_panel.emotes"),
      onClick: () => chooseEmoji(card),
    },
    can?.canTarget === true && {
      icon: "TargetIconWhite",
      label: translate("player_panel.target"),
      onClick() {
        match.eventBus.emit(new SendTargetPlayerIntentEvent(target.id()));
        close();
      },
    },
    can?.canDonateTroops === true && {
      icon: "DonateTroopIconWhite",
      label: translate("player_panel.troops"),
      title: translate("player_panel.send_troops"),
      // Doesn't call `close` like the buttons above; what happens to the card is left to `donate`.
      onClick: () => donate("troops"),
    },
    can?.canDonateGold === true && {
      icon: "DonateGoldIconWhite",
      label: translate("player_panel.gold"),
      title: translate("player_panel.send_gold"),
      onClick: () => donate("gold"),
    },
  ];
}

/** The card stays open behind the emoji table until the player has chosen an emoji. */
function chooseEmoji({ match, me, target, close }: CardContext): void {
  // The callback runs when an emoji is chosen: it sends the emoji, then hides the table, then
  // closes the card. Without a table in the page, the click does nothing.
  const table = findElement("emoji-table");
  table?.showTable((emoji) => {
    sendEmoji(match, target === me ? AllPlayers : target, emoji);
    table.hideTable();
    close();
  });
}

/**
 * The first place always holds one of two trade buttons, while the alliance buttons appear only if
 * allowed. "start" and "stop" refer to the embargo, not to the trade, so the button that stops
 * trade sends "start".
 */
function tradeAndAllianceButtons({
  match,
  me,
  target,
  actions,
  close,
}: CardContext): (ActionButton | false)[] {
  const can = actions?.interaction;
  // Returns the click handler. The intent is created while the row is rendered, not at the click,
  // so it holds the players of that render.
  const act = (intent: object) => () => {
    match.eventBus.emit(intent);
    close();
  };
  return [
    can?.canEmbargo === true
      ? {
          icon: "StopTradingIconWhite",
          label: translate("player_panel.stop_trade"),
          type: "yellow",
          onClick: act(new SendEmbargoIntentEvent(target, "start")),
        }
      : {
          icon: "StartTradingIconWhite",
          label: translate("player_panel.start_trade"),
          type: "green",
          onClick: act(new SendEmbargoIntentEvent(target, "stop")),
        },
    can?.canBreakAlliance === true && {
      icon: "TraitorIconWhite",
      label: translate("player_panel.break_alliance"),
      type: "red",
      onClick: act(new SendBreakAllianceIntentEvent(me, target)),
    },
    can?.canSendAllianceRequest === true && {
      icon: "AllianceIconWhite",
      label: translate("player_panel.send_alliance"),
      type: "indigo",
      onClick: act(new SendAllianceRequestIntentEvent(me, target)),
    },
  ];
}

/** The card stays open, to show that both buttons are now disabled for some time. */
function tradeWithAllButtons({ match, actions }: CardContext): ActionButton[] {
  // Unloaded actions count as a running cooldown too: both buttons then get the hourglass, the
  // longer tooltip and the disabled state.
  const isReady = actions?.canEmbargoAll === true;
  const offer = (text: string) => ({
    label: isReady ? text : `${text} ⏳`,
    title: isReady ? text : `${text} - ${translate("cooldown")}`,
    disabled: !isReady,
  });
  return [
    {
      ...offer(translate("player_panel.stop_trade_all")),
      icon: "StopTradingIconWhite",
      type: "yellow",
      // Leaves out `close`, unlike the trade button for a single player.
      onClick: () => match.eventBus.emit(new SendEmbargoAllIntentEvent("start")),
    },
    {
      ...offer(translate("player_panel.start_trade_all")),
      icon: "StartTradingIconWhite",
      type: "green",
      onClick: () => match.eventBus.emit(new SendEmbargoAllIntentEvent("stop")),
    },
  ];
}
