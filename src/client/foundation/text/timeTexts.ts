import { localizeDigits } from "./numberTexts";
import { currentLanguage, formatLocales, translate } from "./translate";

const TEHRAN_TIME_ZONE = "Asia/Tehran";

const persianUnits = { day: "روز", hour: "ساعت", minute: "دقیقه", second: "ثانیه" };

type Part = [amount: number, unit: keyof typeof persianUnits, englishSign: string];

/** Minutes and seconds. */
export function formatDurationShort(seconds: number, language = currentLanguage()): string {
  const total = Math.max(0, seconds);
  const minutes = Math.floor(total / 60);
  return joinParts(language, [minutes, "minute", "min"], [total % 60, "second", "s"]);
}

/** Days, hours and minutes; seconds only where there is nothing else. */
export function formatDurationLong(seconds: number, language = currentLanguage()): string {
  const total = Math.floor(Math.max(0, seconds));
  if (total < 60) return formatDurationShort(total, language);
  const days = Math.floor(total / 86_400);
  const hours = Math.floor((total % 86_400) / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  return joinParts(language, [days, "day", "d"], [hours, "hour", "h"], [minutes, "minute", "m"]);
}

/** Leaves out what is zero, but for the last part. */
function joinParts(language: string, ...parts: Part[]): string {
  const isPersian = language === "fa";
  const last = parts[parts.length - 1];
  const shown = parts.filter(([amount]) => amount > 0);
  // Persian says "two minutes" where others have "2min 0s".
  if (last[0] === 0 && !(isPersian && shown.length > 0)) shown.push(last);
  return shown.map((part) => formatPart(part, language)).join(isPersian ? " و " : " ");
}

function formatPart([amount, unit, englishSign]: Part, language: string): string {
  if (language === "en") return `${amount}${englishSign}`;
  if (language === "fa") return `${localizeDigits(String(amount), language)} ${persianUnits[unit]}`;
  return amount.toLocaleString(formatLocales(language), {
    style: "unit",
    unit,
    // The narrow form of Japanese is English.
    unitDisplay: language === "ja" ? "short" : "narrow",
    useGrouping: false,
  });
}

/** Events are announced in the time of Tehran. Empty for what is no date. */
export function formatTehranDateTime(
  timestamp: string | number,
  language = currentLanguage(),
): string {
  const time = new Date(timestamp);
  if (Number.isNaN(time.getTime())) return "";
  const locales = language === "fa" ? "fa-IR" : formatLocales(language);
  const dateFormat = new Intl.DateTimeFormat(locales, {
    timeZone: TEHRAN_TIME_ZONE,
    weekday: "short",
    year: "numeric",
    month: "short",
    day: "numeric",
  });
  const date =
    language === "fa" ? persianDate(dateFormat.formatToParts(time)) : dateFormat.format(time);
  const clock = new Intl.DateTimeFormat(locales, {
    timeZone: TEHRAN_TIME_ZONE,
    hour: "2-digit",
    minute: "2-digit",
    // Asking for no 12-hour clock would give 24:05 just after midnight.
    hourCycle: "h23",
  }).format(time);
  return localizeDigits(`${date} · ${clock} (${translate("events_board.tehran")})`, language);
}

/** Browsers put the year first. People say the day first. */
function persianDate(parts: Intl.DateTimeFormatPart[]): string {
  return ["weekday", "day", "month", "year"]
    .map((name) => parts.find(({ type }) => type === name)?.value)
    .join(" ");
}
