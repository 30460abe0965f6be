import type { MessageType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import type { UnitView } from "../../session/view/UnitView";

/** A piece of news, as one line. */
export interface EventEntry {
  description: string;
  /** The description is markup, of which only emoji and plain spans are shown. */
  unsafeDescription?: boolean;
  type: MessageType;
  /** The tick in which it happened, however late somebody looks. */
  createdAt: number;
  /** In ticks. */
  duration?: number;
  /** Higher ones stand further up. */
  priority?: number;
  buttons?: readonly EventButton[];
  /** The player whom a click shows on the map, by small id. */
  focusID?: number;
  /** The unit that a click shows on the map. */
  unitView?: UnitView;
  /** The alliance that this line asks to renew. */
  allianceID?: number;
  /** Whether the line has become pointless before its time. */
  shouldDelete?: (game: GameView) => boolean;
}

export interface EventButton {
  text: string;
  /** The main answer, a look at the map, or another answer. */
  className: "btn" | "btn-gray" | "btn-info";
  action: () => void;
  /** The line is not answered by it. */
  preventClose?: boolean;
}
