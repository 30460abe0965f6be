import { LitElement } from "lit";
import { property } from "lit/decorators.js";
import type { RankType } from "./rankTypes";

/** Lets the viewer choose a rank type, and sends it in a "sort" event. */
export abstract class RankingChoice extends LitElement {
  @property() rankType: RankType = "Lifetime";

  override createRenderRoot(): this {
    return this;
  }

  protected choose(detail: RankType): void {
    this.dispatchEvent(new CustomEvent("sort", { detail }));
  }
}
