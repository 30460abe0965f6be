/*
 * Fetches the announcements for the player's platform, which is "web" if there is no native one,
 * and gives false if the request or the schema check fails.
 */
import {
  type AnnouncementFeed,
  AnnouncementFeedSchema,
} from "../../../protocol/services/announcements";
import { nativePlatform } from "../../foundation/page/phoneBridge";
import { plainFetch } from "../http/apiFetch";
import { askOrFalse, feedWording } from "./ask";

export function fetchAnnouncementFeed(): Promise<AnnouncementFeed | false> {
  return askOrFalse(
    "[announcements] GET /announcements/feed",
    AnnouncementFeedSchema,
    () => plainFetch(`/announcements/feed?platform=${nativePlatform() ?? "web"}`),
    feedWording,
  );
}
