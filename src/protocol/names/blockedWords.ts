/**
 * Terms of hate and abuse. Names are searched for them without their spaces, where
 * "a bit chilly" holds a short one.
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
