import { z } from "zod";

/** Only links to web pages, because a "javascript:" link is a valid URL, too. */
export const WebLinkSchema = z.url({ protocol: /^https?$/ });

export const OfficialChannelSchema = z.object({ handle: z.string(), url: WebLinkSchema });
export type OfficialChannel = z.infer<typeof OfficialChannelSchema>;

export const AnnouncementSchema = z.object({
  id: z.string(),
  slug: z.string().optional(),
  kind: z.string(),
  /** "info", "warning", "critical", or another value from a newer service. */
  severity: z.string(),
  titleEn: z.string().optional(),
  titleFa: z.string().optional(),
  bodyEn: z.string().optional(),
  bodyFa: z.string().optional(),
  ctaLabelEn: z.string().optional(),
  ctaLabelFa: z.string().optional(),
  /** An invalid link only removes the button, not the announcement. */
  ctaUrl: WebLinkSchema.optional().catch(undefined),
  dismissible: z.boolean().optional(),
  priority: z.number().optional(),
  startsAt: z.string().optional(),
  endsAt: z.string().optional(),
  metadata: z.record(z.string(), z.unknown()).optional(),
});
export type Announcement = z.infer<typeof AnnouncementSchema>;

export const AnnouncementFeedSchema = z.object({
  announcements: z.array(AnnouncementSchema),
  officialChannels: z
    .object({
      telegram: OfficialChannelSchema.optional().catch(undefined),
      bale: OfficialChannelSchema.optional().catch(undefined),
    })
    .optional(),
});
export type AnnouncementFeed = z.infer<typeof AnnouncementFeedSchema>;
