/*
 * Turns a career and a player's event badges into the list of achievements, with a summary of how
 * many are unlocked. Each achievement is a goal with a value and a target, which `achievementFor`
 * brings into the form of the protocol. For tiers and maps, the list holds only what is reached
 * and the next goal, while the total in the summary counts every goal.
 */
import { publicLobbyTiers, publicTierFee } from "../../protocol/lobby/tiers";
import { gameMaps } from "../../protocol/maps";
import type { AchievementInfo, MyAchievements } from "../../protocol/services/profile";
import { Difficulty } from "../../protocol/vocabulary";
import type { EventBadge } from "../events/Events";
import type { Career } from "./Careers";

/** Numbers of victories. A badge shows the highest that its player has reached. */
const milestones = [10, 50, 100, 500];
const levels = [5, 10, 20, 30, 50, 75, 100];
const difficulties = Object.values(Difficulty);
/**
 * Counts all goals of tiers, levels and maps, including those that the list leaves out. Event
 * badges differ by player and are added in `achievementsOf`.
 */
const total =
  publicLobbyTiers.length * milestones.length +
  levels.length +
  gameMaps.length * difficulties.length;

/**
 * Gives 0 below the first milestone: 9 wins give 0, while 10 and 49 both give 10. Taking the last
 * match relies on `milestones` being in ascending order.
 */
export function highestMilestone(wins: number): number {
  return milestones.filter((milestone) => milestone <= wins).at(-1) ?? 0;
}

export function achievementsOf(career: Career, badges: readonly EventBadge[]): MyAchievements {
  const achievements = [
    ...eventBadges(badges),
    ...tierWins(career),
    ...reachedLevels(career),
    ...soloWins(career),
  ];
  const unlocked = achievements.filter((achievement) => achievement.unlocked).length;
  // An event badge is unlocked as soon as it exists, so it raises both numbers of the summary.
  return { ...career.progress, achievements, summary: { unlocked, total: total + badges.length } };
}

interface Goal {
  id: string;
  category: "public" | "solo" | "level" | "event";
  /** The middle part of its text keys. */
  text: string;
  value: number;
  target: number;
  tierParams: Record<string, unknown>;
  /**
   * In milliseconds. Tiers and levels leave it out, because a career does not hold when they were
   * reached.
   */
  unlockedAt?: number;
}

/**
 * The ratio stops at 1: 60 wins give 1 for a target of 50, and 0.6 for a target of 100. Targets
 * must be above zero.
 */
function achievementFor({
  id,
  category,
  text,
  value,
  target,
  tierParams,
  unlockedAt,
}: Goal): AchievementInfo {
  return {
    id,
    category,
    titleKey: `achievements.${text}.title`,
    descKey: `achievements.${text}.desc`,
    icon: category,
    unlocked: value >= target,
    unlockedAt: unlockedAt === undefined ? undefined : new Date(unlockedAt).toISOString(),
    currentValue: value,
    nextThreshold: target,
    progressRatio: Math.min(1, value / target),
    isPublic: true,
    tierParams,
  };
}

function eventBadges(badges: readonly EventBadge[]): AchievementInfo[] {
  return badges.map(({ eventId, place, titleEn, titleFa, earnedAt }) =>
    achievementFor({
      id: `event_${eventId}`,
      category: "event",
      text: "event_badge",
      value: 1,
      target: 1,
      tierParams: { eventTitleEn: titleEn, eventTitleFa: titleFa, rank: place },
      unlockedAt: Number(earnedAt),
    }),
  );
}

/** For each tier, the milestones that are reached, and the next one. */
function tierWins({ winsByTier }: Career): AchievementInfo[] {
  // With 60 wins, the milestones 10 and 50 are shown as unlocked and 100 as the next. From 500
  // wins on there is no next one, and all four are unlocked.
  return publicLobbyTiers.flatMap((tierId) => {
    const value = winsByTier.get(tierId) ?? 0;
    const next = milestones.find((milestone) => milestone > value);
    return milestones
      .filter((milestone) => milestone <= value || milestone === next)
      .map((target) =>
        achievementFor({
          id: `tier_${tierId}_${target}`,
          category: "public",
          text: "tier_wins",
          value,
          target,
          tierParams: { tierId, entryFee: publicTierFee(tierId) },
        }),
      );
  });
}

/**
 * Lists every entry of `levels`, also those still ahead. At level 4, the goal for level 5 is
 * locked with a ratio of 0.8.
 */
function reachedLevels({ progress }: Career): AchievementInfo[] {
  return levels.map((level) =>
    achievementFor({
      id: `level_${level}`,
      category: "level",
      text: "level",
      value: progress.level,
      target: level,
      tierParams: { level },
    }),
  );
}

/**
 * For each map, the medals that are won, and the easiest that is not. All medals would make a very
 * long list.
 */
function soloWins({ soloMedals }: Career): AchievementInfo[] {
  return gameMaps.flatMap((map) => {
    const won = new Map(
      soloMedals
        .filter((medal) => medal.map === map)
        .map(({ difficulty, firstWonAt }) => [difficulty, firstWonAt]),
    );
    // This is the first gap and not the step after the hardest victory: a player who has won only
    // on Hard still gets an easier one as the next goal. It relies on the order in which
    // `Difficulty` declares its values.
    const next = difficulties.find((difficulty) => !won.has(difficulty));
    return difficulties
      .filter((difficulty) => difficulty === next || won.has(difficulty))
      .map((difficulty) =>
        achievementFor({
          id: `solo_${map}_${difficulty}`,
          category: "solo",
          text: "solo_map",
          value: won.has(difficulty) ? 1 : 0,
          target: 1,
          tierParams: { map, difficulty },
          unlockedAt: won.get(difficulty),
        }),
      );
  });
}
