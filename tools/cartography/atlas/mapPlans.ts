import type { MapPlan } from "../MapPlan";
import { worldMaps } from "./world";

export const mapPlans: readonly MapPlan[] = [...worldMaps];
