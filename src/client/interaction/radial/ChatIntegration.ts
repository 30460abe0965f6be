/*
 * Turns the quick chat categories and their phrases into two nested rings for the radial menu. The
 * first ring has an item for each category of the chat modal, and the phrases of a category are
 * built when its ring is requested. Choosing a phrase either sends it over the event bus or hands
 * the selection to the modal. The modal element has to be in the page before an instance is
 * created, because the constructor throws without it.
 */
import { type QuickChatCategory, quickChatPhrases } from "../../../protocol/match/quickChat";
import type { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { quickChatText } from "../../foundation/text/quickChatText";
import { translate } from "../../foundation/text/translate";
import { SendQuickChatIntentEvent } from "../../session/events/intentEvents";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { ChatModal } from "../chat/ChatModal";
import type { MenuElement } from "./MenuElement";
import { radialMenuColors } from "./radialMenuColors";

/**
 * Includes the three dots that replace the end of a longer phrase.
 */
const MAX_LABEL_LENGTH = 15;

/** The rings of quick chat phrases. A phrase that names a player opens the chat modal instead. */
export class ChatIntegration {
  private readonly chatModal: ChatModal;

  constructor(
    private readonly game: GameView,
    private readonly eventBus: EventBus,
  ) {
    const chatModal = findElement("chat-modal");
    if (!chatModal) {
      throw new Error(
        "Chat modal element not found. Ensure chat-modal element exists in DOM before initializing ChatIntegration",
      );
    }
    this.chatModal = chatModal;
  }

  createQuickChatMenu(recipient: PlayerView): MenuElement[] {
    const sender = this.game.myPlayer();
    if (!sender) throw new Error("Current player not found");
    // Sender and recipient are captured here, so the items keep addressing the same player
    // whatever tile the menu shows later.
    return this.chatModal.categories.map((category) => ({
      id: `chat-category-${category}`,
      text: translate(`chat.cat.${category}`),
      color: radialMenuColors.chat[category],
      disabled: () => false,
      subMenu: () => this.phrases(category, sender, recipient),
    }));
  }

  private phrases(
    category: QuickChatCategory,
    sender: PlayerView,
    recipient: PlayerView,
  ): MenuElement[] {
    return quickChatPhrases[category].map(({ key, requiresPlayer }) => {
      // The full phrase goes into the tooltip, because the label may be cut.
      const phrase = quickChatText(category, key);
      return {
        id: `phrase-${category}-${key}`,
        text: shorten(phrase),
        fontSize: "10px",
        tooltipItems: [{ text: phrase, className: "description" }],
        color: radialMenuColors.chat[category],
        disabled: () => false,
        action: () => {
          if (requiresPlayer) {
            this.chatModal.openWithSelection(category, key, sender, recipient);
          } else {
            // The phrase is sent as its category and key joined by a dot, not as translated text.
            this.eventBus.emit(new SendQuickChatIntentEvent(recipient, `${category}.${key}`));
          }
        },
      };
    });
  }
}

/**
 * A text of 15 characters stays whole. One of 20 keeps its first 12 and gets three dots, which
 * makes 15 again.
 */
function shorten(text: string): string {
  return text.length > MAX_LABEL_LENGTH ? `${text.slice(0, MAX_LABEL_LENGTH - 3)}...` : text;
}
