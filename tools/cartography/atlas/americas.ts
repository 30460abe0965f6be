/*
 * Builds the list of map plans for the Americas, from whole continents down to single straits and
 * lake districts. Each plan pairs a map id with a centre, a size, a ground extent in kilometres
 * and hints about water or terrain, plus its starting nations. The nations are written as text
 * tables that nationList turns into data while the module loads, so importing the module runs that
 * parsing. One table is kept apart and merged into the United States plan; the others sit inline
 * and are independent, so a place named in two maps has its own position in each.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { nationList } from "./nationList";

/**
 * Each row holds a name, an identifier and a position, split by pipes, with longitude before
 * latitude: "-120.3 47.3" lies 120.3 degrees west and 47.3 north. Swapping the two numbers would
 * give an impossible latitude for many rows. The identifier need not match the name: spaces become
 * underscores in New_Mexico, and Georgia uses Georgia_US, so copy it exactly. The const must stand
 * above americanMaps, whose initialiser reads it straight away. Its 44 rows are spread into the
 * United States plan ahead of 9 rows for Mexico and Canada, 53 in total, and the spread leaves
 * this list unchanged.
 */
const states = nationList(`
  Washington        | Washington     | -120.3 47.3
  Oregon            | Oregon         | -120.8 44
  California        | California     | -120.5 37.5
  Nevada            | Nevada         | -116.8 39.5
  Idaho             | Idaho          | -114.5 44
  Montana           | Montana        | -109.5 47
  Wyoming           | Wyoming        | -107.5 43
  Utah              | Utah           | -111.5 39.3
  Arizona           | Arizona        | -111.7 34.3
  New Mexico        | New_Mexico     | -106 34.4
  Colorado          | Colorado       | -105.5 39
  North Dakota      | North_Dakota   | -100.4 47.4
  South Dakota      | South_Dakota   | -100.3 44.4
  Nebraska          | Nebraska       | -99.7 41.5
  Kansas            | Kansas         | -98.4 38.5
  Oklahoma          | Oklahoma       | -97.5 35.5
  Texas             | Texas          | -99 31.4
  Minnesota         | Minnesota      | -94.5 46
  Iowa              | Iowa           | -93.5 42
  Missouri          | Missouri       | -92.5 38.4
  Arkansas          | Arkansas       | -92.5 34.8
  Louisiana         | Louisiana      | -92.3 31
  Wisconsin         | Wisconsin      | -89.8 44.5
  Illinois          | Illinois       | -89.2 40
  Mississippi       | Mississippi    | -89.7 32.7
  Michigan          | Michigan       | -84.8 43.5
  Indiana           | Indiana        | -86.2 40
  Kentucky          | Kentucky       | -85.3 37.5
  Tennessee         | Tennessee      | -86.3 35.8
  Alabama           | Alabama        | -86.8 32.8
  Georgia           | Georgia_US     | -83.4 32.7
  Florida           | Florida        | -81.6 28.2
  Ohio              | Ohio           | -82.8 40.3
  West Virginia     | West_Virginia  | -80.6 38.7
  Virginia          | Virginia       | -78.4 37.5
  North Carolina    | North_Carolina | -79.2 35.5
  South Carolina    | South_Carolina | -80.9 33.9
  Pennsylvania      | Pennsylvania   | -77.8 40.9
  Maryland          | Maryland       | -76.8 39.4
  New York          | New_York       | -75.5 42.9
  New Jersey        | New_Jersey     | -74.6 40.2
  Vermont           | Vermont        | -72.7 44
  New Hampshire     | New_Hampshire  | -71.5 43.7
  Maine             | Maine          | -69.2 45.3
`);

/**
 * Centres, inland seas and channel courses also put longitude first, so western longitudes are
 * negative. Hints such as relief, rivers, riverWidth, coastSmoothing, inlandSeas and channels
 * appear just on the plans that need them. A channel course is one string of comma-separated
 * points with a width in kilometres. In FingerLakes, two 1.4 km courses both contain -77.14 42.49,
 * which makes a fork: move that point in both or the branch comes loose. Rows may leave the middle
 * column blank, but keep both pipes. The readonly type blocks changes to the array at compile time
 * and does not freeze it at run time.
 */
