import { LitElement } from "lit";

/**
 * A part of the home screen. It renders into its own `div`, beside its other children. If an
 * update fails, the old content stays on screen.
 */
export abstract class HomeElement extends LitElement {
  protected abstract readonly renderRootClass: string;

  override createRenderRoot(): HTMLElement {
    const existing = this.querySelector<HTMLElement>(`:scope > .${this.renderRootClass}`);
    if (existing) return existing;
    const root = document.createElement("div");
    root.className = this.renderRootClass;
    this.append(root);
    return root;
  }

  override performUpdate(): void {
    try {
      super.performUpdate();
    } catch (error) {
      console.error(`${this.localName} update failed`, error);
    }
  }
}
