import { localizeDigits } from "./numberTexts";
import { currentLanguage, formatLocales, translate } from "./translate";

const TEHRAN_TIME_ZONE = "Asia/Tehran";

const persianUnits = { day: "روز", hour: "ساعت", minute: "دقیقه", second: "ثانیه" };

type Part = [amount: number, unit: keyof typeof persianUnits, englishSign: string];

/** Minutes and seconds, for example "2min 5s". */
export function formatDurationShort(seconds: number, language = currentLanguage()): string {
  const total = Math.max(0, seconds);
  const minutes = Math.floor(total / 60);
  return joinParts(language, [minutes, "minute", "min"], [total % 60, "second", "s"]);
}

/** Days, hours and minutes, for example "1d 1h 5m". Seconds only for less than a minute. */
export function formatDurationLong(seconds: number, language = currentLanguage()): string {
  const total = Math.floor(Math.max(0, seconds));
  if (total < 60) return formatDurationShort(total, language);
  const days = Math.floor(total / 86_400);
  const hours = Math.floor((total % 86_400) / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  return joinParts(language, [days, "day", "d"], [hours, "hour", "h"], [minutes, "minute", "m"]);
}

/** Leaves out parts that are zero, except the last one. */
function joinParts(language: string, ...parts: Part[]): string {
  const isPersian = language === "fa";
  const last = parts[parts.length - 1];
  const shown = parts.filter(([amount]) => amount > 0);
  // Persian also leaves out a last part of zero: "2 minutes" instead of "2min 0s".
  if (last[0] === 0 && !(isPersian && shown.length > 0)) shown.push(last);
  return shown.map((part) => formatPart(part, language)).join(isPersian ? " و " : " ");
}

function formatPart([amount, unit, englishSign]: Part, language: string): string {
  if (language === "en") return `${amount}${englishSign}`;
  if (language === "fa") return `${localizeDigits(String(amount), language)} ${persianUnits[unit]}`;
  return amount.toLocaleString(formatLocales(language), {
    style: "unit",
    unit,
    // The narrow units of Japanese are English abbreviations.
    unitDisplay: language === "ja" ? "short" : "narrow",
    useGrouping: false,
  });
}

/** Events are announced in Tehran time. Returns an empty string for an invalid timestamp. */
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
    // With `hour12: false`, five minutes after midnight would be 24:05.
    hourCycle: "h23",
  }).format(time);
  return localizeDigits(`${date} · ${clock} (${translate("events_board.tehran")})`, language);
}

/** Puts the day first, as is usual in Persian. Browsers put the year first. */
function persianDate(parts: Intl.DateTimeFormatPart[]): string {
  return ["weekday", "day", "month", "year"]
    .map((name) => parts.find(({ type }) => type === name)?.value)
    .join(" ");
}
