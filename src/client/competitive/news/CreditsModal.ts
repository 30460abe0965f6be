import { customElement } from "lit/decorators.js";
import { TextFileModal } from "./TextFileModal";

/** Whose maps, pictures and fonts the game stands on, and under which licences. */
@customElement("credits-modal")
export class CreditsModal extends TextFileModal {
  protected override readonly address = "/CREDITS.md";
  protected override readonly titleKey = "news.credits";
}

declare global {
  interface HTMLElementTagNameMap {
    "credits-modal": CreditsModal;
  }
}
