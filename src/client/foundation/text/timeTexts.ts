import { localizeDigits } from "./numberTexts";
import { currentLanguage } from "./translate";

const TEHRAN_TIME_ZONE = "Asia/Tehran";

/** Minutes and seconds. */
export function formatDurationShort(seconds: number, language = currentLanguage()): string {
  const total = Math.max(0, seconds);
  const minutes = Math.floor(total / 60);
  const rest = total % 60;
  if (language === "fa") {
    return persianDuration([
      [minutes, "دقیقه"],
      [rest, "ثانیه"],
    ]);
  }
  return minutes > 0 ? `${minutes}min ${rest}s` : `${rest}s`;
}

/** Days, hours and minutes; seconds only where there is nothing else. */
export function formatDurationLong(seconds: number, language = currentLanguage()): string {
  const total = Math.floor(Math.max(0, seconds));
  if (total < 60) return formatDurationShort(total, language);
  const days = Math.floor(total / 86_400);
  const hours = Math.floor((total % 86_400) / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  if (language === "fa") {
    return persianDuration([
      [days, "روز"],
      [hours, "ساعت"],
      [minutes, "دقیقه"],
    ]);
  }
  const parts = [`${minutes}m`];
  if (hours > 0) parts.unshift(`${hours}h`);
  if (days > 0) parts.unshift(`${days}d`);
  return parts.join(" ");
}

/** Leaves out what is zero, unless nothing else would be left. */
function persianDuration(parts: [amount: number, unit: string][]): string {
  const shown = parts.filter(([amount]) => amount > 0);
  return (shown.length > 0 ? shown : parts.slice(-1))
    .map(([amount, unit]) => `${localizeDigits(String(amount), "fa")} ${unit}`)
    .join(" و ");
}

/** Events are announced in the time of Tehran. Empty for what is no date. */
export function formatTehranDateTime(
  timestamp: string | number,
  language = currentLanguage(),
): string {
  const time = new Date(timestamp);
  if (Number.isNaN(time.getTime())) return "";
  const locale = language === "fa" ? "fa-IR" : "en-US";
  const dateFormat = new Intl.DateTimeFormat(locale, {
    timeZone: TEHRAN_TIME_ZONE,
    weekday: "short",
    year: "numeric",
    month: "short",
    day: "numeric",
  });
  const date =
    language === "fa" ? persianDate(dateFormat.formatToParts(time)) : dateFormat.format(time);
  const clock = new Intl.DateTimeFormat(locale, {
    timeZone: TEHRAN_TIME_ZONE,
    hour: "2-digit",
    minute: "2-digit",
    // Asking for no 12-hour clock would give 24:05 just after midnight.
    hourCycle: "h23",
  }).format(time);
  const city = language === "fa" ? "تهران" : "Tehran";
  return localizeDigits(`${date} · ${clock} (${city})`, language);
}

/** Browsers put the year first. People say the day first. */
function persianDate(parts: Intl.DateTimeFormatPart[]): string {
  return ["weekday", "day", "month", "year"]
    .map((name) => parts.find(({ type }) => type === name)?.value)
    .join(" ");
}
