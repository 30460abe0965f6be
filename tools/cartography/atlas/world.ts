/*
 * Plans two maps of the whole world, in the form that `drawMap` and `placeNations` work from. Both
 * share the centre, the width in kilometres, the relief and a first list of nations; the larger
 * map appends more countries and regions. Neither plan sets `countries`, so `nationsOf` adds
 * nothing to these lists.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan, Relief } from "../MapPlan";
import { countryNations } from "./countries";
import { nationList } from "./nationList";

/**
 * Limits in metres for `magnitudeOf`, which keep both maps from choosing their own in
 * `suitableRelief`. Land at 965 m is halfway between 430 and 1500, so it gets magnitude 15.
 */
const worldRelief: Relief = { plains: 430, highland: 1500, peaks: 5200 };

/**
 * The order counts: `placeNations` goes through the list once, and a placed home keeps later ones
 * at least 31 tiles away.
 */
const worldNations = [
  ...countryNations("Canada", "United States", "Mexico", "Guatemala", "Cuba", "Greenland"),
  ...countryNations("Colombia", "Venezuela", "Peru", "Bolivia", "Brazil", "Paraguay"),
  ...countryNations("Chile", "Argentina", "Iceland", "Ireland", "United Kingdom", "Norway"),
  ...countryNations("Sweden", "Finland", "France", "Spain", "Germany", "Italy", "Poland"),
  ...countryNations("Ukraine", "Romania", "Turkey", "Russia", "Kazakhstan", "Uzbekistan"),
  ...countryNations("Morocco", "Algeria", "Libya", "Egypt", "Mauritania", "Mali", "Niger"),
  ...countryNations("Chad", "Sudan", "Ethiopia", "Somalia", "Nigeria", "DR Congo", "Kenya"),
  ...countryNations("Angola", "Zambia", "Mozambique", "South Africa", "Madagascar"),
  ...countryNations("Iraq", "Saudi Arabia", "Yemen", "Iran", "Pakistan", "India", "Myanmar"),
  ...countryNations("Thailand", "Mongolia", "China", "South Korea", "Japan", "Indonesia"),
  ...countryNations("Papua New Guinea", "Australia", "New Zealand"),
  ...nationList(`
    Alaska            | Alaska        | -153 65
    Amazonas          | amazonas      | -62 -4
    Patagonia         | Santa Cruz    | -70 -48
    Siberia           | Siberia       | 88 61
    Yakutia           | ru            | 125 64
    Tibet             | tibet         | 88 32
    Manchuria         | Qing Dynasty  | 125 46
    Borneo            | my            | 114.5 0.5
    Western Australia | au            | 120 -27
  `),
];

/**
 * These need the larger map, where a tile is about 14.3 km wide instead of 20, so 31 tiles between
 * homes are about 443 km instead of 620.
 */
const moreNations = [
  ...countryNations("Ecuador", "Uruguay", "Guyana", "Panama", "Portugal", "Belarus", "Greece"),
  ...countryNations("Serbia", "Latvia", "Georgia", "Syria", "Oman", "Turkmenistan"),
  ...countryNations("Afghanistan", "Nepal", "Vietnam", "Philippines", "Malaysia", "Sri Lanka"),
  ...countryNations("Guinea", "Ghana", "Cameroon", "Congo", "Tanzania", "Namibia", "Zimbabwe"),
];

/**
 * The width of 40030 km is the circumference for the radius of 6371 km in `worldProjection`, so
 * each map spans one full turn of the globe.
 */
export const worldMaps: readonly MapPlan[] = [
  {
    map: GameMapType.World,
    size: [2000, 1000],
    center: [10.5, 24.3],
    kilometresAcross: 40030,
    world: true,
    relief: worldRelief,
    nations: worldNations,
  },
  {
    map: GameMapType.GiantWorldMap,
    size: [2800, 1400],
    center: [10.5, 24.3],
    kilometresAcross: 40030,
    world: true,
    relief: worldRelief,
    nations: [
      ...worldNations,
      ...moreNations,
      ...nationList(`
        California        | California | -120 38.5
        Quebec            | Quebec     | -72 50
        Texas             | Texas      | -99 31.5
        Chukotka          | ru         | 168 66
        Queensland        | au         | 144 -22
        Xinjiang          | cn         | 84 41
        Sumatra           | id         | 102 -0.5
      `),
    ],
  },
];
