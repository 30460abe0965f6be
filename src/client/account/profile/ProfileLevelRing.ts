/*
 * Draws a player's level as a ring with the total XP and a progress bar beside it. The percentage
 * is computed once from level and XP and then drives both the arc and the bar. The XP still needed
 * comes from the caller and is only shown as text.
 */
import { html, type TemplateResult } from "lit";
import { translate } from "../../foundation/text/translate";
import { groupedNumber } from "./profileTexts";

const radius = 42;
/**
 * Length of the full ring, about 264 units of the 100 by 100 view box.
 */
const circumference = 2 * Math.PI * radius;

/** The completed part of a level, in percent. Each level needs more XP than the one before. */
export function levelProgressPercent(level: number, xp: number): number {
  // Level 3 runs from 400 to 900 XP, so 650 XP are 250 of 500, or 50 percent.
  const start = 100 * (level - 1) ** 2;
  const end = 100 * level ** 2;
  // For level 0 the end lies below the start, so the divisor is raised to 1 and is never zero or
  // negative.
  const percent = ((xp - start) / Math.max(1, end - start)) * 100;
  return Math.min(100, Math.max(0, percent));
}

export function ProfileLevelRing(
  level: number,
  xp: number,
  xpToNextLevel: number,
  compact = false,
): TemplateResult {
  const percent = levelProgressPercent(level, xp);
  // One dash for the completed part and a gap as long as the whole ring, so the dash can't repeat.
  // At 25 percent the dash is about 66 units long.
  const arc = `${(percent / 100) * circumference} ${circumference}`;
  return html`
    <div class="level-ring ${compact ? "compact" : ""}">
      <svg viewBox="0 0 100 100" role="img" aria-label="${translate("profile.level")} ${groupedNumber(level)}">
        <circle class="track" cx="50" cy="50" r=${radius} />
        <circle
          class="arc"
          cx="50"
          cy="50"
          r=${radius}
          stroke-dasharray=${arc}
          transform="rotate(-90 50 50)"
        />
        <circle class="disc" cx="50" cy="50" r="37" />
        <text class="label" x="50" y="36">${translate("profile.level")}</text>
        <text class="level" x="50" y="67">${groupedNumber(level)}</text>
      </svg>
      <div class="min-w-0 flex-1">
        <p class="profile-label">${translate("profile.xp_total")}</p>
        <p class="level-xp">${groupedNumber(xp)}</p>
        ${ProgressBar(percent)}
        <p class="profile-hint">
          ${translate("profile.xp_to_next", { n: groupedNumber(xpToNextLevel) })}
        </p>
      </div>
    </div>
  `;
}

/** Hidden from screen readers, because the text beside the bar says the same. */
export function ProgressBar(percent: number): TemplateResult {
  return html`<div class="profile-bar" aria-hidden="true"><div style="width: ${percent}%"></div></div>`;
}
