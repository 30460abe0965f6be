/*
 * Checks the announcements that the operator writes, and picks those to show on one platform at
 * one moment. The schema fills in defaults first, so the selection works on complete entries.
 */
import { z } from "zod";
import {
  type Announcement,
  AnnouncementSchema,
  WebLinkSchema,
} from "../../protocol/services/announcements";

/**
 * Both the type and the schema's check derive from this list.
 */
export const platforms = ["web", "android", "ios"] as const;
export type Platform = (typeof platforms)[number];

const TimeSchema = z.iso.datetime({ offset: true });

/** An announcement as the operator writes it. */
export const PlannedAnnouncementSchema = AnnouncementSchema.extend({
  kind: z.string().default("news"),
  severity: z.enum(["info", "warning", "critical"]).default("info"),
  ctaUrl: WebLinkSchema.optional(),
  startsAt: TimeSchema.optional(),
  endsAt: TimeSchema.optional(),
  /** All platforms by default. */
  platforms: z.array(z.enum(platforms)).optional(),
})
  .strict()
  .refine(({ titleEn, titleFa }) => titleEn || titleFa, 'needs a "titleEn" or a "titleFa"');
export type PlannedAnnouncement = z.infer<typeof PlannedAnnouncementSchema>;

/** The announcements for this platform and time, the most urgent first. */
export function currentAnnouncements(
  planned: readonly PlannedAnnouncement[],
  platform: Platform,
  now = Date.now(),
): Announcement[] {
  // Entries of equal priority keep their order in the file, and one without a priority counts as
  // 0.
  return planned
    .filter(({ startsAt, endsAt, platforms }) => {
      // The start belongs to the period and the end doesn't: at exactly `endsAt`, an announcement
      // is gone.
      const hasBegun = !startsAt || Date.parse(startsAt) <= now;
      const isOver = endsAt !== undefined && Date.parse(endsAt) <= now;
      return hasBegun && !isOver && (platforms?.includes(platform) ?? true);
    })
    .sort((a, b) => (b.priority ?? 0) - (a.priority ?? 0))
    .map(({ platforms: _, ...announcement }) => announcement);
}