export const americanMaps: readonly MapPlan[] = [
  {
    map: GameMapType.NorthAmerica,
    size: [1400, 1400],
    center: [-97, 46.5],
    kilometresAcross: 8000,
    relief: { plains: 400, highland: 1250, peaks: 3300 },
    rivers: ["Mississippi", "Missouri", "Ohio", "Saint Lawrence", "Mackenzie", "Yukon", "Columbia"],
    nations: nationList(`
      Alaska            | Alaska         | -153 65
      Yukon             | ca             | -135 62
      British Columbia  | Chinook        | -123 54
      Alberta           | ca             | -114 54.5
      Saskatchewan      |                | -106 54
      Manitoba          |                | -98.5 54.5
      Ontario           |                | -87 50.5
      Quebec            | Quebec         | -73 50
      Labrador          | ca             | -62.5 54
      Newfoundland      |                | -56 48.7
      Nova Scotia       |                | -65.5 46
      Ungava            |                | -74 58
      Northwest         |                | -119 63
      Nunavut           |                | -98 64.5
      Baffin            | polar_bears    | -71 68.5
      Victoria Island   | ca             | -110 71
      Ellesmere         |                | -80 79.5
      Greenland         | gl             | -45 68
      Thule             | gl             | -55 77
      Washington        | Washington     | -120.3 47
      California        | California     | -120.3 37.5
      Rocky Mountains   | Colorado       | -106.5 39.5
      Montana           | Montana        | -109.5 46.5
      Utah              | Utah           | -112.5 40
      Arizona           | Arizona        | -111.7 34.3
      Dakota            | North_Dakota   | -100.4 46
      Kansas            | Kansas         | -98.4 39
      Texas             | Texas          | -99 31.4
      Minnesota         | Minnesota      | -94.5 45.5
      Illinois          | Illinois       | -89.2 40
      Louisiana         | Louisiana      | -92 32
      Tennessee         | Tennessee      | -86.3 35.8
      Florida           | Florida        | -81.8 28.5
      Carolina          | South_Carolina | -80.5 34.5
      Virginia          | USA 1776       | -78.4 38
      New York          | New_York       | -75.5 42.9
      Ohio              | Ohio           | -83 40.5
      Mexico            | mx             | -100 20
      Sonora            |                | -110 29.5
      Chihuahua         |                | -105 27.5
      Aztec Empire      | Aztec Empire   | -97 18
      Yucatan           | mx             | -89 20
      Guatemala         | gt             | -90.4 15.2
      Honduras          | hn             | -86.6 14.5
      Cuba              | cu             | -78.5 21.7
      Hispaniola        | do             | -71 19
      Venezuela         | ve             | -68 8.5
    `),
  },
  {
    map: GameMapType.SouthAmerica,
    size: [1200, 1640],
    center: [-59.5, -21.5],
    kilometresAcross: 5650,
    relief: { plains: 330, highland: 1100, peaks: 4600 },
    rivers: ["Amazon", "Orinoco", "Parana", "Paraguay", "Madeira", "Negro", "Tocantins"],
    nations: nationList(`
      Colombia          | co             | -73.8 5
      Venezuela         | ve             | -66 8
      Guayana           | ve             | -63 5.5
      Guyana            | gy             | -58.9 5
      Suriname          | sr             | -55.9 4.2
      French Guiana     | gf             | -53 4
      Ecuador           | ec             | -78.4 -1.3
      Peru              | pe             | -75 -11.5
      Loreto            | pe             | -75 -4.5
      Cusco             | pe             | -72 -14.3
      Bolivia           | bo             | -65 -17.5
      Beni              | bo             | -65.5 -13
      Paraguay          | py             | -57 -25.5
      Chaco             | py             | -60.5 -21.5
      Uruguay           | uy             | -56 -32.8
      Atacama           | cl             | -69.2 -23.5
      Santiago          | cl             | -70.8 -33.5
      Chiloe            | cl             | -72.5 -39.5
      Magallanes        | cl             | -72 -52
      Buenos Aires      | buenos_aires   | -60 -36.5
      Cordoba           | ar             | -64 -32
      Mendoza           | ar             | -68 -34.5
      Catamarca         | catamarca      | -66.5 -27
      Corrientes        | ar             | -58.3 -29
      Salta             | ar             | -63.5 -24.3
      Pampa             | ar             | -65.5 -37.3
      Patagonia         | ar             | -68.5 -43.5
      Santa Cruz        | Santa Cruz     | -70 -48.8
      Tierra del Fuego  | ar             | -68 -54
      Amazonas          | amazonas       | -64 -4.8
      Roraima           | br             | -61.5 2
      Para              | Para           | -53 -5.5
      Amapa             | br             | -51.8 1.3
      Acre              | br             | -69.5 -9
      Rondonia          | br             | -62.5 -11
      Mato Grosso       | br             | -56 -13
      Pantanal          | br             | -55 -20
      Goias             | br             | -49.5 -16
      Maranhao          | br             | -45.5 -5
      Ceara             | Ceara          | -39.5 -5.3
      Pernambuco        | br             | -37.5 -8.3
      Bahia             | bahia          | -41.5 -12.5
      Minas Gerais      | minas_gerais   | -44.5 -18.5
      Rio de Janeiro    | rio_de_janeiro | -42.5 -21.8
      Sao Paulo         | Sao Paulo      | -48.8 -22
      Parana            | br             | -51.5 -25
      Rio Grande do Sul | br             | -53.5 -29.5
      Panama            | pa             | -80.5 8.4
      Falkland Islands  | fk             | -59 -51.8
    `),
  },
  {
    map: GameMapType.UnitedStates,
    size: [1800, 1080],
    center: [-96.3, 38.4],
    kilometresAcross: 4900,
    relief: { plains: 420, highland: 1400, peaks: 3300 },
    rivers: ["Mississippi", "Missouri", "Ohio", "Arkansas", "Tennessee", "Columbia", "Colorado"],
    nations: [
      ...states,
      ...nationList(`
        Baja California   | mx             | -115 31
        Sonora            | mx             | -110.5 29.5
        Chihuahua         | mx             | -106 28.5
        Coahuila          | mx             | -102 27
        Alberta           | ca             | -113 50.5
        Saskatchewan      | ca             | -106 50.5
        Manitoba          | ca             | -98.5 50.3
        Ontario           | ca             | -86 49.8
        Quebec            | Quebec         | -74 47.5
      `),
    ],
  },
  {
    map: GameMapType.MississippiRiver,
    size: [1100, 1700],
    center: [-90.7, 38.2],
    kilometresAcross: 1350,
    riverWidth: 5,
    rivers: ["Mississippi", "Missouri", "Ohio", "Illinois", "Arkansas", "Tennessee"],
    nations: nationList(`
      New Orleans       | Louisiana      | -90.8 30.1
      Baton Rouge       |                | -92 30.9
      Shreveport        |                | -93.5 32.3
      Natchez           | Mississippi    | -90.8 31.8
      Jackson           |                | -89.8 32.6
      Mobile            | Alabama        | -88 31.3
      Birmingham        |                | -87.3 33.3
      Little Rock       | Arkansas       | -92.5 35.1
      Delta             |                | -91.8 33.9
      Ozarks            |                | -93.8 36.2
      Memphis           | Tennessee      | -89.2 35.4
      Nashville         |                | -87 36.1
      Paducah           | Kentucky       | -88 37.2
      Louisville        |                | -86 37.6
      Saint Louis       | Missouri       | -91 38.3
      Springfield       |                | -93 37.3
      Kansas City       |                | -94 39.6
      Hannibal          |                | -92 39.9
      Evansville        | Indiana        | -87 38.6
      Indianapolis      |                | -86.2 40
      Carbondale        | Illinois       | -89 38.2
      Peoria            |                | -89.2 40.4
      Chicago           |                | -88.4 41.7
      Galena            |                | -89.6 42.2
      Des Moines        | Iowa           | -93.4 41.6
      Davenport         |                | -91.5 41.9
      Dubuque           |                | -92 43
      Omaha             | Nebraska       | -96.5 41
      Topeka            | Kansas         | -96.5 39
      Sioux Falls       | South_Dakota   | -97 43.8
      Madison           | Wisconsin      | -89.6 43.3
      Eau Claire        |                | -90.8 44.8
      Minneapolis       | Minnesota      | -94.2 45
      Rochester         |                | -93 44
      Duluth            |                | -92.5 46.7
      Bemidji           |                | -95 47.3
      Tulsa             | Oklahoma       | -95.8 36
      Dallas            | Texas          | -95.8 32.7
    `),
  },
  {
    map: GameMapType.GreatLakes,
    size: [1700, 1060],
    center: [-84.3, 45],
    kilometresAcross: 1500,
    inlandSeas: [
      [-88, 47.7],
      [-87, 44],
      [-82.5, 44.8],
      [-81.2, 42.2],
      [-77.8, 43.6],
    ],
    rivers: ["Saint Lawrence"],
    nations: nationList(`
      Duluth            | Minnesota     | -92 47.4
      Minneapolis       |               | -93 45.3
      Apostle Islands   | Wisconsin     | -91 46.2
      Green Bay         |               | -88.5 44.5
      Milwaukee         |               | -88.4 43.2
      Eau Claire        |               | -90.8 44.9
      Chicago           | Illinois      | -88.4 41.9
      Rockford          |               | -89.6 42.4
      Gary              | Indiana       | -86.6 41.3
      Fort Wayne        |               | -85.2 41
      Keweenaw          | Michigan      | -88.5 46.8
      Marquette         |               | -87.5 46.2
      Sault             |               | -84.8 46.3
      Traverse City     |               | -85.2 44.7
      Grand Rapids      |               | -85.6 43
      Saginaw           |               | -84.2 43.5
      Detroit           |               | -83.5 42.5
      Toledo            | Ohio          | -83.3 41.2
      Cleveland         |               | -81.6 41.1
      Erie              | Pennsylvania  | -79.9 41.7
      Buffalo           | New_York      | -78.5 42.6
      Rochester         |               | -77 42.9
      Syracuse          |               | -75.6 43.2
      Thunder Bay       | ca            | -89.5 48.9
      Nipigon           |               | -87 49
      Wawa              |               | -84.5 48
      Sudbury           |               | -81 46.8
      Manitoulin        |               | -82.2 45.75
      Huron             |               | -81.2 43.6
      Niagara           |               | -79.8 43
      Toronto           |               | -79.3 44.1
      Kingston          |               | -76.8 44.8
      Ottawa            |               | -76 45.5
      Algonquin         |               | -78.5 45.8
      Abitibi           | Quebec        | -78 48.2
    `),
  },
  {
    map: GameMapType.GulfOfStLawrence,
    size: [1500, 1160],
    center: [-62.2, 48.4],
    kilometresAcross: 1250,
    rivers: ["Saint Lawrence"],
    nations: nationList(`
      Beauce            | Quebec       | -70.3 46.6
      Manicouagan       |              | -68.7 49.8
      Sept-Iles         |              | -66 50.6
      Cote-Nord         |              | -62 50.8
      Anticosti         |              | -63 49.5
      Gaspe             |              | -65.5 48.8
      Rimouski          |              | -68 48.2
      Labrador          | ca           | -58.5 52
      Newfoundland      |              | -56 49
      Gander            |              | -54.8 48.7
      Northern Peninsula |             | -57 50.3
      Corner Brook      |              | -58 48.4
      Burin             |              | -55.3 47.4
      Cape Breton       |              | -60.7 46.2
      Halifax           |              | -63.3 45
      Yarmouth          |              | -65.7 44.2
      Prince Edward Island |           | -63.2 46.35
      Moncton           |              | -65 46.2
      Miramichi         |              | -65.9 47.2
      Fredericton       |              | -67 45.9
      Maine             | Maine        | -68.8 45.5
    `),
  },
  {
    map: GameMapType.Caribbean,
    size: [1800, 1100],
    center: [-74.5, 17.4],
    kilometresAcross: 3500,
    rivers: ["Panama Canal", "Orinoco"],
    nations: nationList(`
      Cuba              | cu                   | -77.2 20.5
      Havana            |                      | -82 22.7
      Camaguey          |                      | -79.3 22
      Jamaica           | jm                   | -77.3 18.1
      Haiti             | ht                   | -72.3 18.9
      Dominican Republic | do                  | -70.4 19
      Puerto Rico       | pr                   | -66.4 18.2
      Bahamas           | Republic of Pirates  | -78 24.7
      Trinidad          | tt                   | -61.3 10.4
      Miami             | Florida              | -81 26
      Yucatan           | Aztec Empire         | -89 20.3
      Campeche          | mx                   | -90.5 18.5
      Belize            | bz                   | -88.7 17.2
      Guatemala         | gt                   | -90.4 15.2
      El Salvador       | sv                   | -88.7 13.8
      Honduras          | hn                   | -87 14.8
      Mosquito Coast    | hn                   | -84.5 15.2
      Nicaragua         | ni                   | -85 13
      Costa Rica        | cr                   | -84 10.1
      Panama            | pa                   | -81 8.4
      Darien            |                      | -78 8.5
      Cartagena         | co                   | -75 9.5
      Santa Marta       |                      | -73.5 10.3
      Guajira           |                      | -72.2 11.6
      Maracaibo         | ve                   | -71 9.8
      Coro              |                      | -69.7 10.8
      Caracas           |                      | -67 9.8
      Llanos            |                      | -68.8 8.2
      Cumana            |                      | -63.8 9.8
      Guayana           |                      | -62.5 7.5
      Guyana            | gy                   | -60 7.5
    `),
  },
  {
    map: GameMapType.BajaCalifornia,
    size: [1100, 1400],
    center: [-112.4, 27.8],
    kilometresAcross: 960,
    rivers: ["Colorado"],
    nations: nationList(`
      Tijuana           | mx            | -116.7 32.3
      Ensenada          |               | -116.2 31.5
      Mexicali          |               | -115.3 32.3
      San Felipe        |               | -115.1 30.9
      San Quintin       |               | -115.3 30.1
      Vizcaino          |               | -113.6 27.5
      Guerrero Negro    |               | -113.9 28.6
      Mulege            |               | -112.3 26.9
      Loreto            |               | -111.6 26
      Constitucion      |               | -111.6 25
      La Paz            |               | -110.5 24.1
      Los Cabos         |               | -109.9 23.3
      San Diego         | California    | -116.8 33
      Yuma              | Arizona       | -113.8 32.6
      Tucson            |               | -111.2 32.2
      Caborca           | mx            | -112.3 30.6
      Hermosillo        |               | -110.8 29.1
      Nogales           |               | -110.6 30.7
      Guaymas           |               | -110.3 28
      Obregon           |               | -109.7 27.4
      Los Mochis        |               | -108.8 26
      Sierra Madre      | Aztec Empire  | -108.3 28.6
    `),
  },
  {
    map: GameMapType.AmazonRiver,
    size: [2000, 900],
    center: [-60, -2.9],
    kilometresAcross: 2450,
    riverWidth: 4,
    rivers: ["Amazon", "Negro", "Madeira", "Purus", "Tapajos", "Xingu", "Tocantins"],
    relief: { plains: 170, highland: 420, peaks: 1500 },
    nations: nationList(`
      Belem             | Para         | -49 -2.2
      Marajo            |              | -49.7 -0.9
      Macapa            | br           | -52 0.7
      Altamira          | Para         | -52.9 -4.3
      Santarem          |              | -54.4 -3.5
      Obidos            |              | -55.5 -0.8
      Itaituba          |              | -56.8 -4.8
      Maraba            |              | -50.3 -5.3
      Parintins         | amazonas     | -57.3 -3.5
      Maues             |              | -58.5 -5
      Manaus            |              | -60 -1.8
      Presidente Figueiredo |          | -58.3 -1.3
      Barcelos          |              | -62.6 -2.3
      Borba             |              | -60.3 -5
      Coari             |              | -63 -5
      Labrea            |              | -65.3 -6
      Tefe              |              | -65.5 -4.3
      Japura            |              | -67.5 -1.8
      Jutai             |              | -68 -4.3
      Sao Gabriel       |              | -66.8 0.8
      Roraima           | br           | -61.5 1
      Tabatinga         | amazonas     | -69.3 -5.8
      Leticia           | co           | -70.5 -2.5
      Caqueta           | co           | -70.5 0.3
      Tumucumaque       | br           | -55.5 1
    `),
  },
  {
    map: GameMapType.TierraDelFuego,
    size: [1500, 1060],
    center: [-69.6, -53.5],
    kilometresAcross: 690,
    nations: nationList(`
      Punta Arenas      | cl            | -71.3 -53
      Puerto Natales    |               | -72 -51.9
      Ultima Esperanza  |               | -73 -52.4
      Brunswick         |               | -71.5 -53.5
      Riesco            |               | -72 -53
      Santa Ines        |               | -72.8 -53.8
      Porvenir          |               | -69.8 -53.3
      Cameron           |               | -69 -53.9
      Cordillera Darwin |               | -69.8 -54.5
      Navarino          |               | -67.6 -55.1
      Hoste             |               | -69.3 -55.1
      Puerto Edgar      | cl            | -70 -52.5
      Rio Gallegos      | Santa Cruz    | -69.6 -51.8
      Rio Turbio        |               | -71.5 -51.6
      Rio Grande        | ar            | -68 -53.8
      Tolhuin           |               | -67.3 -54.5
      Ushuaia           |               | -66 -54.7
      San Sebastian     |               | -68.3 -53.1
      Staten Island     |               | -64.3 -54.8
    `),
  },
  {
    map: GameMapType.Hecatestrait,
    size: [1200, 1300],
    center: [-130.6, 53.2],
    kilometresAcross: 480,
    nations: nationList(`
      Masset            | ca           | -132.1 53.9
      Skidegate         | Chinook      | -132.1 53.4
      Moresby           |              | -131.9 52.8
      Gwaii Haanas      |              | -131.4 52.3
      Prince Rupert     | ca           | -130 54.4
      Terrace           |              | -128.6 54.5
      Kitimat           |              | -128.4 53.9
      Pitt Island       |              | -129.8 53.6
      Banks             |              | -130.1 53.4
      Princess Royal    |              | -128.8 52.95
      Bella Bella       |              | -127.9 52.3
      Ocean Falls       |              | -127.4 52.6
      Ketchikan         | Alaska       | -131.2 55.5
      Prince of Wales   |              | -132.6 55.5
      Nass              | ca           | -129.2 55.2
      Tweedsmuir        |              | -127.3 53.4
    `),
  },
  {
    map: GameMapType.JuanDeFucaStrait,
    size: [1500, 1060],
    center: [-123.6, 48.45],
    kilometresAcross: 300,
    nations: nationList(`
      Victoria          | ca           | -123.55 48.5
      Sooke             |              | -123.8 48.42
      Port Renfrew      |              | -124.3 48.6
      Duncan            |              | -123.8 48.78
      Lake Cowichan     |              | -124.2 48.85
      Nanaimo           |              | -124.1 49.1
      Port Alberni      |              | -124.8 49.2
      Bamfield          |              | -124.9 48.85
      Vancouver         |              | -122.95 49.2
      Abbotsford        |              | -122.3 49.07
      Bellingham        | Washington   | -122.4 48.75
      Mount Vernon      |              | -122.2 48.4
      Whidbey           |              | -122.65 48.2
      Everett           |              | -122.05 48
      Seattle           |              | -122.2 47.65
      Bremerton         |              | -122.75 47.6
      Port Townsend     |              | -122.9 47.95
      Sequim            |              | -123.15 48.03
      Port Angeles      |              | -123.5 48.02
      Forks             |              | -124.3 47.95
      Neah Bay          | Chinook      | -124.5 48.28
      Olympus           | Washington   | -123.7 47.75
      San Juan          |              | -123.05 48.56
    `),
  },
  {
    map: GameMapType.Manicouagan,
    size: [1200, 1100],
    center: [-68.7, 51.4],
    kilometresAcross: 135,
    coastSmoothing: 0.5,
    nations: nationList(`
      Rene-Levasseur    | Quebec       | -68.7 51.4
      Mont Babel        |              | -68.65 51.5
      Mouchalagane      |              | -69.4 51.6
      Manic             |              | -68.7 51
      Hart-Jaune        |              | -67.95 51.65
      Gagnon            |              | -68.15 51.85
      Uapishka          |              | -67.95 51.4
      Toulnustouc       | ca           | -68.1 51.15
      Outardes          |              | -69.3 51.1
      Plateau           |              | -69.5 51.35
      Fermont           |              | -68.9 51.85
      Peribonka         |              | -69.5 51.8
    `),
  },
  {
    map: GameMapType.ClearwaterLakes,
    size: [1400, 1000],
    center: [-74.42, 56.15],
    kilometresAcross: 108,
    coastSmoothing: 0.5,
    nations: nationList(`
      Richmond          | ca           | -75.1 56.2
      Umiujaq           |              | -75.1 56.4
      Kuujjuarapik      |              | -75.1 55.9
      Cree              | Chinook      | -74.6 55.85
      Inuit             | polar_bears  | -74.3 56.45
      Naskapi           | Quebec       | -73.75 56.3
      Lower Seal        |              | -73.75 56.45
      Nunavik           |              | -73.8 55.85
      Ungava            | ca           | -74.7 56.5
      Minto             |              | -75 56.4
      Boatswain         |              | -74.1 55.8
      Caribou           |              | -73.65 56.1
    `),
  },
  {
    map: GameMapType.FingerLakes,
    size: [1400, 1000],
    center: [-76.85, 42.78],
    kilometresAcross: 190,
    coastSmoothing: 0.4,
    channels: [
      { kilometres: 1.3, course: "-77.61 42.84, -77.63 42.75" },
      { kilometres: 1.9, course: "-77.27 42.87, -77.3 42.79, -77.36 42.7, -77.38 42.66" },
      { kilometres: 1.4, course: "-77.06 42.65, -77.11 42.56, -77.14 42.49, -77.21 42.42" },
      { kilometres: 1.4, course: "-77.14 42.49, -77.14 42.57, -77.13 42.6" },
      { kilometres: 3, course: "-76.95 42.85, -76.94 42.72, -76.9 42.55, -76.87 42.4" },
      {
        kilometres: 2.8,
        course: "-76.74 42.92, -76.73 42.78, -76.68 42.65, -76.58 42.53, -76.51 42.47",
      },
      { kilometres: 1.5, course: "-76.54 42.9, -76.52 42.84, -76.47 42.76" },
      { kilometres: 1.4, course: "-76.43 42.94, -76.39 42.87, -76.32 42.81, -76.26 42.78" },
      { kilometres: 0.9, course: "-76.31 42.86, -76.27 42.83" },
    ],
    nations: nationList(`
      Rochester         | New_York     | -77.6 43.1
      Canandaigua       |              | -77.4 42.9
      Geneva            |              | -77.1 42.95
      Penn Yan          |              | -77 42.65
      Hammondsport      |              | -77.35 42.4
      Bath              |              | -77.5 42.25
      Watkins Glen      |              | -76.75 42.35
      Seneca            |              | -76.8 42.7
      Ithaca            |              | -76.4 42.35
      Aurora            |              | -76.6 42.75
      Auburn            |              | -76.6 43
      Skaneateles       |              | -76.3 42.85
      Syracuse          |              | -76.1 43.1
      Oswego            |              | -76.4 43.35
      Sodus             |              | -77 43.2
      Cortland          |              | -76.1 42.55
      Oneida            |              | -75.8 43.25
      Letchworth        |              | -77.9 42.6
    `),
  },
];
