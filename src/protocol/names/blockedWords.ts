/**
 * Names are searched for these words without their spaces, so a short word would also match
 * harmless names, such as "a bit chilly".
 */
export const BLOCKED_DISPLAY_NAME_WORDS: readonly string[] = [
  "neonazi",
  "siegheil",
  "kukluxklan",
  "whitepower",
  "whitepride",
  "holohoax",
  "genocide",
  "nigger",
  "faggot",
  "motherfucker",
  "cocksucker",
  "gaschamber",
  "pedophile",
  "jendeh",
  "koskesh",
  "haramzade",
  "madarjende",
  "pofyooz",
  "ghormsagh",

  "ethnic cleansing",
  "white supremacy",
  "final solution",

  "جنده",
  "کسکش",
  "حرومزاده",
  "حرامزاده",
  "دیوث",
  "پفیوز",
  "فاحشه",
  "قرمساق",
  "مادرقحبه",
  "خارکسده",
  "بیناموس",
  "نئونازی",
  "نسلکشی",
];
