/*
 * Holds map plans for Asia and neighbouring regions as plain data, from the whole continent down
 * to areas under a hundred kilometres wide. Each entry ties a GameMapType to a canvas size, a
 * geographic centre, a ground width and a table of nations, and some add rivers, relief, inland
 * seas, country borders or a rotation. The nation tables are multi-line template strings passed to
 * nationList while the array is being built, so all of them are processed once, when this module
 * is first imported. Entries share no values: a place such as Hainan is repeated with its own row
 * in several maps, and editing one leaves the others unchanged.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { nationList } from "./nationList";

/**
 * Coordinates run longitude first, then latitude, in center, inlandSeas and the last column of the
 * nation rows; swapping them puts a place elsewhere on the globe. Size is width then height, and
 * kilometresAcross goes with the width, so height follows from the ratio. For Yenisei, 1130 km
 * over 1000 is 1.13 km per unit, making 1800 about 2034 km tall. Around latitude 64.6 that reaches
 * roughly 55.4 to 73.8, which holds its nations from 56.2 to 73.3. After changing center, size or
 * kilometresAcross, recheck that the outermost nations still fit. The readonly type only stops
 * changes at compile time.
 */
export const asianMaps: readonly MapPlan[] = [
  {
    map: GameMapType.Asia,
    size: [1600, 1280],
    center: [95, 33.5],
    kilometresAcross: 10900,
    relief: { plains: 430, highland: 1500, peaks: 5200 },
    rivers: ["Ob", "Yenisei", "Lena", "Amur", "Yangtze", "Ganges", "Indus", "Mekong"],
    countries: true,
    nations: nationList(`
      Siberia           | Siberia           | 88 61
      Yakutia           | ru                | 125 64
      Kamchatka         | ru                | 160 57
      Tibet             | tibet             | 87 32.5
      Manchuria         | Qing Dynasty      | 125 46
      Xinjiang          | cn                | 84 41
      Yunnan            | cn                | 102 25
      Canton            | cn                | 113 24
      Bengal            | in                | 87 23.3
      Deccan            | in                | 77 16
      Punjab            | in                | 75.5 30.5
      Borneo            | my                | 114.5 1
      Sumatra           | id                | 102 -0.5
      Sulawesi          | id                | 120.3 -2
      Mindanao          | ph                | 125 7.6
      Muscovy           | Romanov Russia    | 40 56
      Ural              | ru                | 60 57
      Hokkaido          | jp                | 142.8 43.4
    `),
  },
  {
    map: GameMapType.EastAsia,
    size: [1500, 1300],
    center: [121, 35.5],
    kilometresAcross: 4200,
    rivers: ["Yangtze", "Yellow", "Pearl", "Amur"],
    nations: nationList(`
      Japan             | jp                  | 138.3 36
      Kansai            | jp                  | 135 34.9
      Kyushu            | Empire of Japan1    | 131 32.7
      Tohoku            | jp                  | 140.6 39.5
      Hokkaido          | jp                  | 142.8 43.4
      South Korea       | kr                  | 127.9 36.4
      North Korea       | kp                  | 126.7 39.8
      Taiwan            | tw                  | 121 23.8
      Manchuria         | Qing Dynasty        | 125.5 44.5
      Heilongjiang      | cn                  | 128 47.5
      Beijing           |                     | 116.2 39.7
      Shandong          |                     | 118.3 36.2
      Shanxi            |                     | 112 37.5
      Henan             |                     | 113.8 33.7
      Jiangsu           |                     | 119.6 33
      Zhejiang          |                     | 120.2 29
      Fujian            |                     | 118 26
      Canton            |                     | 113.5 23.7
      Guangxi           |                     | 108.7 23.7
      Hunan             |                     | 111.7 27.7
      Hubei             |                     | 112.5 31
      Jiangxi           |                     | 115.6 27.6
      Sichuan           |                     | 104.3 30.5
      Guizhou           |                     | 106.8 26.8
      Shaanxi           |                     | 108.9 34.6
      Gansu             |                     | 103.8 35.8
      Inner Mongolia    | Mongol Empire       | 111 42
      Mongolia          | mn                  | 106 47
      Vietnam           | vn                  | 105.6 21.3
      Primorye          | ru                  | 134.5 45.5
      Sakhalin          | ru                  | 142.8 50
      Hainan            | cn                  | 109.7 19.2
      Laos              | la                  | 103.3 19.7
    `),
  },
  {
    map: GameMapType.Japan,
    size: [1280, 1440],
    center: [137.2, 38],
    kilometresAcross: 1580,
    nations: nationList(`
      Hokkaido          | jp                | 142.8 43.4
      Oshima            |                   | 140.4 42.4
      Kushiro           |                   | 144.4 43.4
      Aomori            |                   | 140.9 40.7
      Akita             |                   | 140.4 39.6
      Iwate             |                   | 141.4 39.4
      Sendai            |                   | 140.8 38.3
      Fukushima         |                   | 140.2 37.4
      Niigata           |                   | 138.8 37.2
      Tokyo             | Empire of Japan1  | 139.4 35.8
      Ibaraki           | jp                | 140.3 36.4
      Nagano            |                   | 138 36.1
      Kanazawa          |                   | 136.7 36.5
      Shizuoka          |                   | 138.2 35
      Nagoya            |                   | 137 35.2
      Kyoto             |                   | 135.6 35.2
      Kii               |                   | 135.8 33.9
      Tottori           |                   | 134 35.3
      Hiroshima         |                   | 132.6 34.6
      Yamaguchi         |                   | 131.5 34.3
      Shikoku           |                   | 133.6 33.7
      Fukuoka           |                   | 130.7 33.5
      Oita              |                   | 131.4 33
      Kagoshima         |                   | 130.7 32
      Sado              |                   | 138.4 38
      Busan             | kr                | 128.9 35.5
      Gangwon           | kr                | 128.8 37.6
      Primorye          | ru                | 133.5 44
      Hamhung           | kp                | 129 41.5
    `),
  },
  {
    map: GameMapType.China,
    size: [1600, 1260],
    center: [103.5, 35.8],
    kilometresAcross: 5300,
    relief: { plains: 500, highland: 1700, peaks: 5600 },
    rivers: ["Yangtze", "Yellow", "Pearl", "Amur", "Mekong"],
    nations: nationList(`
      Beijing           | cn              | 116.2 39.7
      Shandong          |                 | 118.3 36.2
      Shanxi            |                 | 112 37.5
      Henan             |                 | 113.8 33.7
      Jiangsu           |                 | 119.6 33
      Zhejiang          |                 | 120.2 29
      Fujian            |                 | 118 26
      Guangdong         |                 | 113.5 23.7
      Guangxi           |                 | 108.7 23.7
      Hainan            |                 | 109.7 19.2
      Hunan             |                 | 111.7 27.7
      Hubei             |                 | 112.5 31
      Jiangxi           |                 | 115.6 27.6
      Sichuan           |                 | 104 30.7
      Chongqing         |                 | 107.7 29.9
      Guizhou           |                 | 106.8 26.8
      Yunnan            |                 | 101.8 25
      Shaanxi           |                 | 108.9 34.6
      Ningxia           |                 | 106 37.5
      Gansu             |                 | 98 39.7
      Qinghai           |                 | 96.5 36
      Lhasa             | tibet           | 91 30
      Ngari             | tibet           | 82 32.5
      Kashgar           | cn              | 77.5 38.5
      Urumqi            |                 | 88 44
      Tarim             |                 | 84 40
      Jilin             | Qing Dynasty    | 126.5 43.6
      Liaoning          |                 | 123 41.5
      Heilongjiang      |                 | 128 47
      Inner Mongolia    | Mongol Empire   | 111 42
      Mongolia          | mn              | 103.5 46.7
      Taiwan            | tw              | 121 23.8
      South Korea       | kr              | 127.9 36.4
      North Korea       | kp              | 126.8 40
      Kazakhstan        | kz              | 74 47.5
      Kyrgyzstan        | kg              | 74.7 41.5
      India             | in              | 78.5 25
      Nepal             | np              | 83.9 28.3
      Bengal            | bd              | 89.8 24.4
      Myanmar           | mm              | 96 21.3
      Thailand          | th              | 100.5 17
      Laos              | la              | 103 19.4
      Vietnam           | vn              | 105.4 21.3
      Siberia           | Siberia         | 93 53.5
      Buryatia          | ru              | 109.5 52.3
    `),
  },
  {
    map: GameMapType.Korea,
    size: [1100, 1500],
    center: [127.6, 38.1],
    kilometresAcross: 830,
    nations: nationList(`
      Seoul             | Republic of Korea | 127 37.5
      Gangwon           | kr                | 128.4 37.7
      Chungcheong       |                   | 127.2 36.6
      Daejeon           |                   | 127.9 36.8
      Gyeongbuk         |                   | 128.8 36.4
      Daegu             |                   | 128.6 35.8
      Busan             |                   | 129 35.4
      Gyeongnam         |                   | 128 35.3
      Jeonbuk           |                   | 127.1 35.7
      Jeonnam           |                   | 126.8 34.9
      Jeju              |                   | 126.5 33.4
      Pyongyang         | kp                | 125.9 39.1
      Hwanghae          |                   | 125.8 38.3
      Kaesong           |                   | 126.7 38.2
      Wonsan            |                   | 127.3 39.1
      Hamhung           |                   | 127.5 40
      Chagang           |                   | 126.3 40.8
      Sinuiju           |                   | 124.9 40.1
      Ryanggang         |                   | 128.3 41.3
      Chongjin          |                   | 129.5 41.9
      Yanbian           | cn                | 129.2 42.9
      Tonghua           |                   | 126 41.9
      Dandong           |                   | 124 40.6
      Tsushima          | jp                | 129.3 34.4
      Kyushu            |                   | 130.6 33.4
    `),
  },
  {
    map: GameMapType.YellowSea,
    size: [1300, 1240],
    center: [122.3, 36.9],
    kilometresAcross: 1250,
    rivers: ["Yellow", "Yangtze"],
    nations: nationList(`
      Beijing           | cn           | 116.4 39.9
      Tianjin           |              | 117.2 39.2
      Hebei             |              | 116.2 38
      Jinan             |              | 117 36.6
      Qingdao           |              | 120.2 36.5
      Yantai            |              | 121.2 37.2
      Linyi             |              | 118.4 35.1
      Xuzhou            |              | 117.3 34.2
      Yancheng          |              | 119.8 33.4
      Nanjing           |              | 118.8 32.1
      Shanghai          |              | 121 31.5
      Dalian            | Qing Dynasty | 122.2 39.6
      Shenyang          |              | 123.3 41.7
      Jinzhou           |              | 121.2 41.3
      Tangshan          | cn           | 118.5 39.9
      Dandong           | cn           | 124.2 40.5
      Pyongyang         | kp           | 125.9 39.1
      Haeju             |              | 125.7 38.2
      Hamhung           |              | 127.3 39.9
      Sinuiju           |              | 125.2 40
      Seoul             | kr           | 127.1 37.5
      Daejeon           |              | 127.4 36.4
      Gwangju           |              | 126.9 35.1
      Busan             |              | 128.9 35.4
      Gangneung         |              | 128.6 37.7
      Jeju              |              | 126.5 33.4
    `),
  },
  {
    map: GameMapType.TaiwanStrait,
    size: [1200, 1240],
    center: [119.7, 24.3],
    kilometresAcross: 600,
    nations: nationList(`
      Taipei            | tw                   | 121.4 24.9
      Taichung          |                      | 120.8 24.2
      Tainan            | Republic of Formosa  | 120.4 23.1
      Kaohsiung         | tw                   | 120.7 22.6
      Hualien           |                      | 121.4 23.8
      Taitung           |                      | 121 22.8
      Chiayi            |                      | 120.5 23.6
      Fuzhou            | cn                   | 119.2 26.1
      Ningde            |                      | 119.5 26.8
      Putian            |                      | 118.9 25.5
      Quanzhou          |                      | 118.4 25
      Xiamen            |                      | 118 24.7
      Zhangzhou         |                      | 117.4 24.3
      Shantou           |                      | 116.7 23.5
      Nanping           |                      | 118.1 26.7
      Sanming           |                      | 117.5 26.2
      Longyan           |                      | 117 25.1
    `),
  },
  {
    map: GameMapType.HongKong,
    size: [1400, 1080],
    center: [114.12, 22.37],
    kilometresAcross: 72,
    nations: nationList(`
      Central           | hk       | 114.17 22.27
      Kowloon           |          | 114.18 22.33
      Tsuen Wan         |          | 114.11 22.38
      Sha Tin           |          | 114.19 22.39
      Sai Kung          |          | 114.3 22.4
      Tai Po            |          | 114.16 22.45
      Yuen Long         |          | 114.03 22.44
      Tuen Mun          |          | 113.97 22.4
      Lantau            |          | 113.94 22.26
      Mui Wo            |          | 113.99 22.28
      Fanling           |          | 114.14 22.5
      Sha Tau Kok       |          | 114.22 22.53
      Shenzhen          | cn       | 114.08 22.58
      Nanshan           |          | 113.94 22.55
      Longgang          |          | 114.22 22.62
      Yantian           |          | 114.28 22.6
      Baoan             |          | 113.88 22.6
      Dapeng            |          | 114.47 22.6
      Lamma             | hk       | 114.13 22.21
    `),
  },
  {
    map: GameMapType.IndianSubcontinent,
    size: [1400, 1400],
    center: [80, 21.6],
    kilometresAcross: 3700,
    rivers: ["Ganges", "Indus", "Brahmaputra", "Irrawaddy"],
    nations: nationList(`
      Punjab            | in          | 75.6 30.9
      Delhi             |             | 77.2 28.5
      Rajasthan         |             | 73.7 26.5
      Gujarat           |             | 71.5 22.7
      Maharashtra       |             | 75.5 19.5
      Goa               |             | 74.7 15.5
      Karnataka         |             | 76.5 13.8
      Kerala            |             | 76.9 10
      Tamil Nadu        |             | 78.7 11
      Andhra            |             | 79.5 15.5
      Telangana         |             | 79 18
      Odisha            |             | 84.5 20.5
      Bengal            |             | 87.7 23
      Bihar             |             | 85.5 25.6
      Awadh             |             | 81 26.8
      Madhya Pradesh    |             | 78 23.3
      Chhattisgarh      |             | 82 21.5
      Assam             |             | 93 26.4
      Manipur           |             | 93.9 24.6
      Kashmir           |             | 75.2 33.9
      Ladakh            | tibet       | 78 34
      Himachal          | in          | 77.8 31.6
      Nepal             | np          | 84 28.3
      Bhutan            | bt          | 90.4 27.4
      Bangladesh        | bd          | 90 24.2
      Sri Lanka         | lk          | 80.7 7.6
      Sindh             | pk          | 68.5 26
      Balochistan       |             | 65.5 28.5
      Lahore            |             | 72.8 31.3
      Peshawar          |             | 71.3 33.7
      Afghanistan       | af          | 67 34
      Kandahar          |             | 65 31.7
      Tibet             | tibet       | 87.5 31.5
      Lhasa             |             | 92 30
      Myanmar           | mm          | 95.5 21.5
      Rakhine           |             | 94.2 19.2
      Xinjiang          | cn          | 80 37
      Persia            | Persia      | 60.5 30.5
    `),
  },
  {
    map: GameMapType.SoutheastAsia,
    size: [1700, 1200],
    center: [115.5, 5.3],
    kilometresAcross: 5500,
    rivers: ["Mekong", "Irrawaddy", "Red River"],
    countries: true,
    nations: nationList(`
      Java              | id           | 108 -7
      Surabaya          | id           | 112.5 -7.7
      Aceh              | id           | 97 4.2
      Padang            | id           | 101 -0.5
      Palembang         | id           | 104.2 -3.2
      Pontianak         | id           | 111 0.3
      Banjarmasin       | id           | 114.7 -2.3
      Kutai             | id           | 116.5 0.7
      Sarawak           | my           | 113 3
      Sabah             | my           | 117 5.3
      Makassar          | id           | 120 -4
      Manado            | id           | 121 1
      Papua             | id           | 137.5 -4
      Mindanao          | ph           | 125 7.6
      Visayas           | ph           | 123 10.5
      Annam             | vn           | 108 14.3
      Saigon            | vn           | 107 11.2
      Siam              | Siam         | 100.5 15
      Isan              | th           | 103 16
      Kra               | th           | 99.2 8.8
      Burma             | Burma        | 96 19
      Shan              | mm           | 98 21.8
      Halmahera         | id           | 128 1
      Hainan            | cn           | 109.7 19.2
      Canton            | cn           | 113 23
      Sumbawa           | id           | 118 -8.7
      Flores            | id           | 121.5 -8.7
    `),
  },
  {
    map: GameMapType.StraitOfMalacca,
    size: [1500, 1200],
    center: [101.2, 3],
    kilometresAcross: 1400,
    nations: nationList(`
      Singapore         | sg       | 103.6 1.7
      Malacca           | my       | 102.4 2.5
      Kuala Lumpur      |          | 101.7 3.2
      Perak             |          | 101 4.7
      Penang            |          | 100.6 5.5
      Kedah             |          | 100.6 6.2
      Kelantan          |          | 102 5.4
      Terengganu        |          | 103 4.9
      Pahang            |          | 102.8 3.6
      Songkhla          | th       | 100.4 7
      Krabi             |          | 99.1 8.1
      Aceh              | id       | 95.8 5.2
      Gayo              |          | 97 4.4
      Medan             |          | 98.7 3.4
      Toba              |          | 99 2.2
      Sibolga           |          | 99.2 1.3
      Pekanbaru         |          | 101.3 0.6
      Dumai             |          | 101 1.5
      Padang            |          | 100.6 -0.8
      Jambi             |          | 103 -1.5
      Indragiri         |          | 102.7 -0.4
      Nias              |          | 97.6 1.1
    `),
  },
  {
    map: GameMapType.Vietnam,
    size: [1000, 1560],
    center: [106.3, 15.9],
    kilometresAcross: 1120,
    rivers: ["Red River", "Mekong"],
    nations: nationList(`
      Hanoi             | vn           | 105.7 21
      Haiphong          |              | 106.5 20.9
      Lao Cai           |              | 104.2 22.3
      Cao Bang          |              | 106 22.5
      Son La            |              | 103.9 21.3
      Thanh Hoa         |              | 105.4 20
      Nghe An           |              | 105 19
      Quang Binh        |              | 106.3 17.6
      Hue               |              | 107.4 16.3
      Da Nang           |              | 108 15.7
      Pleiku            |              | 108 14
      Quy Nhon          |              | 108.9 13.9
      Da Lat            |              | 108.4 12
      Nha Trang         |              | 109 12.4
      Saigon            |              | 106.8 10.9
      Can Tho           |              | 105.6 9.9
      Ca Mau            |              | 105.1 9.1
      Phnom Penh        | kh           | 104.8 11.7
      Siem Reap         |              | 103.8 13.5
      Kratie            |              | 106.3 12.7
      Vientiane         | la           | 102.8 18.3
      Luang Prabang     |              | 102.2 19.9
      Savannakhet       |              | 105.4 16.5
      Pakse             |              | 106.2 15.2
      Isan              | th           | 103.3 16
      Bangkok           | Siam         | 101.3 13.8
      Korat             | th           | 102.2 15
      Guangxi           | cn           | 107.8 22.9
      Yunnan            |              | 102.3 23.2
      Hainan            |              | 109.7 19.2
    `),
  },
  {
    map: GameMapType.Baikal,
    size: [1200, 1440],
    center: [107.6, 53.6],
    kilometresAcross: 570,
    inlandSeas: [[107.6, 53.3]],
    rivers: ["Angara"],
    nations: nationList(`
      Irkutsk           | ru            | 104.2 52.4
      Angarsk           |               | 103.8 52.8
      Slyudyanka        |               | 103.8 51.5
      Listvyanka        |               | 105.2 52.2
      Olkhon            |               | 106.7 53.6
      Buguldeika        |               | 105.8 52.9
      Kachug            |               | 105.9 54
      Zhigalovo         |               | 105.2 54.8
      Kazachinskoye     | Siberia       | 107.6 56.2
      Severobaikalsk    |               | 109 55.8
      Nizhneangarsk     |               | 110 56
      Barguzin          | mn            | 109.9 53.7
      Ust-Barguzin      |               | 109.3 53.2
      Kurumkan          |               | 110.3 54.4
      Ulan-Ude          | Mongol Empire | 107.7 51.9
      Selenginsk        |               | 106.7 52
      Kyakhta           | mn            | 106.5 50.8
      Gusinoozyorsk     |               | 106.2 51.3
      Khorinsk          | ru            | 109.6 52.2
      Turka             | ru            | 108.3 52.9
      Zakamensk         | mn            | 103.6 50.9
    `),
  },
  {
    map: GameMapType.BaikalNukeWars,
    size: [1600, 800],
    center: [108.3, 53.7],
    kilometresAcross: 1020,
    rotation: 57,
    inlandSeas: [[107.6, 53.3]],
    nations: nationList(`
      Irkutsk           | ru            | 104.2 52.4
      Kachug            |               | 105.9 54
      Zhigalovo         |               | 105.2 54.8
      Kazachinskoye     |               | 107.6 56.2
      Buguldeika        |               | 105.6 53
      Severobaikalsk    |               | 108.8 55.8
      Bodaybo           |               | 112.5 57
      Muya              | ussr          | 114 56
      Barguzin          |               | 109.9 53.7
      Kurumkan          |               | 110.6 54.5
      Ulan-Ude          |               | 107.7 51.9
      Khorinsk          |               | 109.6 52.2
      Turka             |               | 108.3 52.9
      Gusinoozyorsk     |               | 106.2 51.3
      Vitim             |               | 112.5 53.8
    `),
  },
  {
    map: GameMapType.Balkhash,
    size: [1500, 1000],
    center: [76, 46],
    kilometresAcross: 920,
    inlandSeas: [
      [74.2, 46],
      [77.5, 46.6],
    ],
    nations: nationList(`
      Balkhash          | kz              | 75 47
      Karaganda         |                 | 73.2 48.2
      Karkaraly         |                 | 75.6 48.2
      Ayagoz            |                 | 80 47.6
      Aktogay           |                 | 79.6 46.9
      Lepsy             |                 | 78.9 46
      Taldykorgan       |                 | 78.2 45.1
      Zharkent          |                 | 79.7 44.4
      Almaty            |                 | 77 43.9
      Bakanas           |                 | 76.2 44.8
      Ili Delta         | Mongol Empire   | 74.8 45.3
      Moyynkum          | kz              | 73 44.5
      Saryshagan        |                 | 73.2 46.3
      Betpak-Dala       |                 | 71.5 46
      Zhezkazgan        |                 | 71.5 47.6
      Shu               |                 | 73.3 43.6
      Alakol            |                 | 81 46.8
      Dzungaria         | cn              | 81.5 45
      Ghulja            | cn              | 81 43.9
    `),
  },
  {
    map: GameMapType.Yenisei,
    size: [1000, 1800],
    center: [89.5, 64.6],
    kilometresAcross: 1130,
    riverWidth: 5,
    rivers: ["Yenisei", "Angara", "Tunguska", "Ob"],
    nations: nationList(`
      Krasnoyarsk       | ru            | 93 56.2
      Kansk             |               | 96 56.3
      Achinsk           |               | 90.3 56.3
      Yeniseysk         |               | 91.5 58.6
      Boguchany         |               | 97.3 58.6
      Lesosibirsk       |               | 93.5 58.7
      Ket               |               | 87.5 58.8
      Tomsk             |               | 85 56.8
      Bakhta            | Siberia       | 89.5 62.3
      Baikit            |               | 96 61.8
      Vanavara          |               | 100 60.8
      Turukhansk        |               | 88.5 65.5
      Tura              |               | 99 64.5
      Taz               |               | 82.5 66
      Urengoy           |               | 79 65.5
      Igarka            |               | 87.3 67.3
      Norilsk           | Sami flag     | 89 69.2
      Putorana          |               | 94.5 68.5
      Dudinka           |               | 85 69.5
      Taymyr            | polar_bears   | 93 73.3
      Gydan             |               | 78 70.2
      Dikson            |               | 83 73
      Khatanga          |               | 99 71.5
    `),
  },
  {
    map: GameMapType.Russia,
    size: [2000, 900],
    center: [100, 62.5],
    kilometresAcross: 8800,
    relief: { plains: 300, highland: 900, peaks: 2800 },
    rivers: ["Volga", "Ob", "Irtysh", "Yenisei", "Lena", "Amur", "Neva", "Don"],
    inlandSeas: [[107.6, 53.3]],
    nations: nationList(`
      Muscovy           | Romanov Russia  | 38 55.6
      Novgorod          | ru              | 32 58.3
      Karelia           | North karelia   | 33 63
      Kola              | ru              | 35 67.7
      Arkhangelsk       |                 | 42 63.5
      Komi              |                 | 54 64
      Nenets            |                 | 55 67.7
      Smolensk          |                 | 33 54.5
      Voronezh          |                 | 40 51.5
      Kuban             | Circassia       | 40 45.5
      Kalmykia          | mn              | 45.5 46.5
      Saratov           | ru              | 46 51.3
      Chuvashia         | Chuvashia       | 47.3 55.5
      Bashkiria         | ru              | 56 54
      Perm              |                 | 56.5 58.5
      Ural              |                 | 61 57
      Orenburg          |                 | 58 51.5
      Yugra             |                 | 70 62
      Yamal             |                 | 70 68
      Omsk              |                 | 73.5 56
      Tomsk             |                 | 82 58
      Altai             |                 | 85 52
      Krasnoyarsk       | Siberia         | 93 57
      Evenkia           |                 | 97 64
      Taymyr            | polar_bears     | 98 73
      Tuva              | Mongol Empire   | 95 51.5
      Irkutsk           | ru              | 103 55
      Buryatia          |                 | 110 53
      Chita             |                 | 116 52.5
      Yakutsk           |                 | 128 62.5
      Olenyok           |                 | 113 68.5
      Verkhoyansk       |                 | 134 67.5
      Kolyma            |                 | 151 64.5
      Kamchatka         |                 | 159.5 56
      Khabarovsk        |                 | 135.5 51
      Amur              |                 | 128 53
      Primorye          |                 | 134 45
      Sakhalin          | jp              | 142.8 50.3
      Ukraine           | ua              | 32 49
      Belarus           | by              | 28 53.5
      Baltics           | lv              | 25.5 57
      Poland            | pl              | 20 52
      Kazakhstan        | kz              | 68 49
      Uzbekistan        | uz              | 64 42
      Semirechye        | kz              | 78 47
      Mongolia          | mn              | 103 47
      Manchuria         | Qing Dynasty    | 125 46.5
      Georgia           | ge              | 44 42
    `),
  },
  {
    map: GameMapType.Mena,
    size: [2000, 900],
    center: [23, 27.2],
    kilometresAcross: 7900,
    relief: { plains: 420, highland: 1100, peaks: 3300 },
    rivers: ["Nile", "Tigris", "Euphrates", "Niger", "Suez Canal"],
    countries: true,
    nations: nationList(`
      Persia            | Persia              | 52 32
      Khorasan          | ir                  | 58 35.5
      Azerbaijan        | az                  | 47 37.5
      Anatolia          | Ottoman Empire      | 33 39
      Kurdistan         | kurdistan           | 43 37.3
      Hejaz             | sa                  | 39.5 24
      Nejd              | Sultanate of Nejd   | 45 24.5
      Rub al Khali      | sa                  | 50 20
      Hadhramaut        | ye                  | 49.5 16
      Dhofar            | om                  | 54.5 18
      Cyrenaica         | Libyan Jamahiriya   | 22 31.5
      Fezzan            | Garamant            | 14 26.5
      Tuareg            | Amazigh flag        | 3 23
      Upper Egypt       | Kingdom of Egypt    | 31.5 25.5
      Kush              | Kush                | 33 18.5
      Darfur            | sd                  | 25 13.8
    `),
  },
  {
    map: GameMapType.MiddleEast,
    size: [1500, 1300],
    center: [47, 29],
    kilometresAcross: 3450,
    rivers: ["Nile", "Tigris", "Euphrates", "Suez Canal"],
    countries: true,
    nations: nationList(`
      Baghdad           | Abbasid Caliphate  | 44.2 33.2
      Basra             | iq                 | 46.9 31
      Mosul             | Assyria            | 43 36
      Kurdistan         | kurdistan          | 45 36.3
      Damascus          | Umayyad Caliphate  | 36.8 33.5
      Aleppo            | sy                 | 37.5 36
      Tehran            | ir                 | 51.5 35.4
      Isfahan           | Persia             | 52 32.5
      Shiraz            | Achaemenid Empire  | 53.3 29.5
      Kerman            | ir                 | 57 30
      Khorasan          |                    | 58.5 35.8
      Khuzestan         | Elam               | 49.3 31.8
      Tabriz            | ir                 | 46.8 37.8
      Hyrcania          | Hyrcania           | 55 37
      Balochistan       | pk                 | 63 27.5
      Riyadh            | Sultanate of Nejd  | 46.5 24.5
      Medina            | sa                 | 40 24.8
      Mecca             |                    | 41 21.3
      Hail              |                    | 41.7 27.5
      Tabuk             |                    | 37.3 28.4
      Najran            |                    | 45 18
      Rub al Khali      |                    | 50 20.5
      Hadhramaut        | Saba kingdom       | 49 16
      Oman              | om                 | 57.5 22.3
      Dhofar            |                    | 54.5 18
      Cairo             | Kingdom of Egypt   | 30.9 29.9
      Luxor             | Kemet              | 32.5 25.8
      Nubia             | Kush               | 32.5 20.5
      Cappadocia        | tr                 | 35 38.8
      Armenia           | Urartu             | 42.5 39
      Khwarezm          | uz                 | 61 41.7
      Herat             | af                 | 62.5 34
    `),
  },
  {
    map: GameMapType.Levant,
    size: [1200, 1400],
    center: [36.5, 33.2],
    kilometresAcross: 720,
    rivers: ["Euphrates", "Suez Canal", "Damietta", "Nile"],
    nations: nationList(`
      Beirut            | lb                   | 35.7 33.8
      Tripoli           |                      | 36.2 34.4
      Damascus          | Aram Damascus        | 36.4 33.5
      Homs              | sy                   | 37 34.7
      Palmyra           |                      | 38.4 34.5
      Aleppo            |                      | 37.2 36.1
      Latakia           |                      | 36 35.6
      Raqqa             |                      | 39 35.7
      Antioch           | Byzantine Empire     | 36.3 36.4
      Adana             | tr                   | 35.4 37
      Mersin            |                      | 33.7 36.5
      Nicosia           | cy                   | 33.2 35
      Galilee           | il                   | 35.4 32.8
      Jaffa             |                      | 34.9 32
      Jerusalem         | Kingdom of Jerusalem | 35.2 31.6
      Gaza              | ps                   | 34.5 31.3
      Negev             | Kingdom of Judah     | 34.8 30.6
      Amman             | jo                   | 36.1 31.9
      Petra             |                      | 35.7 30.3
      Hauran            | sy                   | 36.5 32.7
      Maan              | jo                   | 36.7 30.2
      Azraq             |                      | 37.3 31.8
      Sinai             | eg                   | 33.7 30.2
      Badia             | iq                   | 39.3 32.8
      Jawf              | sa                   | 39 31
      Tabuk             |                      | 38 29.8
    `),
  },
  {
    map: GameMapType.StraitOfHormuz,
    size: [1500, 1100],
    center: [55.9, 26.1],
    kilometresAcross: 650,
    nations: nationList(`
      Bandar Abbas      | ir                | 56.2 27.4
      Qeshm             |                   | 55.9 26.8
      Bandar Lengeh     |                   | 54.7 26.8
      Lar               | Persia            | 54.4 27.7
      Minab             | ir                | 57.2 27.2
      Jask              |                   | 57.9 26
      Haji Abad         |                   | 56 28.1
      Musandam          | om                | 56.25 26
      Sohar             |                   | 56.6 24.4
      Buraimi           |                   | 56 24.2
      Fujairah          | ae                | 56.2 25.2
      Ras al-Khaimah    | Trucial States    | 55.9 25.6
      Dubai             | ae                | 55.4 25.1
      Abu Dhabi         |                   | 54.6 24.3
      Al Ain            |                   | 55.5 24.3
      Kahnuj            | ir                | 57.8 27.9
      Bashagard         |                   | 58.1 26.7
    `),
  },
  {
    map: GameMapType.CaspianSea,
    size: [1200, 1400],
    center: [51.6, 42],
    kilometresAcross: 1200,
    inlandSeas: [[51, 41]],
    rivers: ["Volga"],
    nations: nationList(`
      Azerbaijan        | az           | 47.5 40.4
      Baku              | az           | 49 40.4
      Dagestan          | ru           | 47 42.9
      Kalmykia          | mn           | 45.9 46
      Astrakhan         | ru           | 47.5 47
      Georgia           | ge           | 45.5 41.8
      Armenia           | am           | 45 40
      Tabriz            | ir           | 46.8 37.8
      Gilan             |              | 49.2 37
      Mazandaran        |              | 52 36.3
      Hyrcania          | Hyrcania     | 54.9 37
      Khorasan          | ir           | 57 36.8
      Turkmenistan      | tm           | 56.5 39.3
      Balkan            |              | 54.5 39.8
      Karakum           |              | 58 40.3
      Karabogaz         |              | 55 42
      Mangystau         | kz           | 52.2 43.9
      Ustyurt           |              | 55.5 44.5
      Atyrau            |              | 52 47.2
      Beyneu            |              | 55 46.2
      Aktobe            |              | 57.5 47
      Karakalpakstan    | uz           | 58.5 42.8
      Ural              | kz           | 49.5 47.8
      Tehran            | Persia       | 51 36
      Chechnya          | ru           | 45.5 43.6
    `),
  },
  {
    map: GameMapType.Caucasus,
    size: [1600, 1060],
    center: [43.9, 42.4],
    kilometresAcross: 1040,
    inlandSeas: [[50, 42]],
    nations: nationList(`
      Georgia           | ge              | 44.6 41.8
      Imereti           | Colchis         | 42.8 42.2
      Abkhazia          | ge              | 41.4 42.9
      Adjara            | ge              | 42 41.7
      Svaneti           | ge              | 42.7 42.9
      Armenia           | am              | 44.5 40.4
      Syunik            | am              | 46 39.6
      Lori              | am              | 44.5 41
      Azerbaijan        | az              | 47.8 40.4
      Baku              |                 | 49.2 40.5
      Ganja             |                 | 46.5 40.8
      Shaki             |                 | 47.4 41.2
      Nakhchivan        |                 | 45.3 39.4
      Dagestan          | ru              | 46.9 42.4
      Derbent           |                 | 48 42
      Chechnya          |                 | 45.7 43.3
      Ossetia           |                 | 44.3 43.2
      Kabardia          | Circassia       | 43.3 43.6
      Circassia         |                 | 39.7 44.4
      Kuban             | ru              | 39.5 45.2
      Stavropol         |                 | 42.3 45
      Kalmykia          | mn              | 45.5 45.5
      Nogai             | Mongol Empire   | 46 44.4
      Kars              | Urartu          | 43 40.4
      Erzurum           | tr              | 41.3 40
      Trabzon           | Byzantine Empire | 39.7 40.8
      Erzincan          | tr              | 39.3 39.5
    `),
  },
  {
    map: GameMapType.BetweenTwoSeas,
    size: [1800, 1060],
    center: [42, 42.4],
    kilometresAcross: 2500,
    inlandSeas: [[51, 41]],
    rivers: ["Volga", "Don", "Dnieper", "Danube"],
    nations: nationList(`
      Georgia           | ge                | 44 41.9
      Colchis           | Colchis           | 42.3 42.3
      Abkhazia          | ge                | 40.8 43.3
      Armenia           | am                | 44.5 40.3
      Azerbaijan        | az                | 47.5 40.3
      Baku              | az                | 49 40.5
      Dagestan          | ru                | 46.9 42.6
      Ossetia           |                   | 44.5 43.4
      Circassia         | Circassia         | 40 44.6
      Kuban             | ru                | 38.7 45.6
      Stavropol         |                   | 42.5 45.3
      Kalmykia          | Mongol Empire     | 45.3 46.3
      Rostov            | ru                | 41 47.7
      Astrakhan         |                   | 48.5 46.9
      Volgograd         |                   | 44 49
      Donetsk           | ua                | 37.8 48
      Zaporizhzhia      |                   | 35.5 47.3
      Kherson           |                   | 33 46.8
      Crimea            |                   | 34.2 45.3
      Odesa             |                   | 30.7 47
      Dobruja           | ro                | 28.3 44.6
      Thrace            | bg                | 27 42
      Constantinople    | Byzantine Empire  | 28.3 41.3
      Bithynia          | Ottoman Empire    | 30.5 40.5
      Ankara            | tr                | 33 39.8
      Sinop             | Phrygia           | 34.8 41.3
      Cappadocia        | Achaemenid Empire | 35.3 38.7
      Trebizond         | Byzantine Empire  | 39.5 40.6
      Erzurum           | tr                | 41.5 39.8
      Van               | Urartu            | 43.3 38.5
      Kurdistan         | kurdistan         | 43.5 37.2
      Tabriz            | ir                | 46.5 38
      Gilan             |                   | 49.3 37
      Tehran            | Persia            | 51.5 36
      Hyrcania          | Hyrcania          | 54 37.2
      Turkmenistan      | tm                | 54.8 39.5
      Mangystau         | kz                | 52.5 43.9
      Atyrau            | kz                | 52 47
      Ural              |                   | 49.5 48.5
    `),
  },
  {
    map: GameMapType.BlackSea,
    size: [1600, 1000],
    center: [34.6, 43.4],
    kilometresAcross: 1500,
    rivers: ["Danube", "Dnieper", "Don"],
    nations: nationList(`
      Bulgaria          | bg                | 26 42.8
      Varna             |                   | 27.5 43.3
      Wallachia         | ro                | 26 44.7
      Dobruja           |                   | 28.1 44.6
      Moldavia          |                   | 27.3 46.5
      Moldova           | md                | 28.7 47
      Odesa             | ua                | 30.7 46.8
      Kherson           |                   | 33.5 46.8
      Zaporizhzhia      |                   | 35.5 47.4
      Mykolaiv          |                   | 32 47.5
      Crimea            | Mongol Empire     | 34.2 45.3
      Kerch             | Athens            | 35.8 45.2
      Rostov            | ru                | 40.3 47
      Kuban             |                   | 39.3 45.7
      Stavropol         |                   | 42 45.2
      Circassia         | Circassia         | 40.2 44.2
      Abkhazia          | ge                | 41.5 42.9
      Colchis           | Colchis           | 42.5 42.2
      Trebizond         | Byzantine Empire  | 39.6 40.7
      Erzurum           | tr                | 41.2 40.1
      Samsun            |                   | 36.3 40.9
      Sinop             | Phrygia           | 34.6 41.4
      Ankara            | tr                | 32.8 40.2
      Zonguldak         |                   | 31.6 41
      Bithynia          | Ottoman Empire    | 30 40.6
      Constantinople    | Byzantine Empire  | 28.3 41.3
      Bursa             | Ottoman Empire    | 28.6 40
      Sivas             | tr                | 37.5 39.9
    `),
  },
];
