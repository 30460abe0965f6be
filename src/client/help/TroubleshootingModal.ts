/*
 * Shows facts about the player's browser, renderer and battery, with tips beside them, and copies
 * them as text. The first opening starts the collection; its result is kept in `diagnostics` and
 * reused at later openings. Until it arrives, the body stays empty and copying does nothing.
 * `renderDiagnostics` turns the result into sections of rows, replacing values that the device
 * does not give with words such as "unknown".
 */
import { html, type TemplateResult } from "lit";
import { customElement, property } from "lit/decorators.js";
import { showMessage } from "../foundation/page/showMessage";
import { staticAssetUrl } from "../foundation/staticAssets";
import type { TextKeyPart } from "../foundation/text/textKeys";
import { translate } from "../foundation/text/translate";
import { copyToClipboard } from "../kit/copyToClipboard";
import { BaseModal } from "../kit/modal/BaseModal";
import { collectRendererDiagnostics, type DeviceDiagnostics } from "./rendererDiagnostics";

/** Tells players what may slow the game down on their device. */
@customElement("troubleshooting-modal")
export class TroubleshootingModal extends BaseModal {
  /**
   * Undefined until the collection has finished. It serves both the rendering and the copied text.
   */
  @property({ attribute: false }) diagnostics?: DeviceDiagnostics;
  @property({ attribute: false }) loading = true;
  /**
   * Tells whether the collection was started, not whether it has finished. It is no Lit property,
   * because nothing on the page depends on it.
   */
  private initialized = false;

  protected override readonly pageBehind = "page-help";

  protected override onOpen(): void {
    if (!this.initialized) void this.loadDiagnostics();
  }

  private async loadDiagnostics(): Promise<void> {
    // Set before the first `await`, so that closing and reopening the page during the collection
    // does not start a second one.
    this.initialized = true;
    // A canvas keeps the kind of context it was first given, so a new one is handed over instead
    // of one already in use.
    this.diagnostics = await collectRendererDiagnostics(document.createElement("canvas"));
    // Follows the assignment of `diagnostics` without a pause between them, so Lit shows both
    // changes in one update.
    this.loading = false;
  }

  private readonly copyDiagnostics = async (): Promise<void> => {
    if (!this.diagnostics) return;
    // The Markdown fence makes the JSON appear as a code block when a player pastes it into a chat
    // or forum that supports Markdown.
    const text = ["```json", JSON.stringify(this.diagnostics, null, 2), "```"].join("\n");
    // The message is handed over as a callback, so `copyToClipboard` decides when it appears.
    await copyToClipboard(text, () =>
      showMessage(translate("troubleshooting.copied_to_clipboard"), "", 3000),
    );
  };

  override render() {
    const { diagnostics } = this;
    const content = html`
      <div
        class="app-page-scroll flex min-h-0 flex-1 flex-col gap-6 overflow-y-auto p-4 text-start
          lg:p-6"
      >
        ${diagnostics && !this.loading ? renderDiagnostics(diagnostics) : ""}
      </div>
    `;
    return this.renderPage({ titleContent: this.renderBreadcrumb() }, content, {
      title: text("title"),
    });
  }

  /**
   * Stands in for the plain title. "Help" in the path is a button that closes this page, and the
   * copy button sits here so that it does not scroll away with the content.
   */
  private renderBreadcrumb(): TemplateResult {
    // The negative `tabindex` lets a script focus the heading without making it a stop for the Tab
    // key.
    return html`
      <div class="flex min-w-0 flex-1 flex-col items-start gap-2 sm:flex-row sm:items-center">
        <h1
          tabindex="-1"
          class="flex flex-wrap items-center gap-2 text-lg font-bold tracking-wider text-white
            uppercase outline-none lg:text-2xl"
        >
          <button
            type="button"
            class="uppercase text-white/60 hover:text-white"
            @click=${() => this.close()}
          >
            ${translate("main.help")}
          </button>
          <span class="text-white/40">/</span>
          <span>${text("title")}</span>
        </h1>
        <button
          type="button"
          class="min-h-9 rounded-xl bg-white/10 px-4 text-sm font-bold hover:bg-white/20 sm:ms-auto"
          @click=${this.copyDiagnostics}
        >
          ${translate("common.copy")}
        </button>
      </div>
    `;
  }
}

