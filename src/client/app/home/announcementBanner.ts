/*
 * Builds the banner for one announcement from its localized texts, kind and severity, leaving out
 * the parts that are missing. One button opens the announced link, and the cross marks the
 * announcement as seen by its id. The banner does not remove itself: it goes when the caller stops
 * rendering it.
 */
import { html, nothing } from "lit";
import type { Announcement } from "../../../protocol/services/announcements";
import { markAnnouncementSeen } from "../../competitive/announcements/announcementFeed";
import {
  isPersianUi,
  localizedAnnouncementText,
} from "../../competitive/announcements/announcementTexts";
import { isOfficialChannelUrl, openAnnouncedUrl } from "../../foundation/page/officialChannels";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";

/**
 * A kind that is not listed here gets no line above the title.
 */
const kindKeys = new Map<string, TextKey>([
  ["prize", "announcements.prize"],
  ["update", "announcements.update"],
]);

/** An announcement that every player should read before the next match. */
export function renderAnnouncementBanner(announcement: Announcement) {
  const { id, kind, severity, ctaUrl } = announcement;
  const { title, body, ctaLabel } = localizedAnnouncementText(announcement);
  const kindKey = kindKeys.get(kind);
  // Set on the title and body only. The rest of the banner keeps the direction that it inherits.
  const direction = isPersianUi() ? "rtl" : "ltr";
  // `official-channel-links` below already has buttons for the channels.
  const link = isOfficialChannelUrl(ctaUrl) ? undefined : ctaUrl;
  // Only `critical` changes the look; other severities share the plain style. The row of links and
  // buttons hides itself through `not-has` while it contains neither. An empty `ctaLabel` also
  // falls back to the general label, because `||` skips empty strings.
  return html`
    <div class="home-announcement ${severity === "critical" ? "critical" : ""}" role="status">
      <div class="min-w-0 flex-1">
        ${kindKey ? html`<div class="text-xs font-bold opacity-70">${translate(kindKey)}</div>` : nothing}
        ${title ? html`<div class="font-bold text-white" dir=${direction}>${title}</div>` : nothing}
        ${body ? html`<div class="text-sm whitespace-pre-line" dir=${direction}>${body}</div>` : nothing}
        <div class="mt-2 flex flex-wrap items-center gap-2 not-has-[a,button]:hidden">
          <official-channel-links compact .showHeading=${false}></official-channel-links>
          ${
            link
              ? html`
                <button type="button" class="setting-small-button" @click=${() => openAnnouncedUrl(link)}>
                  ${ctaLabel || translate("announcements.learn_more")}
                </button>
              `
              : nothing
          }
        </div>
      </div>
      <button
        type="button"
        class="size-11 shrink-0 text-2xl hover:text-white"
        aria-label=${translate("announcements.dismiss")}
        @click=${() => markAnnouncementSeen(id)}
      >
        ×
      </button>
    </div>
  `;
}
