/*
 * Declares the map plans for Europe and its regions, from a single island up to the whole
 * continent, as data evaluated once at import. Nation tables are written as text and passed
 * through nationList, except for one plan that asks countryNations for entries by country name.
 * Two tables sit in constants ahead of the list because plans combine them with extra neighbours
 * by spreading both into a new array. Those constants must stay above the exported list: its
 * initializer reads them immediately, and a const used before its declaration throws when the
 * module loads.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { countryNations } from "./countries";
import { nationList } from "./nationList";

/**
 * Shared by two plans, so an edit here changes both. BritanniaClassic uses this very array, while
 * Britannia spreads its 22 entries into a new one and appends five continental neighbours, making
 * 27. The spread is shallow and happens at load, so code that later altered this array would
 * affect the classic plan alone. Positions need to fit both frames. The classic one is 960 km wide
 * around -4 54.6, reaching roughly from longitude -11.5 to 3.5 and down to about latitude 49,
 * which is why Frisia at 5.7 and Brittany at 48.3 belong in the wider plan's own table.
 */
const britishKingdoms = nationList(`
  Fortriu            | 1_Fortriu            | -4.2 57.5
  Dal Riata          | 1_Dalriata           | -5.2 56.1
  Strathclyde        | 1_Strathclyde        | -4.1 55.7
  Northumbria        | 1_Northumbria        | -1.9 55
  Mercia             | 1_Mercia             | -1.8 52.8
  East Anglia        | 1_East Anglia        | 1 52.5
  Essex              | 1_Essex              | 0.4 51.85
  Kent               | 1_Kent               | 0.8 51.2
  Sussex             | 1_Sussex             | -0.3 51
  Wessex             | 1_Wessex             | -1.8 51.2
  Dumnonia           | 1_Dumnonia           | -4 50.7
  Gwynedd            | 1_Gwynedd            | -3.9 53
  Powys              | 1_Powys              | -3.3 52.4
  Dyfed              | 1_Dyfed              | -4.5 51.95
  Gwent              | 1_Gwent              | -2.9 51.75
  Ulaid              | 1_Ulaid              | -6.1 54.5
  Northern Ui Neill  | 1_Northern Ui Neill  | -7.4 54.9
  Airgialla          | 1_Airgialla          | -7 54.2
  Connacht           | 1_Connacht           | -8.8 53.7
  Southern Ui Neill  | 1_Southern Ui Neill  | -7.3 53.5
  Laigin             | 1_Laigin             | -6.7 52.9
  Munster            | 1_Munster            | -8.7 52.2
`);

/**
 * Holds the 22 lands inside Germany, kept apart from the 15 neighbours that the Germany plan
 * appends after them for a total of 37. Columns are name, flag and position, with longitude before
 * latitude. Many rows leave the flag column empty but keep both separators, so the position
 * remains the third field; preserve that shape when adding a row. The flag names are not uniform:
 * a land may use a country code such as de or a named flag such as prussia, so copy the spelling
 * exactly instead of normalising it.
 */
const germanLands = nationList(`
  Schleswig-Holstein      | de            | 9.8 54.3
  Hamburg                 |               | 9.9 53.5
  Mecklenburg             |               | 12.2 53.8
  Pomerania               |               | 13.6 53.9
  Lower Saxony            |               | 9.3 52.9
  Frisia                  |               | 7.7 53.3
  Prussia                 | prussia       | 13.4 52.5
  Altmark                 | de            | 11.5 52.6
  Saxony-Anhalt           |               | 11.8 51.8
  Westphalia              |               | 7.9 51.9
  Rhineland               |               | 6.8 50.9
  Hesse                   |               | 9 50.6
  Thuringia               |               | 11 50.9
  Saxony                  | east_germany  | 13.2 51
  Lusatia                 |               | 14.3 51.6
  Palatinate              | west_germany  | 7.7 49.5
  Saarland                |               | 6.9 49.4
  Franconia               | de            | 10.8 49.6
  Swabia                  |               | 9.4 48.5
  Baden                   |               | 8 48
  Bavaria                 |               | 12 48.5
  Upper Palatinate        |               | 12.1 49.4
`);

