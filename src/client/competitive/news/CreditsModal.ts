import { customElement } from "lit/decorators.js";
import { TextFileModal } from "./TextFileModal";

/** The authors and licences of the game's maps, pictures and fonts. */
@customElement("credits-modal")
export class CreditsModal extends TextFileModal {
  protected override readonly url = "/CREDITS.md";
  protected override readonly titleKey = "news.credits";
}

declare global {
  interface HTMLElementTagNameMap {
    "credits-modal": CreditsModal;
  }
}
