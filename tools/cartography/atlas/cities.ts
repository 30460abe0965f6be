/*
 * Declares the map plans for a handful of city-sized areas as plain data, built once when the
 * module loads. Each inline plan pairs a GameMapType with a frame (size, centre and ground width)
 * and a table of nations that nationList turns from text into the plan's nations value. Two plans
 * carry hand-drawn water channels, while the rest give just the frame and nations. The Las Vegas
 * and Venice plans come ready-made from their own modules and are placed in the same array, so a
 * consumer sees one uniform list. Nothing here draws or generates a map.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { lasVegasStrip } from "./lasVegasStrip";
import { nationList } from "./nationList";
import { venice } from "./venice";

/**
 * Positions are longitude first, then latitude, in centres, nation rows and channel courses alike;
 * the type checker can't catch a swapped pair, since both halves are numbers or text.
 * kilometresAcross fits the frame's width: New York's 62 km over 1200 units is about 0.052 km per
 * unit, so its 0.24 km channel is under five units wide, and its height comes to 62 * 1300 / 1200,
 * about 67 km. In Montreal, the 0.5 km and 0.4 km courses both end at -73.48 45.7, so move that
 * point in both to keep them joined. The inlandSeas point is also a point of the 1.6 km course.
 */
export const cityMaps: readonly MapPlan[] = [
  {
    map: GameMapType.Montreal,
    size: [1400, 1100],
    center: [-73.7, 45.53],
    kilometresAcross: 78,
    coastSmoothing: 0.35,
    inlandSeas: [[-73.75, 45.39]],
    channels: [
      // The Saint Lawrence, and the two rivers north of the island.
      {
        kilometres: 1.6,
        course:
          "-73.35 45.85, -73.43 45.76, -73.48 45.68, -73.5 45.6, -73.535 45.53, -73.53 45.46, -73.62 45.415, -73.75 45.39, -73.9 45.37, -74 45.3, -74.2 45.22",
      },
      {
        kilometres: 0.5,
        course:
          "-73.95 45.4, -73.97 45.46, -73.91 45.5, -73.84 45.515, -73.76 45.52, -73.69 45.56, -73.64 45.6, -73.6 45.64, -73.53 45.68, -73.48 45.7",
      },
      {
        kilometres: 0.4,
        course:
          "-73.95 45.48, -73.93 45.53, -73.88 45.56, -73.82 45.61, -73.76 45.65, -73.69 45.68, -73.63 45.695, -73.55 45.71, -73.48 45.7",
      },
      { kilometres: 2.4, course: "-73.96 45.47, -74.03 45.47, -74.12 45.49, -74.25 45.53" },
    ],
    nations: nationList(`
      Ville-Marie       | Quebec   | -73.57 45.51
      Rosemont          |          | -73.6 45.56
      Pointe-aux-Trembles |        | -73.52 45.65
      Saint-Laurent     |          | -73.7 45.5
      Lachine           |          | -73.68 45.45
      Pierrefonds       |          | -73.86 45.48
      West Island       | ca       | -73.92 45.43
      Laval             | Quebec   | -73.7 45.59
      Duvernay          |          | -73.62 45.62
      Longueuil         |          | -73.45 45.52
      Brossard          |          | -73.44 45.43
      Boucherville      |          | -73.42 45.6
      Chateauguay       |          | -73.74 45.36
      Kahnawake         | Chinook  | -73.68 45.38
      Vaudreuil         |  Quebec  | -74.05 45.4
      Oka               |          | -74.06 45.5
      Saint-Eustache    |          | -73.92 45.58
      Mirabel           |          | -74.05 45.65
      Terrebonne        |          | -73.65 45.71
      Repentigny        |          | -73.46 45.75
      Blainville        |          | -73.87 45.68
      Valleyfield       |          | -74.1 45.3
    `),
  },
  {
    map: GameMapType.NewYorkCity,
    size: [1200, 1300],
    center: [-73.98, 40.7],
    kilometresAcross: 62,
    channels: [
      {
        kilometres: 0.24,
        course:
          "-73.927 40.795, -73.933 40.808, -73.934 40.833, -73.921 40.857, -73.911 40.872, -73.928 40.878",
      },
    ],
    nations: nationList(`
      Manhattan         | New_York    | -73.97 40.77
      Harlem            |             | -73.94 40.82
      Bronx             |             | -73.87 40.86
      Yonkers           |             | -73.87 40.94
      New Rochelle      |             | -73.79 40.93
      Astoria           |             | -73.91 40.76
      Flushing          |             | -73.82 40.75
      Jamaica           |             | -73.79 40.69
      Williamsburg      |             | -73.94 40.71
      Flatbush          |             | -73.95 40.64
      Bay Ridge         |             | -74.01 40.62
      Coney Island      |             | -73.97 40.585
      Rockaway          |             | -73.83 40.585
      Great Neck        |             | -73.72 40.8
      Hempstead         |             | -73.65 40.7
      Staten Island     |             | -74.15 40.58
      Saint George      |             | -74.1 40.63
      Jersey City       | New_Jersey  | -74.06 40.73
      Hoboken           |             | -74.03 40.77
      Newark            |             | -74.19 40.73
      Elizabeth         |             | -74.22 40.65
      Hackensack        |             | -74.04 40.88
      Paterson          |             | -74.17 40.91
      Perth Amboy       |             | -74.29 40.53
      Sandy Hook        |             | -74.05 40.42
    `),
  },
  {
    map: GameMapType.Lisbon,
    size: [1400, 1100],
    center: [-9.12, 38.68],
    kilometresAcross: 74,
    nations: nationList(`
      Lisbon            | pt       | -9.15 38.74
      Oriente           |          | -9.11 38.78
      Amadora           |          | -9.23 38.76
      Oeiras            |          | -9.3 38.71
      Cascais           |          | -9.42 38.73
      Sintra            |          | -9.39 38.81
      Loures            |          | -9.17 38.84
      Vila Franca       |          | -9 38.93
      Mafra             |          | -9.3 38.92
      Almada            |          | -9.17 38.66
      Caparica          |          | -9.2 38.61
      Seixal            |          | -9.1 38.6
      Barreiro          |          | -9.05 38.65
      Montijo           |          | -8.95 38.69
      Alcochete         |          | -8.93 38.76
      Sesimbra          |          | -9.12 38.47
      Setubal           |          | -8.89 38.53
      Palmela           |          | -8.9 38.6
      Samora            |          | -8.86 38.85
    `),
  },
  {
    map: GameMapType.SanFrancisco,
    size: [1200, 1320],
    center: [-122.28, 37.75],
    kilometresAcross: 98,
    nations: nationList(`
      San Francisco     | California   | -122.44 37.76
      Sunset            |              | -122.48 37.71
      Daly City         |              | -122.44 37.66
      Pacifica          |              | -122.47 37.58
      San Mateo         |              | -122.33 37.54
      Half Moon Bay     |              | -122.4 37.45
      Palo Alto         |              | -122.17 37.4
      San Jose          |              | -121.9 37.34
      Fremont           |              | -121.98 37.53
      Hayward           |              | -122.05 37.65
      Oakland           |              | -122.2 37.8
      Berkeley          |              | -122.26 37.87
      Richmond          |              | -122.33 37.96
      Walnut Creek      |              | -122.05 37.9
      Concord           |              | -121.98 38
      Livermore         |              | -121.8 37.7
      Vallejo           |              | -122.23 38.12
      Napa              |              | -122.3 38.23
      San Rafael        |              | -122.55 38
      Marin             |              | -122.58 37.9
      Novato            |              | -122.6 38.12
      Point Reyes       |              | -122.78 38.05
      Suisun            |              | -122.02 38.22
      Antioch           |              | -121.8 37.97
    `),
  },
  {
    map: GameMapType.LosAngeles,
    size: [1400, 1080],
    center: [-118.22, 33.88],
    kilometresAcross: 128,
    nations: nationList(`
      Downtown          | California   | -118.24 34.04
      Hollywood         |              | -118.33 34.1
      Santa Monica      |              | -118.46 34.04
      Malibu            |              | -118.7 34.05
      Inglewood         |              | -118.35 33.94
      Torrance          |              | -118.34 33.84
      Palos Verdes      |              | -118.36 33.76
      Long Beach        |              | -118.17 33.82
      Compton           |              | -118.22 33.9
      Anaheim           |              | -117.9 33.84
      Huntington Beach  |              | -117.98 33.71
      Irvine            |              | -117.8 33.68
      Laguna            |              | -117.74 33.57
      Pasadena          |              | -118.14 34.15
      Glendale          |              | -118.25 34.16
      Burbank           |              | -118.33 34.2
      San Fernando      |              | -118.45 34.27
      Northridge        |              | -118.56 34.24
      Thousand Oaks     |              | -118.83 34.18
      Pomona            |              | -117.76 34.06
      Covina            |              | -117.9 34.08
      Whittier          |              | -118.02 33.97
      Corona            |              | -117.6 33.87
    `),
  },
  lasVegasStrip,
  venice,
];