/**
 * Each plan stands alone: a nation that recurs, such as Sicily at 14 37.5 in Europe and 13.6 37.7
 * in Italia, is a separate row, so moving one leaves the other as it was. Scale varies widely,
 * from Europe's 5000 km over 1600 units (about 3.1 km per unit) to Lemnos's 46 km over 1400 (about
 * 0.033), so a coordinate step that is invisible on one map is a large shift on another. Changing
 * size alters the ratio and thus the ground height: Europe covers 5000 * 1280 / 1600 = 4000 km.
 * MareNostrum alone sets relief, with its three thresholds in ascending order.
 */
export const europeanMaps: readonly MapPlan[] = [
  {
    map: GameMapType.Europe,
    size: [1600, 1280],
    center: [16, 53],
    kilometresAcross: 5000,
    rivers: ["Danube", "Rhine", "Volga", "Dnieper", "Don", "Neva"],
    countries: true,
    nations: nationList(`
      Scotland         | gb-sct       | -4 56.8
      Lapland          | Sami flag    | 24 68.3
      Bavaria          | de           | 11.8 48.6
      Brittany         | brittany     | -2.8 48.2
      Occitania        | 1_Occitania  | 2 43.8
      Catalonia        | es-ct        | 1.5 41.8
      Andalusia        | seville      | -5 37.4
      Sicily           | Sicily       | 14 37.5
      Crimea           | ua           | 34.2 45.2
      Karelia          | North karelia | 33 63.5
      Novgorod         | ru           | 32 58.3
      Muscovy          | Romanov Russia | 38 55.5
      Volga Bulgaria   | Chuvashia    | 49 55
      Komi             | ru           | 54 63.5
      Circassia        | Circassia    | 40.5 44.9
      Anatolia         | tr           | 30 39
    `),
  },
  {
    map: GameMapType.EuropeClassic,
    size: [1200, 1040],
    center: [12, 49.5],
    kilometresAcross: 3900,
    countries: true,
    nations: countryNations("United Kingdom", "France", "Spain", "Germany", "Italy", "Turkey"),
  },
  {
    map: GameMapType.BritanniaClassic,
    size: [1000, 1320],
    center: [-4, 54.6],
    kilometresAcross: 960,
    nations: britishKingdoms,
  },
  {
    map: GameMapType.Britannia,
    size: [1400, 1440],
    center: [-1.8, 54.1],
    kilometresAcross: 1250,
    rivers: ["Thames", "Severn", "Shannon", "Seine", "Rhine"],
    nations: [
      ...britishKingdoms,
      ...nationList(`
        Normandy  | normandy  | 0 49
        Brittany  | brittany  | -2.9 48.3
        Flanders  | Flanders  | 3.3 51
        Francia   | 1_Franks  | 2.6 49.4
        Frisia    | nl        | 5.7 52.8
      `),
    ],
  },
  {
    map: GameMapType.GatewayToTheAtlantic,
    size: [1600, 1240],
    center: [-4.5, 38.4],
    kilometresAcross: 2300,
    rivers: ["Guadalquivir", "Tagus", "Ebro", "Garonne"],
    nations: nationList(`
      Portugal          | pt              | -8 39.7
      Galicia           | es-ga           | -8 42.8
      Asturias          | asturias        | -5.8 43.2
      Leon              | leon            | -5.8 41.9
      Castile           | castille        | -3.7 41.2
      Basque Country    | es-pv           | -2.3 43
      Aragon            | es              | -0.7 41.2
      Catalonia         | es-ct           | 1.6 41.9
      Valencia          | valencia        | -0.8 39.4
      Toledo            | Second Spanish Republic | -4.3 39.6
      Seville           | seville         | -5.9 37.6
      Cordoba           | cordoba         | -4.6 38.2
      Granada           | granada         | -3.2 37.3
      Aquitaine         | aquitaine       | 0 44.9
      Occitania         | 1_Occitania     | 1.9 43.7
      Provence          | provence        | 5.8 43.9
      Corsica           | Corsica         | 9.1 42.1
      Sardinia          | neuragic_empire | 9 40
      Morocco           | ma              | -6.6 33.4
      Rif               | Amazigh flag    | -4 34.9
      Atlas             | Amazigh flag    | -5.5 32
      Oran              | dz              | -0.6 35.3
      Algiers           | dz              | 3 36.2
      Constantine       | dz              | 6.6 36
      Sahara            | dz              | 2 33
    `),
  },
  {
    map: GameMapType.Italia,
    size: [1200, 1400],
    center: [12.3, 42.1],
    kilometresAcross: 1100,
    rivers: ["Po"],
    nations: nationList(`
      Piedmont          | italy     | 7.8 45
      Liguria           | it        | 8.6 44.5
      Lombardy          |           | 9.7 45.5
      Venice            | venice    | 11.8 45.6
      Trentino          | it        | 11.2 46.3
      Friuli            |           | 13.1 46.2
      Emilia            |           | 10.6 44.6
      Romagna           |           | 12 44.2
      Tuscany           |           | 11.1 43.4
      Umbria            |           | 12.5 42.9
      Marche            |           | 13.3 43.3
      Rome              | SPQR      | 12.6 41.9
      Abruzzo           | it        | 13.8 42.2
      Naples            |           | 14.4 41.1
      Apulia            |           | 16.6 41
      Salento           |           | 18 40.3
      Basilicata        |           | 16 40.5
      Calabria          |           | 16.4 39.2
      Sicily            | Sicily    | 13.6 37.7
      Syracuse          | Athens    | 14.8 37.2
      Sardinia          | neuragic_empire | 9.1 40.3
      Cagliari          | it        | 8.8 39.4
      Corsica           | Corsica   | 9.1 42.2
      Slovenia          | si        | 14.8 46
      Croatia           | hr        | 16 45.5
      Dalmatia          | hr        | 16.4 43.9
      Bosnia            | ba        | 17.8 44.3
      Austria           | at        | 14.2 47
      Tyrol             | at        | 11.4 47.1
      Ticino            | ch        | 8.6 46.6
      Provence          | provence  | 6.2 44
    `),
  },
  {
    map: GameMapType.Halkidiki,
    size: [1400, 1000],
    center: [23.52, 40.38],
    kilometresAcross: 200,
    nations: nationList(`
      Thessaloniki      | gr          | 22.98 40.62
      Pella             | Macedonia   | 22.55 40.75
      Veria             |             | 22.5 40.52
      Pieria            | gr          | 22.5 40.2
      Polygyros         |             | 23.43 40.38
      Nea Moudania      |             | 23.25 40.27
      Kassandra         |             | 23.45 39.99
      Sithonia          |             | 23.85 40.1
      Mount Athos       | Byzantine Empire | 24.2 40.26
      Ierissos          | gr          | 23.85 40.42
      Arnaia            |             | 23.6 40.49
      Langadas          |             | 23.2 40.76
      Serres            |             | 23.5 40.9
      Amphipolis        | Athens      | 23.85 40.82
      Pangaion          | gr          | 24.15 40.87
      Thasos            |             | 24.65 40.7
    `),
  },
  {
    map: GameMapType.StraitOfGibraltar,
    size: [1600, 1000],
    center: [-5.4, 35.95],
    kilometresAcross: 300,
    nations: nationList(`
      Cadiz             | es           | -6.05 36.4
      Jerez             |              | -5.9 36.65
      Seville           | seville      | -6.35 36.65
      Ronda             | es           | -5.25 36.62
      Marbella          |              | -4.9 36.58
      Malaga            | granada      | -4.5 36.72
      Tarifa            | es           | -5.7 36.12
      Gibraltar         | gi           | -5.4 36.25
      Tangier           | ma           | -5.75 35.7
      Ceuta             | es           | -5.4 35.8
      Tetouan           | ma           | -5.4 35.5
      Larache           |              | -6.05 35.22
      Chefchaouen       | Amazigh flag | -5.25 35.2
      Asilah            | ma           | -5.9 35.47
      Rif               | Amazigh flag | -4.6 35.2
    `),
  },
  {
    map: GameMapType.Lemnos,
    size: [1400, 1040],
    center: [25.24, 39.9],
    kilometresAcross: 46,
    nations: nationList(`
      Myrina            | gr               | 25.08 39.88
      Kaspakas          |                  | 25.1 39.92
      Kontias           |                  | 25.15 39.85
      Atsiki            |                  | 25.22 39.94
      Moudros           |                  | 25.28 39.87
      Fisini            |                  | 25.34 39.82
      Kontopouli        |                  | 25.34 39.93
      Hephaistia        | Athens           | 25.33 39.97
      Plaka             | Byzantine Empire | 25.42 40
      Poliochne         | Lydia            | 25.35 39.86
      Katalakko         | gr               | 25.18 39.96
      Portianou         |                  | 25.19 39.9
    `),
  },
  {
    map: GameMapType.BosphorusStraits,
    size: [1600, 960],
    center: [28.3, 40.72],
    kilometresAcross: 330,
    nations: nationList(`
      Constantinople    | Byzantine Empire | 28.8 41.1
      Uskudar           | Ottoman Empire   | 29.3 41.05
      Izmit             | tr               | 29.9 40.85
      Bursa             | Ottoman Empire   | 29.05 40.2
      Iznik             | tr               | 29.7 40.45
      Yalova            |                  | 29.2 40.6
      Bandirma          |                  | 27.9 40.2
      Karacabey         |                  | 28.4 40.2
      Canakkale         |                  | 26.55 40.1
      Biga              | tr               | 27.2 40.2
      Gallipoli         |                  | 26.6 40.42
      Kesan             |                  | 26.75 40.8
      Tekirdag          |                  | 27.4 41
      Corlu             |                  | 27.8 41.2
      Thrace            | bg               | 27.2 41.3
      Catalca           | tr               | 28.35 41.25
      Sile              |                  | 29.6 41.1
      Enez              | gr               | 26.4 40.85
    `),
  },
  {
    map: GameMapType.Alps,
    size: [1600, 1000],
    center: [10.4, 46.3],
    kilometresAcross: 1060,
    nations: nationList(`
      Provence          | provence      | 6 44
      Dauphine          | fr            | 5.8 45
      Savoy             | italy         | 6.5 45.7
      Lyon              | fr            | 4.8 45.8
      Burgundy          | burgundy      | 5 47.2
      Franche-Comte     | fr            | 6.3 47.2
      Geneva            | ch            | 6.6 46.5
      Valais            |               | 7.6 46.2
      Bern              |               | 7.5 46.9
      Zurich            |               | 8.7 47.4
      Ticino            |               | 8.8 46.3
      Grisons           |               | 9.6 46.7
      Alsace            | fr            | 7.4 48.2
      Swabia            | de            | 9.4 48.2
      Bavaria           |               | 11.5 48.2
      Liechtenstein     | li            | 9.6 47.3
      Vorarlberg        | at            | 10.1 47.3
      Tyrol             |               | 11.5 47.2
      Salzburg          |               | 13.1 47.6
      Carinthia         |               | 13.8 46.8
      Styria            | Habsburg Austria | 15 47.3
      Vienna            |               | 16.1 48.1
      Hungary           | hu            | 17 47.3
      Slovenia          | si            | 14.7 46
      Croatia           | hr            | 16.1 45.7
      Istria            |               | 14 45.3
      Friuli            | it            | 13.1 46.2
      Venice            | venice        | 12 45.7
      South Tyrol       | it            | 11.4 46.6
      Lombardy          |               | 9.6 45.5
      Piedmont          |               | 7.9 45
      Genoa             |               | 8.9 44.5
      Emilia            |               | 10.8 44.6
    `),
  },
  {
    map: GameMapType.Aegean,
    size: [1400, 1400],
    center: [25, 38.3],
    kilometresAcross: 780,
    nations: nationList(`
      Athens            | Athens           | 23.7 38.1
      Sparta            | Sparta           | 22.4 37.1
      Corinth           | gr               | 22.7 37.8
      Elis              |                  | 21.6 37.7
      Achaea            |                  | 22 38.1
      Thebes            |                  | 23.3 38.4
      Aetolia           |                  | 21.7 38.6
      Thessaly          |                  | 22.3 39.5
      Epirus            |                  | 20.9 39.6
      Macedon           | Macedonia        | 22.3 40.7
      Euboea            | gr               | 23.8 38.6
      Chalcidice        |                  | 23.5 40.4
      Thrace            | bg               | 25.5 41.3
      Byzantium         | Byzantine Empire | 28 41.2
      Troy              | Phrygia          | 26.6 39.8
      Lesbos            | gr               | 26.3 39.2
      Chios             |                  | 26.05 38.4
      Lydia             | Lydia            | 28 38.5
      Ionia             | tr               | 27.2 38.2
      Phrygia           | Phrygia          | 29.4 39
      Mysia             | tr               | 28 39.8
      Caria             |                  | 28 37.4
      Samos             | gr               | 26.8 37.7
      Rhodes            |                  | 28 36.2
      Naxos             |                  | 25.5 37.05
      Knossos           |                  | 25.1 35.2
      Kydonia           |                  | 24 35.4
      Lemnos            |                  | 25.2 39.9
    `),
  },
  {
    map: GameMapType.ArchipelagoSea,
    size: [1500, 1120],
    center: [21.4, 60.2],
    kilometresAcross: 170,
    nations: nationList(`
      Turku             | fi    | 22.4 60.5
      Naantali          |       | 22 60.47
      Uusikaupunki      |       | 21.5 60.75
      Salo              |       | 22.9 60.4
      Parainen          |       | 22.25 60.28
      Kemio             |       | 22.7 60.18
      Mynamaki          |       | 22 60.7
      Kustavi           |       | 21.4 60.53
      Mariehamn         | ax    | 19.95 60.15
      Saltvik           |       | 20.1 60.3
      Sund              |       | 20.15 60.22
      Nagu              | fi    | 21.9 60.19
      Korpo             |       | 21.6 60.17
    `),
  },
  {
    map: GameMapType.Balkans,
    size: [1400, 1260],
    center: [21.6, 42.3],
    kilometresAcross: 1150,
    rivers: ["Danube"],
    countries: true,
    nations: nationList(`
      Dalmatia          | hr                | 16.5 43.9
      Slavonia          | hr                | 17.8 45.4
      Vojvodina         | yugoslavia        | 20 45.6
      Banat             | ro                | 21.7 45.5
      Transylvania      | ro                | 24 46.2
      Wallachia         | ro                | 25 44.5
      Dobruja           | ro                | 28.1 44.6
      Epirus            | gr                | 20.9 39.5
      Macedonia         | Macedonia         | 22.8 40.9
      Thrace            | bg                | 26 42
      Rhodope           | bg                | 24.5 41.8
      Vidin             | bg                | 23 43.4
      Varna             | bg                | 27.3 43.2
      Athens            | Athens            | 23.6 38.2
      Constantinople    | Byzantine Empire  | 28.2 41.3
      Lydia             | Lydia             | 28 38.6
      Apulia            | it                | 16.8 41
      Calabria          | it                | 16.4 39.2
    `),
  },
  {
    map: GameMapType.Baltics,
    size: [1300, 1300],
    center: [24.4, 57.2],
    kilometresAcross: 720,
    rivers: ["Neva"],
    nations: nationList(`
      Estonia           | ee        | 25.4 59
      Tartu             | ee        | 26.7 58.3
      Saaremaa          | ee        | 22.5 58.4
      Parnu             | ee        | 24.7 58.5
      Livonia           | lv        | 25.4 57.4
      Riga              | lv        | 24.3 56.8
      Courland          | lv        | 22 57
      Latgale           | lv        | 27 56.5
      Samogitia         | lt        | 22.4 55.7
      Lithuania         | lt        | 24.2 55.3
      Vilnius           | Polish–Lithuanian Commonwealth | 25.4 54.6
      Suvalkija         | lt        | 23.2 54.7
      Konigsberg        | prussia   | 21 54.7
      Danzig            | Danzig    | 18.9 54.1
      Masuria           | pl        | 21 54
      Polotsk           | by        | 28.4 55.4
      Minsk             | by        | 27.5 54.1
      Grodno            | by        | 24.6 53.9
      Pskov             | ru        | 28.7 57.7
      Novgorod          | ru        | 29 58.7
      Ingria            | ru        | 29.3 59.6
      Gotland           | se        | 18.5 57.4
      Stockholm         | se        | 18 59.4
      Helsinki          | fi        | 25 60.3
    `),
  },
  {
    map: GameMapType.Crimea,
    size: [1600, 1120],
    center: [34.7, 45.4],
    kilometresAcross: 470,
    nations: nationList(`
      Sevastopol        | ru            | 33.75 44.75
      Bakhchisaray      | Mongol Empire | 33.9 45
      Yalta             | ua            | 34.3 44.62
      Simferopol        | ua            | 34.2 45.1
      Yevpatoria        | ua            | 33.5 45.35
      Tarkhankut        | ua            | 32.8 45.45
      Dzhankoi          | ua            | 34.4 45.65
      Feodosia          | Byzantine Empire | 35.2 45.15
      Kerch             | Athens        | 36.1 45.3
      Perekop           | ua            | 33.6 46.2
      Kherson           |               | 32.7 46.6
      Henichesk         |               | 34.8 46.35
      Melitopol         |               | 35.4 46.6
      Taman             | ru            | 37 45.2
      Anapa             | Circassia     | 37.3 44.95
    `),
  },
  {
    map: GameMapType.DanishStraits,
    size: [1400, 1300],
    center: [11.2, 56],
    kilometresAcross: 470,
    nations: nationList(`
      Jutland           | dk       | 9.3 56.1
      Aalborg           |          | 9.9 57
      Thy               |          | 8.6 56.9
      Aarhus            |          | 10.3 56.3
      Esbjerg           |          | 8.7 55.6
      Schleswig         |          | 9.2 55
      Funen             |          | 10.4 55.3
      Zealand           |          | 11.7 55.5
      Copenhagen        |          | 12.3 55.7
      Lolland           |          | 11.5 54.75
      Bornholm          |          | 14.9 55.15
      Scania            | se       | 13.6 55.8
      Halland           |          | 13 56.8
      Smaland           |          | 14.4 57
      Gothenburg        |          | 12.4 57.8
      Holstein          | de       | 9.8 54.2
      Rugen             |          | 13.4 54.4
    `),
  },
  {
    map: GameMapType.France,
    size: [1400, 1320],
    center: [2.5, 46.55],
    kilometresAcross: 1140,
    rivers: ["Loire", "Seine", "Garonne", "Rhone", "Rhine"],
    nations: nationList(`
      Brittany          | brittany     | -2.9 48.2
      Normandy          | normandy     | 0 49
      Paris             | paris        | 2.4 48.7
      Picardy           | fr           | 2.6 49.9
      Flanders          | Flanders     | 3.2 50.9
      Champagne         | fr           | 4.4 48.9
      Lorraine          |              | 6.2 48.7
      Alsace            |              | 7.5 48.3
      Anjou             |              | -0.4 47.5
      Poitou            |              | -0.2 46.6
      Orleans           |              | 1.8 47.7
      Berry             |              | 2.3 46.9
      Burgundy          | burgundy     | 4.6 47.1
      Franche-Comte     | fr           | 6.1 47.1
      Limousin          |              | 1.6 45.8
      Auvergne          |              | 3.2 45.6
      Lyon              |              | 4.7 45.8
      Savoy             | italy        | 6.5 45.6
      Aquitaine         | aquitaine    | -0.4 44.8
      Gascony           |              | -0.3 43.7
      Armagnac          | armagnac     | 0.6 43.9
      Occitania         | 1_Occitania  | 2.2 43.9
      Languedoc         |              | 3.6 43.8
      Provence          | provence     | 5.9 43.8
      Dauphine          | fr           | 5.6 44.9
      Nice              |              | 7 43.9
      Corsica           | Corsica      | 9.1 42.2
      Wallonia          | Wallonia     | 5 50.3
      Luxembourg        | lu           | 6.1 49.8
      Baden             | de           | 8.2 48.2
      Rhineland         | de           | 7 50.3
      Switzerland       | ch           | 7.7 46.9
      Piedmont          | it           | 7.8 45
      Catalonia         | es-ct        | 1.8 42
      Aragon            | es           | -0.5 42.2
      Basque Country    | es-pv        | -2 43
      Kent              | 1_Kent       | 0.5 51.2
      Wessex            | 1_Wessex     | -2 51
    `),
  },
  {
    map: GameMapType.Germany,
    size: [1200, 1400],
    center: [10.4, 51.2],
    kilometresAcross: 800,
    rivers: ["Rhine", "Elbe", "Danube", "Oder"],
    nations: [
      ...germanLands,
      ...nationList(`
        Silesia           | Lower Silesia    | 15.9 51.2
        Greater Poland    | pl               | 15.5 52.4
        Bohemia           | cz               | 14.4 50
        Plzen             | cz               | 13.3 49.7
        Austria           | Habsburg Austria | 14 48.2
        Tyrol             | at               | 11.4 47.3
        Zurich            | ch               | 8.6 47.4
        Alsace            | fr               | 7.3 48.5
        Lorraine          | fr               | 6.2 48.8
        Luxembourg        | lu               | 6 49.8
        Belgium           | be               | 5.4 50.5
        Netherlands       | nl               | 5.7 52.2
        Groningen         | nl               | 6.6 53.1
        Denmark           | dk               | 9.2 55.2
        Funen             | dk               | 10.4 55.3
      `),
    ],
  },
  {
    map: GameMapType.IrishSea,
    size: [1200, 1300],
    center: [-4.8, 53.7],
    kilometresAcross: 440,
    nations: nationList(`
      Dublin            | ie                  | -6.5 53.4
      Wexford           | Leinster            | -6.6 52.5
      Kildare           | 1_Laigin            | -7.1 53
      Waterford         | 1_Munster           | -7.6 52.3
      Meath             | 1_Southern Ui Neill | -7 53.7
      Armagh            | 1_Airgialla         | -6.8 54.3
      Antrim            | northern_ireland    | -6.3 54.8
      Derry             | 1_Northern Ui Neill | -7.2 54.9
      Galloway          | gb-sct              | -4.3 55.1
      Ayrshire          |                     | -4.4 55.5
      Cumberland        | 1_Strathclyde       | -3 54.6
      Isle of Man       | im                  | -4.5 54.25
      Lancashire        | gb-eng              | -2.6 53.8
      Cheshire          | 1_Mercia            | -2.6 53.2
      Anglesey          | gb-wls              | -4.3 53.25
      Gwynedd           | 1_Gwynedd           | -3.7 52.9
      Powys             | 1_Powys             | -3.4 52.4
      Dyfed             | 1_Dyfed             | -4.6 51.95
      Gwent             | 1_Gwent             | -3.1 51.8
      Yorkshire         | 1_Northumbria       | -1.9 54.2
      Shropshire        | gb-eng              | -2.5 52.5
    `),
  },
  {
    map: GameMapType.MareNostrum,
    size: [2000, 1000],
    center: [16, 38.6],
    kilometresAcross: 4300,
    rivers: ["Nile", "Danube", "Po", "Rhone", "Ebro"],
    relief: { plains: 380, highland: 1100, peaks: 3000 },
    nations: nationList(`
      Rome              | SPQR              | 12.7 42
      Carthage          | Carthage          | 9.7 36.3
      Numidia           | Amazigh flag      | 6.3 35.8
      Mauretania        | Amazigh flag      | 2 35.6
      Tingitana         | Amazigh flag      | -5.5 34.3
      Garamantes        | Garamant          | 14 31
      Cyrene            | gr                | 21.6 32.3
      Egypt             | Khemet            | 31 30.3
      Judah             | Kingdom of Judah  | 35.1 31.7
      Damascus          | Aram Damascus     | 36.8 33.7
      Colchis           | Colchis           | 42 42.2
      Pontus            | Persia            | 37 40.6
      Cappadocia        | Achaemenid Empire | 35 38.7
      Phrygia           | Phrygia           | 31 39.2
      Lydia             | Lydia             | 28.3 38.5
      Bithynia          | Byzantine Empire  | 30.5 40.8
      Cyprus            | cy                | 33 35
      Athens            | Athens            | 23.6 38.2
      Sparta            | Sparta            | 22.3 37.2
      Macedon           | Macedonia         | 22.2 40.8
      Epirus            | al                | 20.6 39.9
      Crete             | gr                | 25 35.2
      Thrace            | bg                | 26 42.2
      Dacia             | ro                | 24 45.8
      Illyria           | hr                | 17.5 44
      Pannonia          | hu                | 18 46.7
      Noricum           | at                | 14 47.3
      Etruria           | it                | 11.2 43.5
      Veneti            | venice            | 12 45.8
      Ligures           | it                | 8 44.7
      Syracuse          | Sicily            | 14.6 37.4
      Sardinia          | neuragic_empire   | 9 40
      Corsica           | Corsica           | 9.1 42.2
      Massalia          | provence          | 5.5 43.8
      Aquitania         | aquitaine         | 0 44.6
      Celtica           | fr                | 2.8 46.5
      Helvetia          | ch                | 7.6 46.9
      Iberia            | es-ct             | 0 41.2
      Celtiberia        | castille          | -3 40.8
      Lusitania         | pt                | -8 39.5
      Tartessos         | seville           | -5.6 37.4
      Gallaecia         | es-ga             | -7.5 42.5
      Bosporan Kingdom  | ua                | 34.3 45.2
      Scythia           | ua                | 32 47.3
    `),
  },
  {
    map: GameMapType.Scandinavia,
    size: [1200, 1560],
    center: [17.2, 63.2],
    kilometresAcross: 1500,
    rivers: ["Neva"],
    nations: nationList(`
      Denmark           | dk            | 9.3 56
      Zealand           | dk            | 11.8 55.5
      Scania            | se            | 13.7 56
      Gotaland          |               | 14 57.8
      Svealand          |               | 16 59.7
      Dalarna           |               | 14.5 61
      Jamtland          |               | 14.5 63.3
      Vasterbotten      |               | 18 64.5
      Norrbotten        |               | 20.5 66.8
      Gotland           |               | 18.5 57.4
      Ostfold           | no            | 11 59.7
      Telemark          |               | 8.6 59.4
      Rogaland          |               | 6.5 58.9
      Vestland          |               | 6.8 61
      Innlandet         |               | 10 61.7
      Trondelag         |               | 11 63.6
      Nordland          |               | 14.5 66.3
      Troms             |               | 19.5 69
      Finnmark          | Sami flag     | 25 69.8
      Lapland           | fi            | 26.5 67.5
      Ostrobothnia      |               | 23 63
      Oulu              |               | 27 65
      Savonia           |               | 27.5 62.5
      Finland           |               | 24 61
      North Karelia     | North karelia | 30 62.8
      Karelia           | ru            | 33 64
      Kola              |               | 35 67.8
      Ingria            |               | 30.5 59.3
      Estonia           | ee            | 25.8 58.9
      Latvia            | lv            | 25 57
      Lithuania         | lt            | 23.8 55.5
      Aland             | ax            | 20 60.25
    `),
  },
];
