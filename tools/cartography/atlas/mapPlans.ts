/*
 * Joins the plans of seven groups into one list, in the order of the groups, without checking
 * whether a map occurs twice.
 */
import type { MapPlan } from "../MapPlan";
import { southernMaps } from "./africaAndOceans";
import { americanMaps } from "./americas";
import { asianMaps } from "./asia";
import { cityMaps } from "./cities";
import { europeanMaps } from "./europe";
import { reimaginedMaps } from "./reimagined";
import { worldMaps } from "./world";

export const mapPlans: readonly MapPlan[] = [
  ...worldMaps,
  ...europeanMaps,
  ...asianMaps,
  ...southernMaps,
  ...americanMaps,
  ...cityMaps,
  ...reimaginedMaps,
];
