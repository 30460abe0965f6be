/*
 * Serves the announcement feed, which currentAnnouncements picks from the stored announcements for
 * the platform named in the query.
 */
import { z } from "zod";
import type { AnnouncementFeed } from "../../../protocol/services/announcements";
import { currentAnnouncements, platforms } from "../../events/announcements";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

/**
 * A missing or unknown platform counts as "web" and does not fail the request.
 */
const querystring = z.object({ platform: z.enum(platforms).catch("web") });

export function addAnnouncements(services: Services, { announcements }: Backend): void {
  services.get(
    "/announcements/feed",
    { schema: { querystring } },
    async ({ query }): Promise<AnnouncementFeed> => ({
      announcements: currentAnnouncements(await announcements.read(), query.platform),
    }),
  );
}
