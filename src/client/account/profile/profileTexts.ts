import { publicTierFee } from "../../../protocol/lobby/tiers";
import type { AchievementInfo } from "../../../protocol/services/profile";
import { localizeDigits } from "../../foundation/text/numberTexts";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import {
  currentLanguage,
  formatLocales,
  translate,
  translateIfKnown,
  translateOrKeep,
} from "../../foundation/text/translate";

/** With separators between groups of digits, and in the digits of the player's language. */
export const groupedNumber = (value: number) => value.toLocaleString(formatLocales());

/** The name of a tier of public lobbies. A new tier may have no name yet: then its id. */
export function publicTierTitle(tier: string): string {
  const title = translateIfKnown(`profile.tier.${tier}`, { fee: String(publicTierFee(tier)) });
  return title === undefined ? tier : localizeDigits(title, currentLanguage());
}

export const achievementTitle = (achievement: AchievementInfo) =>
  achievementText(achievement, "title");

export const achievementDescription = (achievement: AchievementInfo) =>
  achievementText(achievement, "desc");

function achievementText(achievement: AchievementInfo, part: "title" | "desc"): string {
  const { titleKey, descKey } = achievement;
  const [kind, params] = achievementParams(achievement) ?? [];
  const plainKey = part === "title" ? titleKey : descKey;
  const text = kind ? translate(`achievements.${kind}.${part}`, params) : translateOrKeep(plainKey);
  return localizeDigits(text, currentLanguage());
}

type Params = Record<string, string>;

/** The kind of text and its values. Undefined if the achievement has its own texts. */
function achievementParams({
  category,
  tierParams = {},
}: AchievementInfo): [kind: TextKeyPart<"achievements.", ".title">, params: Params] | undefined {
  const param = (name: string) => String(tierParams[name] ?? "");
  if (category === "public" && tierParams.tierId) {
    const tier = param("tierId");
    const fee = param("entryFee") || String(publicTierFee(tier));
    return ["tier_wins", { fee, tier: publicTierTitle(tier) }];
  }
  if (category === "level" && tierParams.level) return ["level", { level: param("level") }];
  if (category === "solo" && tierParams.map) {
    return ["solo_map", { map: param("map"), difficulty: param("difficulty") }];
  }
  if (category === "event") {
    const titles = [param("eventTitleEn"), param("eventTitleFa")];
    if (currentLanguage() === "fa") titles.reverse();
    return ["event_badge", { event: titles[0] || titles[1], rank: param("rank") }];
  }
  return undefined;
}
