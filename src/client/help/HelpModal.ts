/*
 * Renders the help page as a scrolled column of sections, whose contents come mostly from
 * `helpSections`. Opening the page reads the player's keys again and loads the tutorial video;
 * closing it unloads the video. The video is therefore controlled in two ways: by the `src`
 * binding in `renderTutorial` and by direct changes to the iframe in `onOpen` and `onClose`. The
 * two buttons leave for the tutorial match and the troubleshooting page.
 */
import { html, nothing } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { renderCreditsLink } from "../competitive/news/renderCreditsLink";
import { TUTORIAL_VIDEO_EMBED_URL } from "../foundation/outsideHosts";
import { findElement } from "../foundation/page/findElement";
import type { TextKeyPart } from "../foundation/text/textKeys";
import { translate } from "../foundation/text/translate";
import { BaseModal } from "../kit/modal/BaseModal";
import { getKeybinds } from "./helpKeybinds";
import {
  renderBuildMenu,
  renderHotkeys,
  renderInfoMenus,
  renderPanels,
  renderPlayerIcons,
  renderRadialMenu,
  renderSection,
} from "./helpSections";
import "./TroubleshootingModal";

/**
 * A blank document that the browser shows without a network request.
 */
const noVideo = "about:blank";

/** The help page, with the tutorial, all keys and an explanation of the panels. */
@customElement("help-modal")
export class HelpModal extends BaseModal {
  /**
   * Replaced at each opening, since the player may have changed keys since the last one. As Lit
   * state, the new table makes the page render again.
   */
  @state() private keybinds = getKeybinds();
  /**
   * Null before the first rendering, and also when there is no video URL, because the iframe is
   * then left out.
   */
  @query("#tutorial-video-iframe") private readonly videoIframe!: HTMLIFrameElement | null;

  protected override onOpen(): void {
    this.keybinds = getKeybinds();
    // `onClose` changes the iframe without Lit's knowledge. Lit compares a binding with the value
    // it wrote last, so it may see no reason to write the URL again. Setting `src` here brings the
    // video back in any case.
    requestAnimationFrame(() => {
      // The page can be closed before the frame callback runs. Without this check, the video would
      // then load behind a closed page.
      if (this.isModalOpen && this.videoIframe) this.videoIframe.src = TUTORIAL_VIDEO_EMBED_URL;
    });
  }

  /** Unloads the video, so that its host gets no more requests from this player. */
  protected override onClose(): void {
    if (!this.videoIframe) return;
    this.videoIframe.src = noVideo;
    this.videoIframe.removeAttribute("src");
  }

  private readonly playTutorialAgain = async (): Promise<void> => {
    // The page closes first, so that it does not cover the match. The dynamic import leaves
    // loading the tutorial code until a player asks for it.
    this.close();
    const { runTutorialMatch } = await import("../tutorial/runTutorialMatch");
    await runTutorialMatch({ replay: true });
  };

  private readonly openTroubleshooting = (): void => {
    // The bare import of `TroubleshootingModal` above registers this element. Without that
    // registration, a tag in the page would have no `open` method.
    const page = findElement("troubleshooting-modal");
    if (page) page.open();
    else console.warn("Troubleshooting modal element not found");
  };

  override render() {
    // Without a video the section holds only the replay button, so its heading changes too.
    const tutorial = TUTORIAL_VIDEO_EMBED_URL
      ? text("video_tutorial")
      : translate("tutorial.coach_label");
    const content = html`
      <div
        class="app-page-scroll flex min-h-0 flex-1 flex-col gap-10 overflow-y-auto p-4 text-start
          leading-relaxed lg:p-6"
      >
        ${renderSection("video", tutorial, this.renderTutorial())}
        <official-channel-links></official-channel-links>
        ${renderSection("warning", translate("main.troubleshooting"), this.renderTroubleshooting())}
        ${renderSection("keyboard", text("hotkeys"), renderHotkeys(this.keybinds))}
        ${renderSection("panels", text("ui_section"), renderPanels())}
        ${renderSection("radial", text("radial_title"), renderRadialMenu())}
        ${renderSection("info", text("info_title"), renderInfoMenus())}
        ${renderSection("building", text("build_menu_title"), renderBuildMenu())}
        ${renderSection("person", text("player_icons"), renderPlayerIcons())}
        ${renderCreditsLink()}
      </div>
    `;
    return this.renderPage({ title: translate("main.help") }, content, {
      id: "helpModal",
      title: text("instructions"),
    });
  }

  /**
   * The iframe starts blank if the page is rendered while closed, so the video host is not
   * contacted before the player opens the help.
   */
  private renderTutorial() {
    return html`
      <button type="button" class="o-button self-start" @click=${this.playTutorialAgain}>
        ${translate("tutorial.play_again")}
      </button>
      ${
        TUTORIAL_VIDEO_EMBED_URL
          ? html`
            <iframe
              id="tutorial-video-iframe"
              class="aspect-video w-full rounded-2xl border-0 bg-black"
              src=${this.isModalOpen ? TUTORIAL_VIDEO_EMBED_URL : noVideo}
              title=${text("video_tutorial_title")}
              allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share"
              allowfullscreen
            ></iframe>
          `
          : nothing
      }
    `;
  }

  private renderTroubleshooting() {
    // `translatePage` also sets this text, but skips elements with Lit's marker comments.
    const label = translate("main.go_to_troubleshooting");
    // The label is set through `textContent` because a child expression would leave Lit's marker
    // comments in the span, and `translatePage` would then skip it.
    return html`
      <p>${text("troubleshooting_desc")}</p>
      <button
        id="troubleshooting-button"
        type="button"
        class="o-button secondary self-start"
        data-page="page-troubleshooting"
        @click=${this.openTroubleshooting}
      >
        <span data-i18n="main.go_to_troubleshooting" .textContent=${label}></span>
      </button>
    `;
  }
}

/**
 * Adds the prefix, so `text("hotkeys")` looks up "help_modal.hotkeys".
 */
function text(key: TextKeyPart<"help_modal.">): string {
  return translate(`help_modal.${key}`);
}

/**
 * Lets TypeScript give DOM lookups by this tag name the type `HelpModal`.
 */
declare global {
  interface HTMLElementTagNameMap {
    "help-modal": HelpModal;
  }
}
