import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan, NationPlan, Relief } from "../MapPlan";
import { countryNations } from "./countries";

const worldRelief: Relief = { plains: 430, highland: 1500, peaks: 5200 };

const worldNations: readonly NationPlan[] = [
  ...countryNations("Canada", "United States", "Mexico", "Guatemala", "Cuba", "Greenland"),
  ["Alaska", "Alaska", [-153, 65]],
  ["California", "California", [-120, 38.5]],
  ["Quebec", "Quebec", [-72, 50]],
  ...countryNations("Colombia", "Venezuela", "Peru", "Bolivia", "Brazil", "Paraguay"),
  ...countryNations("Chile", "Argentina"),
  ["Amazonas", "amazonas", [-62, -4]],
  ["Patagonia", "Santa Cruz", [-70, -48]],
  ...countryNations("Iceland", "Ireland", "United Kingdom", "Norway", "Sweden", "Finland"),
  ...countryNations("France", "Spain", "Germany", "Italy", "Poland", "Ukraine", "Romania"),
  ...countryNations("Turkey", "Russia", "Kazakhstan", "Uzbekistan"),
  ["Siberia", "Siberia", [88, 61]],
  ["Yakutia", "ru", [125, 64]],
  ["Chukotka", "ru", [168, 66]],
  ...countryNations("Morocco", "Algeria", "Libya", "Egypt", "Mauritania", "Mali", "Niger"),
  ...countryNations("Chad", "Sudan", "Ethiopia", "Somalia", "Nigeria", "Guinea", "Cameroon"),
  ...countryNations("DR Congo", "Kenya", "Tanzania", "Angola", "Zambia", "Mozambique"),
  ...countryNations("Namibia", "South Africa", "Madagascar"),
  ...countryNations("Iraq", "Saudi Arabia", "Yemen", "Iran", "Afghanistan", "Pakistan"),
  ...countryNations("India", "Myanmar", "Thailand", "Vietnam", "Mongolia", "China"),
  ["Tibet", "tibet", [88, 32]],
  ["Manchuria", "Qing Dynasty", [125, 46]],
  ...countryNations("South Korea", "Japan", "Philippines", "Indonesia", "Papua New Guinea"),
  ["Borneo", "my", [114.5, 0.5]],
  ["Sumatra", "id", [102, -0.5]],
  ["Western Australia", "au", [120, -27]],
  ["Queensland", "au", [144, -22]],
  ...countryNations("Australia", "New Zealand"),
];

export const worldMaps: readonly MapPlan[] = [
  {
    map: GameMapType.World,
    size: [2000, 1000],
    center: [10.5, 24.3],
    across: 40030,
    world: true,
    relief: worldRelief,
    nations: worldNations,
  },
];
