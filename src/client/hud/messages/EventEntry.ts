import type { MessageType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import type { UnitView } from "../../session/view/UnitView";

/** An event of the match, shown as one line. */
export interface EventEntry {
  description: string;
  /** Whether the description is HTML. Only emojis and plain spans in it are shown. */
  unsafeDescription?: boolean;
  type: MessageType;
  /** The tick of the event, even if the line is added later. */
  createdAt: number;
  /** How long the line is shown, in ticks. */
  duration?: number;
  /** Lines with a higher priority are further up. */
  priority?: number;
  buttons?: readonly EventButton[];
  /** The player whom a click shows on the map, by small id. */
  focusID?: number;
  /** The unit that a click shows on the map. */
  unitView?: UnitView;
  /** The alliance that this line asks to renew. */
  allianceID?: number;
  /** Whether the line can be removed before its duration is over. */
  shouldDelete?: (game: GameView) => boolean;
}

export interface EventButton {
  text: string;
  /** The style of the main answer, of a button that shows the map, or of another answer. */
  className: "btn" | "btn-gray" | "btn-info";
  action: () => void;
  /** The button isn't an answer, so the line stays. */
  preventClose?: boolean;
}