function text(key: TextKeyPart<"troubleshooting.">): string {
  return translate(`troubleshooting.${key}`);
}

/**
 * The results are unions, so the fields of a variant are read only after a test for it.
 */
function renderDiagnostics({ browser, rendering, power }: DeviceDiagnostics): TemplateResult {
  // The Canvas2D variant becomes null, and the rows below then use their fallbacks: "unknown" for
  // the texture size, "no" for precise shaders and "unavailable" for the GPU.
  const webgl = rendering.type === "Canvas2D" ? null : rendering;
  // WebGL can work while the browser hides the GPU's name. Only the GPU row falls back then; the
  // texture size is still shown.
  const gpu = webgl && !("unavailable" in webgl.gpu) ? webgl.gpu : null;
  return html`
    ${section("", infoTip(text("hardware_acceleration_tip"), true))}
    ${section(
      text("environment"),
      html`
        ${row(text("browser"), browser.engine)} ${row(text("platform"), browser.platform)}
        ${row(text("os"), browser.os)} ${row(text("device_pixel_ratio"), String(browser.dpr))}
        ${infoTip(text("chromium_tip"))}
      `,
    )}
    ${section(
      text("rendering"),
      html`
        ${row(text("renderer"), describeRenderer(rendering))}
        ${row(text("max_texture_size"), String(webgl?.maxTextureSize ?? text("unknown")))}
        ${row(text("high_precision_shaders"), text(webgl?.shaderHighp ? "yes" : "no"))}
        ${row(text("gpu"), gpu ? `${gpu.vendor} — ${gpu.renderer}` : text("unavailable"))}
        ${infoTip(text("gpu_tip"))}
      `,
    )}
    ${section(
      text("power"),
      html`
        ${
          "unavailable" in power
            ? row(text("battery"), text("unavailable"))
            : [
                row(text("charging"), text(power.charging ? "yes" : "no")),
                row(text("battery_level"), power.level),
              ]
        }
        ${infoTip(text("power_saving_tip"))}
      `,
    )}
  `;
}

/**
 * Software rendering is named before the type of context, because a WebGL context drawn by the
 * processor would otherwise look like a working GPU. The `in` test is needed because the
 * unavailable variant has no such field.
 */
function describeRenderer(rendering: DeviceDiagnostics["rendering"]): string {
  if (rendering.type === "Canvas2D") return text("canvas_2d_no_gpu");
  const isSoftware = "software" in rendering.gpu && rendering.gpu.software;
  return isSoftware ? text("software_rendering") : rendering.type;
}

/**
 * An empty title is allowed and leaves an empty heading, as for the highlighted tip at the top.
 */
function section(title: string, content: TemplateResult): TemplateResult {
  return html`
    <section class="flex flex-col gap-2">
      <h2 class="text-xs font-bold tracking-wider text-white/50 uppercase">${title}</h2>
      ${content}
    </section>
  `;
}

/**
 * `bdi` isolates the direction of the value, so a Latin device name does not disturb the order of
 * a line in a right-to-left language. Long values may wrap anywhere.
 */
function row(label: string, value: string): TemplateResult {
  return html`
    <div class="flex items-baseline justify-between gap-4">
      <span class="text-white/60">${label}</span>
      <span class="max-w-[70%] text-end wrap-anywhere text-white"><bdi>${value}</bdi></span>
    </div>
  `;
}

/**
 * The icon has an empty `alt`, so screen readers skip it and read only the tip.
 */
function infoTip(tip: string, highlighted = false): TemplateResult {
  const look = highlighted ? "border-warn/60 bg-warn/15" : "border-white/15 bg-white/5";
  return html`
    <p class="mt-1 flex items-center gap-3 rounded-xl border p-3 text-sm ${look}">
      <img class="size-4 shrink-0" src=${staticAssetUrl("/images/InfoIcon.svg")} alt="" />
      ${tip}
    </p>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "troubleshooting-modal": TroubleshootingModal;
  }
}
