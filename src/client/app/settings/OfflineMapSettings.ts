/*
 * Shows two panels, one for the essential maps and one for a zip of all maps, each with a button
 * and a line of progress text. A click starts an asynchronous download whose callback rewrites
 * that panel's text, and Lit renders again after each change. Both downloads share one busy flag,
 * so neither button can be clicked while either of them runs.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import type { FullMapsZipProgress } from "../offlineMaps/fullMapsZip";
import { prefetchEssentialMaps } from "../offlineMaps/mapPack";

/** Lets players of the phone app download maps in advance, to play without a network. */
@customElement("offline-map-settings")
export class OfflineMapSettings extends LitElement {
  /**
   * Set before a download starts and cleared in finally, so the buttons work again after success,
   * failure and cancelling alike.
   */
  @state() private isBusy = false;
  /**
   * Empty until the first download starts, and the panel hides an empty text. The last result
   * stays visible afterwards.
   */
  @state() private mapPrefetchLabel = "";
  @state() private fullMapsZipLabel = "";

  override createRenderRoot(): this {
    return this;
  }

  /**
   * An arrow function in a field keeps its this, so the method can be handed to renderPanel and
   * used directly as a click listener.
   */
  private readonly handleDownloadOfflineMaps = async (): Promise<void> => {
    this.isBusy = true;
    this.mapPrefetchLabel = translate("map_prefetch.downloading");
    try {
      await prefetchEssentialMaps(({ done, total }) => {
        this.mapPrefetchLabel = translate("map_prefetch.progress", { done, total });
      });
      this.mapPrefetchLabel = translate("map_prefetch.complete");
    } catch {
      this.mapPrefetchLabel = translate("map_prefetch.failed");
    } finally {
      this.isBusy = false;
    }
  };

  private readonly handleDownloadAllMapsZip = async (): Promise<void> => {
    // Asked before any state changes, so declining leaves the buttons and the earlier text as they
    // were.
    if (!confirm(translate("map_prefetch.download_all_maps_zip_confirm"))) return;
    this.isBusy = true;
    this.fullMapsZipLabel = translate("map_prefetch.zip_downloading");
    try {
      // The zip code is loaded only when it is needed. Since the import is inside the try, a
      // failure to load it ends in the same message as a failed download.
      const { downloadAllMapsZip } = await import("../offlineMaps/fullMapsZip");
      await downloadAllMapsZip((progress) => {
        this.fullMapsZipLabel = zipProgressText(progress);
      });
      this.fullMapsZipLabel = translate("map_prefetch.zip_complete");
    } catch (error) {
      // An AbortError counts as cancelling: it gets its own text and is not logged as a failure.
      const isCancelled = error instanceof DOMException && error.name === "AbortError";
      if (!isCancelled) console.warn("[UserSettingModal] full maps zip failed", error);
      this.fullMapsZipLabel = translate(
        isCancelled ? "map_prefetch.zip_cancelled" : "map_prefetch.zip_failed",
      );
    } finally {
      this.isBusy = false;
    }
  };

  override render() {
    return html`
      ${this.renderPanel("download_offline_maps", this.mapPrefetchLabel, this.handleDownloadOfflineMaps)}
      ${this.renderPanel("download_all_maps_zip", this.fullMapsZipLabel, this.handleDownloadAllMapsZip, "download_all_maps_zip_hint")}
    `;
  }

  private renderPanel(
    titleKey: TextKeyPart<"map_prefetch.">,
    progress: string,
    start: () => void,
    hintKey?: TextKeyPart<"map_prefetch.">,
  ) {
    const title = translate(`map_prefetch.${titleKey}`);
    return html`
      <div class="setting-row stacked">
        <div class="setting-texts">
          <div class="setting-label">${title}</div>
          ${hintKey ? html`<div class="setting-description">${translate(`map_prefetch.${hintKey}`)}</div>` : nothing}
          <div class="mt-1 text-sm text-accent-bright empty:hidden" role="status">${progress}</div>
        </div>
        <button type="button" class="o-button wide" ?disabled=${this.isBusy} @click=${start}>
          ${title}
        </button>
      </div>
    `;
  }
}

/**
 * Extraction shows counts of files and the download shows a percentage, so a ratio of 0.456
 * becomes 46. At exactly 0 the plain downloading text stays, without a number.
 */
function zipProgressText(progress: FullMapsZipProgress): string {
  const { phase, downloadRatio, extracted: done, extractTotal: total } = progress;
  if (phase === "extract") return translate("map_prefetch.zip_extracting", { done, total });
  if (downloadRatio === 0) return translate("map_prefetch.zip_downloading");
  return translate("map_prefetch.zip_download_percent", { pct: Math.round(downloadRatio * 100) });
}

declare global {
  interface HTMLElementTagNameMap {
    "offline-map-settings": OfflineMapSettings;
  }
}
