/*
 * Describes maps of Africa, Oceania, several islands and the polar regions as plain data. Each
 * entry sets the frame of a map by its size, center and width in kilometres, and then lists the
 * nations with their homes. The lists are written as text tables, which `nationList` turns into
 * nation plans as soon as the module is loaded. Entries do not refer to each other, so a place
 * that is on two maps is written twice: Cape York lies at latitude -15 for Oceania and at -13.5
 * for Australia, and a change to one leaves the other as it is.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { nationList } from "./nationList";

/**
 * Places give the longitude first, both in `center` and in the last column of the tables, with
 * west and south negative. Maps across the 180th meridian keep this notation, so the Bering Sea
 * has homes at 178 and at -174. Size and `kilometresAcross` set the scale together: Africa has
 * 8100 km on 1400 tiles, about 5.8 km each, and Conakry 56 km on 1300, about 43 m. A change of the
 * width alone therefore changes the scale, too. With the limits for Africa, land at 900 m is
 * highland, being between 430 and 1250.
 */
export const southernMaps: readonly MapPlan[] = [
  {
    map: GameMapType.Africa,
    size: [1400, 1440],
    center: [17.5, 1.8],
    kilometresAcross: 8100,
    relief: { plains: 430, highland: 1250, peaks: 3200 },
    rivers: ["Nile", "Congo", "Niger", "Benue", "Zambezi", "Senegal"],
    countries: true,
    nations: nationList(`
      Amazigh           | Amazigh flag      | 5 24
      Fezzan            | Garamant          | 14 26.5
      Nubia             | Kush              | 31.5 20.5
      Darfur            | sd                | 25 13.5
      Katanga           | Zaire             | 26 -9
      Kasai             | cd                | 22 -6
      Cape              | za                | 20.5 -32.5
      Transvaal         | za                | 29 -25
    `),
  },
  {
    map: GameMapType.NileDelta,
    size: [1500, 1160],
    center: [31.15, 30.72],
    kilometresAcross: 330,
    riverWidth: 5,
    rivers: ["Nile", "Damietta", "Suez Canal"],
    nations: nationList(`
      Cairo             | eg                | 31.5 29.95
      Giza              | Kemet             | 30.9 29.95
      Alexandria        | Macedonia         | 29.9 31.05
      Rosetta           | eg                | 30.55 31.3
      Damanhur          |                   | 30.4 31
      Tanta             |                   | 30.95 30.8
      Kafr el-Sheikh    |                   | 30.95 31.2
      Mansoura          |                   | 31.5 31.05
      Damietta          |                   | 31.7 31.35
      Zagazig           | Khemet            | 31.55 30.6
      Shibin            | eg                | 31.1 30.45
      Port Said         |                   | 32.1 31.15
      Ismailia          |                   | 32.1 30.55
      Suez              |                   | 32.3 30
      Sinai             |                   | 32.8 30.7
      Qantara           | Kingdom of Egypt  | 32.6 31
      Wadi Natrun       | eg                | 30.2 30.4
      El Alamein        |                   | 29.6 30.6
    `),
  },
  {
    map: GameMapType.GulfOfGuinea,
    size: [1600, 1100],
    center: [3.5, 5.4],
    kilometresAcross: 2750,
    rivers: ["Niger", "Benue", "Congo"],
    countries: true,
    nations: nationList(`
      Ashanti           | gh           | -1.8 6.6
      Dahomey           | bj           | 2.1 7.2
      Yoruba            | ng           | 4 8
      Benin City        | ng           | 5.7 6.4
      Igbo              | ng           | 7.4 6
      Hausa             | ng           | 8 12
      Bornu             | td           | 12.8 12
      Jos               | ng           | 9.3 9.5
      Adamawa           | cm           | 13.2 7.2
      Bioko             | gq           | 8.7 3.5
      Sao Tome          | st           | 6.6 0.2
      Mossi             | bf           | 0.5 12.5
      Bambara           | ml           | -7 12.7
      Ouesso            | cg           | 15.5 2
    `),
  },
  {
    map: GameMapType.Conakry,
    size: [1300, 1000],
    center: [-13.55, 9.63],
    kilometresAcross: 56,
    nations: nationList(`
      Kaloum            | gn      | -13.7 9.52
      Dixinn            |         | -13.67 9.56
      Ratoma            |         | -13.64 9.61
      Matoto            |         | -13.6 9.58
      Kagbelen          |         | -13.56 9.68
      Dubreka           |         | -13.52 9.79
      Coyah             |         | -13.4 9.7
      Maneah            |         | -13.45 9.62
      Wonkifong         |         | -13.35 9.55
      Tanene            |         | -13.65 9.8
      Kakossa           |         | -13.37 9.45
    `),
  },
  {
    map: GameMapType.Oceania,
    size: [1600, 1200],
    center: [149, -19],
    kilometresAcross: 8700,
    rivers: ["Murray"],
    relief: { plains: 300, highland: 800, peaks: 2800 },
    nations: nationList(`
      New South Wales   | au           | 147 -33
      Victoria          |              | 143.5 -37
      Queensland        |              | 144.5 -23
      Cape York         |              | 142.7 -15
      South Australia   |              | 137 -31
      Northern Territory |             | 133.5 -20
      Arnhem Land       |              | 133.5 -13.3
      Western Australia |              | 120 -27
      Kimberley         |              | 126 -17
      Perth             |              | 117.5 -32.5
      Nullarbor         |              | 127.5 -30.5
      Tasmania          |              | 146.6 -42
      North Island      | nz           | 175.8 -38.7
      South Island      | Maori flag   | 170.8 -43.8
      Papua New Guinea  | pg           | 144 -6.2
      New Britain       | pg           | 150.8 -5.6
      Papua             | id           | 137.8 -4
      Sulawesi          |              | 120.3 -2
      Borneo            |              | 114.5 -0.5
      Timor             | tl           | 125 -9.2
      Mindanao          | ph           | 125 7.7
      New Caledonia     | nc           | 165.5 -21.4
      Fiji              | fj           | 178 -17.8
    `),
  },
  {
    map: GameMapType.Australia,
    size: [1600, 1280],
    center: [134, -26.9],
    kilometresAcross: 4650,
    rivers: ["Murray"],
    nations: nationList(`
      Sydney            | au            | 150.4 -33.6
      Canberra          |               | 148.6 -35.5
      Riverina          |               | 145.8 -34.5
      Melbourne         |               | 145.3 -37.5
      Ballarat          |               | 143 -37.3
      Tasmania          |               | 146.6 -42
      Brisbane          |               | 152 -27.3
      Darling Downs     |               | 149.5 -26
      Rockhampton       |               | 149.5 -23.5
      Townsville        |               | 146.5 -20
      Cairns            |               | 145 -17
      Cape York         |               | 142.7 -13.5
      Longreach         |               | 144 -23.5
      Mount Isa         |               | 139.5 -20.7
      Broken Hill       |               | 141.5 -31.8
      Bourke            |               | 146 -30
      Adelaide          |               | 139 -34.3
      Eyre              |               | 136 -33
      Coober Pedy       |               | 134.7 -29
      Alice Springs     |               | 133.8 -23.7
      Katherine         |               | 132.5 -15
      Arnhem Land       |               | 135 -13
      Tennant Creek     |               | 134.2 -19.5
      Uluru             |               | 130.5 -25.8
      Kimberley         |               | 126 -16.5
      Broome            |               | 123 -19
      Pilbara           |               | 118.5 -22
      Gascoyne          |               | 115.3 -25.3
      Goldfields        |               | 121.5 -29.7
      Perth             |               | 116.5 -32
      Albany            |               | 118 -34.2
      Nullarbor         |               | 127.5 -30.8
      Gibson Desert     |               | 125 -24.5
    `),
  },
  {
    map: GameMapType.Hawaii,
    size: [1920, 880],
    center: [-157.5, 20.55],
    kilometresAcross: 640,
    rotation: -25,
    nations: nationList(`
      Hilo              | Hawaii       | -155.2 19.7
      Kona              |              | -155.85 19.6
      Kau               |              | -155.55 19.15
      Puna              |              | -155.1 19.4
      Kohala            |              | -155.75 20.1
      Hamakua           |              | -155.45 20
      Maui              |              | -156.3 20.8
      Lahaina           |              | -156.6 20.9
      Molokai           |              | -157 21.14
      Lanai             |              | -156.92 20.83
      Honolulu          |              | -157.9 21.35
      Waialua           |              | -158.05 21.55
      Kauai             |              | -159.5 22.05
      Niihau            |              | -160.15 21.9
    `),
  },
  {
    map: GameMapType.FalklandIslands,
    size: [1600, 1060],
    center: [-59.5, -51.76],
    kilometresAcross: 285,
    nations: nationList(`
      Stanley           | fk       | -57.95 -51.7
      Port Louis        |          | -58.2 -51.55
      Port San Carlos   |          | -58.95 -51.5
      Darwin            |          | -58.7 -51.75
      Lafonia           |          | -59.2 -52.05
      North Arm         |          | -59.35 -52.13
      Douglas           |          | -58.6 -51.5
      Port Howard       |          | -59.55 -51.6
      Fox Bay           |          | -60.05 -51.95
      Chartres          |          | -60 -51.72
      Hill Cove         |          | -60.15 -51.5
      Port Stephens     |          | -60.8 -52.1
      Roy Cove          |          | -60.35 -51.55
      Weddell           |          | -60.95 -51.9
      Pebble Island     |          | -59.6 -51.32
      Fitzroy           |          | -58.25 -51.8
    `),
  },
  {
    map: GameMapType.FaroeIslands,
    size: [1000, 1360],
    center: [-6.95, 61.89],
    kilometresAcross: 89,
    nations: nationList(`
      Torshavn          | fo       | -6.83 62.02
      Vestmanna         |          | -7.15 62.16
      Kollafjordur      |          | -6.95 62.1
      Eidi              |          | -7.05 62.28
      Fuglafjordur      |          | -6.83 62.24
      Runavik           |          | -6.73 62.13
      Klaksvik          |          | -6.58 62.23
      Vidareidi         |          | -6.53 62.35
      Kunoy             |          | -6.65 62.3
      Kalsoy            |          | -6.75 62.3
      Sorvagur          |          | -7.3 62.08
      Sandoy            |          | -6.8 61.84
      Tvoroyri          |          | -6.85 61.56
      Vagur             |          | -6.8 61.47
      Nolsoy            |          | -6.65 62
      Svinoy            |          | -6.33 62.27
    `),
  },
  {
    map: GameMapType.Iceland,
    size: [1500, 1120],
    center: [-18.9, 64.95],
    kilometresAcross: 610,
    nations: nationList(`
      Reykjavik         | is           | -21.5 64.15
      Reykjanes         |              | -22.3 63.95
      Selfoss           |              | -20.7 63.95
      Borgarnes         |              | -21.5 64.7
      Snaefellsnes      |              | -23 64.87
      Dalir             |              | -21.8 65.1
      Westfjords        |              | -22.8 65.85
      Strandir          |              | -21.7 65.85
      Hunathing         |              | -20.4 65.4
      Skagafjordur      |              | -19.4 65.7
      Trollaskagi       |              | -18.7 65.95
      Akureyri          |              | -18 65.6
      Husavik           |              | -17.2 66
      Myvatn            |              | -16.7 65.5
      Langanes          |              | -15.4 66.1
      Egilsstadir       |              | -14.5 65.2
      Seydisfjordur     |              | -14.4 65.6
      Hofn              |              | -15.3 64.4
      Vatnajokull       | frost_giant  | -16.9 64.5
      Vik               | is           | -18.7 63.65
      Hekla             |              | -19.6 64
      Landmannalaugar   |              | -18.7 64.1
      Langjokull        | frost_giant  | -20 64.65
      Kjolur            | is           | -19 64.9
      Klaustur          |              | -17.8 63.95
    `),
  },
  {
    map: GameMapType.Arctic,
    size: [1400, 1400],
    center: [0, 90],
    kilometresAcross: 6700,
    nations: nationList(`
      Alaska            | Alaska          | -153 66
      Yukon             | ca              | -137 65.5
      Mackenzie         |                 | -121 66
      Nunavut           |                 | -100 66
      Victoria Island   |                 | -110 71
      Banks Island      |                 | -121 73
      Baffin Island     |                 | -71 69
      Ellesmere         |                 | -80 79.5
      Devon             |                 | -86 75.3
      Quebec            | Quebec          | -74 61
      West Greenland    | gl              | -50 69
      North Greenland   | polar_bears     | -40 79.5
      East Greenland    | gl              | -30 71
      Thule             | frost_giant     | -62 77
      Iceland           | is              | -18.6 64.9
      Svalbard          | sj              | 16.5 78.3
      Norway            | no              | 12 65.5
      Sweden            | se              | 17 64.5
      Finland           | fi              | 26 64.5
      Lapland           | Sami flag       | 25 69
      Kola              | ru              | 36 67.5
      Arkhangelsk       |                 | 44 64.5
      Komi              |                 | 57 65
      Novaya Zemlya     |                 | 57 73.5
      Yamal             |                 | 70 68.5
      Taymyr            |                 | 100 74
      Putorana          |                 | 95 68
      Severnaya Zemlya  | santa_claus     | 98 79.5
      Olenyok           | Siberia         | 112 69
      Yakutia           |                 | 125 65
      Verkhoyansk       |                 | 134 68
      Indigirka         | ru              | 145 69
      Kolyma            |                 | 155 66.5
      Chukotka          |                 | 172 67
      New Siberia       |                 | 143 75.3
    `),
  },
  {
    map: GameMapType.BeringSea,
    size: [1600, 1152],
    center: [-177, 58.8],
    kilometresAcross: 2900,
    rivers: ["Yukon"],
    nations: nationList(`
      Koryakia          | ru           | 166 61.5
      Penzhina          |              | 164.5 64
      Magadan           |              | 155 61.5
      Kolyma            | Siberia      | 159 65.5
      Anadyr            | ru           | 173 65
      Chukotka          | ru           | 178 67
      Providence Bay    |              | -174 66
      Seward Peninsula  | Alaska       | -164 65.3
      Nome              |              | -161 66.8
      Yukon Delta       |              | -162.8 62
      Bethel            |              | -160 60.6
      Dillingham        |              | -158 59.8
      Kuskokwim         |              | -156 62
      Koyukuk           |              | -154.5 65.5
      Iliamna           |              | -155 59.3
      Alaska Peninsula  |              | -159.5 56
      Kodiak            |              | -153.8 57.4
      Unimak            |              | -164 54.75
      Nunivak           |              | -166.3 60.1
      Karaginsky        | ru           | 162.5 58.5
    `),
  },
  {
    map: GameMapType.BeringStrait,
    size: [1400, 1120],
    center: [-169.8, 65.7],
    kilometresAcross: 900,
    nations: nationList(`
      Uelen             | ru           | -171 66.1
      Lavrentiya        |              | -172.3 65.7
      Providence Bay    |              | -173.3 64.8
      Egvekinot         |              | -178.5 66.5
      Vankarem          |              | -176.5 67.4
      Enurmino          |              | -173.3 66.7
      Amguema           |              | -178.2 67.4
      Wales             | Alaska       | -167.3 65.5
      Nome              |              | -165.3 64.8
      Teller            |              | -165.8 65.3
      Shishmaref        |              | -165 66
      Council           |              | -163.5 65
      Deering           |              | -163 65.8
      Kivalina          |              | -163.3 67.8
      Unalakleet        |              | -160.7 63.9
      Norton Bay        |              | -160.8 65
      Saint Lawrence    | Yellow_Flag  | -170.3 63.4
      Selawik           | Alaska       | -160.4 66.4
    `),
  },
  {
    map: GameMapType.NorthwestPassage,
    size: [1700, 1100],
    center: [-96, 71.6],
    kilometresAcross: 3300,
    nations: nationList(`
      Banks Island      | ca            | -121.5 73
      Victoria Island   |               | -110 71
      Melville          |               | -110 75.5
      Prince of Wales   |               | -99 72.7
      Somerset          |               | -93.5 73.3
      Boothia           |               | -94 70.5
      King William      |               | -97.3 69.1
      Bathurst          |               | -99 75.7
      Devon             |               | -86 75.3
      Cornwallis        |               | -95 75
      Axel Heiberg      | polar_bears   | -91 79.5
      Ellesmere         |               | -80 79
      Baffin            | ca            | -73 69
      Brodeur           |               | -87 72.5
      Borden            |               | -82 72.8
      Melville Peninsula |              | -84.5 68
      Southampton       |               | -84 64.6
      Foxe              |               | -73 65.5
      Keewatin          |               | -98 64
      Coppermine        |               | -115 67
      Bathurst Inlet    |               | -106 66.5
      Mackenzie         |               | -128 68
      Great Bear        |               | -119 65
      Yukon             |               | -137 67.3
      Ungava            | Quebec        | -75 61
      Thule             | gl            | -64 76.8
      Greenland         |               | -48 73
    `),
  },
  {
    map: GameMapType.Antarctica,
    size: [1500, 1300],
    center: [0, -90],
    kilometresAcross: 5950,
    relief: { plains: 1000, highland: 2300, peaks: 3900 },
    nations: nationList(`
      Antarctic Peninsula | Capybara      | -64 -69.5
      Palmer Land       | cl            | -67 -73.5
      Ellsworth Land    | ar            | -82 -76.5
      Vinson            | Santa Cruz    | -88 -79.5
      Marie Byrd Land   | frost_giant   | -120 -78.5
      Amundsen Coast    | us            | -110 -84
      Edward Land       | nz            | -148 -77.5
      Ross              | Kiwi          | 163 -78.5
      Victoria Land     | it            | 155 -74
      Oates Land        | ru            | 155 -70.5
      Adelie Land       | fr            | 140 -68.5
      Wilkes Land       | au            | 122 -69
      Dome C            | baguette      | 123 -75
      Casey             | au            | 109 -68
      Vostok            | ussr          | 106.5 -78.5
      Davis             | au            | 85 -70
      Wilhelm Land      | de            | 92 -68.5
      Mawson            | au            | 63 -69.5
      Lambert           | cn            | 76 -74.5
      Enderby Land      | ru            | 50 -69
      Dome Fuji         | jp            | 39 -76
      Showa             | Empire of Japan1 | 37 -71
      Queen Maud Land   | no            | 12 -73
      Neumayer          | de            | -4 -72.5
      Troll             | no            | 3 -76
      Halley            | gb            | -20 -76
      Coats Land        | gb            | -22 -80
      Berkner           | ar            | -48 -79.5
      South Pole        | aq            | 0 -89
      Pole of Inaccessibility | ussr    | 55 -82
      Gamburtsev        | cn            | 78 -81
      Transantarctica   | us            | -170 -86
    `),
  },
];
