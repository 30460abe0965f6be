import type { QuickChatCategory } from "../../../protocol/match/quickChat";

export const radialMenuColors = {
  build: "#ebe250",
  /** For the items in the ring that the "build" item opens. */
  building: "#2c2c2c",
  boat: "#3f6ab1",
  ally: "#53ac75",
  breakAlly: "#c74848",
  /** For an alliance that the player can break without becoming a traitor. */
  breakAllyNoDebuff: "#d4882b",
  donateGold: "#EAB308",
  delete: "#ff0000",
  info: "#64748B",
  attack: "#ff0000",
  chat: {
    help: "#4caf50",
    attack: "#f44336",
    defend: "#2196f3",
    greet: "#ff9800",
    misc: "#9c27b0",
    warnings: "#e3c532",
  } satisfies Record<QuickChatCategory, string>,
} as const;
