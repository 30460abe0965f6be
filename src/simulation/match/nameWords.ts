/** Splits a list at its commas. Keep entries that appear twice: they are chosen twice as often. */
function entries(list: string): readonly string[] {
  // A comma separates entries only if white space follows, and a line break counts as such. So
  // "Empire, Free State, Canton" has three entries, and the space within "Free State" stays.
  // `trim` removes the line breaks next to the backticks, which would otherwise stick to the first
  // and the last entry. Don't end a list with a comma: it would become part of the last entry,
  // because nothing follows it after trimming.
  return list.trim().split(/,\s+/);
}

/**
 * `anonymousHumanName` uses the hash of a name modulo the length of this list as an index. Adding,
 * removing or moving an entry therefore changes which names are shown for humans. The length
 * matters for the nouns too, because the hash is divided by it before the noun is chosen. Random
 * choices also depend on the list, so all machines in a match need the same one. Persian,
 * Phoenician and Chaldean are among the entries that appear twice.
 */
export const botNameAdjectives = entries(`
  Akkadian, Babylonian, Sumerian, Hittite, Phoenician, Canaanite, Minoan, Mycenaean, Etruscan,
  Scythian, Thracian, Dacian, Illyrian, Median, Chaldean, Roman, Greek, Byzantine, Persian,
  Parthian, Seleucid, Ptolemaic, Palmyrene, Macedonian, Carthaginian, Ming, Tang, Song, Yuan,
  Mauryan, Kushan, Rajput, Mughal, Satavahana, Vijayanagara, Egyptian, Nubian, Kushite, Aksumite,
  Ethiopian, Songhai, Malian, Ghanaian, Benin, Ashanti, Zulu, Tuareg, Berber, Kanem-Bornu, Buganda,
  Mossi, Swahili, Somali, Wolof, Umayyad, Abbasid, Ayyubid, Fatimid, Mamluk, Seljuk, Safavid,
  Ottoman, Almoravid, Almohad, Rashidun, Ziyarid, Frankish, Visigothic, Ostrogothic, Viking, Norman,
  Saxon, Anglo-Saxon, Celtic, Gaulish, Carolingian, Merovingian, Capetian, Plantagenet, Tudor,
  Stuart, Habsburg, Romanov, Lancaster, York, Bourbon, Napoleonic, British, French, Spanish,
  Portuguese, Dutch, Russian, German, Italian, Swedish, Norwegian, Danish, Polish, Hungarian,
  Austrian, Swiss, Czech, Slovak, Serbian, Croatian, Bosnian, Montenegrin, Bulgarian, Romanian,
  Apache, Sioux, Cherokee, Navajo, Iroquois, Inuit, Arawak, Carib, Taino, Aztec, Mayan, Incan,
  Mapuche, Guarani, Tupi, Yanomami, Zuni, Hopi, Kiowa, Comanche, Shoshone, Japanese, Ryukyu, Ainu,
  Cham, Khmer, Thai, Vietnamese, Burmese, Balinese, Malay, Filipino, Mongolian, Korean, Tibetan,
  Manchu, Uyghur, Hmong, Karen, Pyu, Hawaiian, Fijian, Tongan, Samoan, Maori, Micronesian, Hebrew,
  Armenian, Circassian, Georgian, Phoenician, Chaldean, Kurdish, Turkic, Kazakh, Uzbek, Kyrgyz,
  Tajik, Uighur, Pashtun, Baloch, Afghan, Persian, Kenyan, Ugandan, Bhutanese, Latin, Moldovan,
  Militant, Spartan
`);

/**
 * Used both for bots and for the hidden names of humans, always after an adjective and a space, so
 * an entry may have several words, such as Grand Duchy. Dominion appears three times and is thus
 * three times as likely as Empire. As with the adjectives, a change of the order or the length
 * gives humans other names, and the names expected in the tests change with them.
 */
export const botNameNouns = entries(`
  Empire, Dynasty, Kingdom, Queendom, Sultanate, Confederation, Union, Republic, Caliphate,
  Dominion, Realm, State, Federation, Territory, Commonwealth, League, Duchy, Province,
  Protectorate, Colony, Mandate, Free State, Canton, Region, Nation, Assembly, Hierarchy, Archduchy,
  Grand Duchy, Metropolis, Cluster, Alliance, Tribunal, Council, Confederacy, Order, Regime,
  Dominion, Syndicate, Guild, Corporation, Patriarchy, Matriarchy, Legion, Horde, Clan, Brotherhood,
  Sisterhood, Ascendancy, Supremacy, Province, Tribe, Dominion, Assembly, Republics, Army,
  Dictatorship, Country, Oligarchy, Monkdom, Throng, Host, Area, District, Fief, Wilderness,
  Settlement, Parliament, Anarchy, Democracy, Autocracy
`);

/** N is replaced by a noun, P by the plural of a noun. */
export const nationNameTemplates = entries(`
  World Famous N, Famous P, Comically Large N, Comically Small N, Massive P, Friendly N, Evil N,
  Malicious N, Spiteful N, Suspicious N, Canonically Evil N, Limited Edition N, Patent Pending N,
  Patented N, Space N, Defend The P, Anarchist N, Republic of P, Slippery N, Wealthy P, Certified N,
  Dr N, Runaway N, Chrome N, All New N, Top Shelf P, Invading P, Loyal To P, United States of N,
  United States of P, Flowing Rivers of N, House of P, Certified Organic N, Unregulated N,
  N For Hire, P That Bite, P Are Opps, N Hotel, P The Movie, N Corporation, P Inc, N Democracy,
  N Network, N Railway, N Congress, N Alliance, N Island, N Kingdom, N Empire, N Dynasty, N Cartel,
  N Cabal, N Land, N Oligarchy, N Nationalist, N State, N Duchy, N Ocean, Alternate N Universe,
  Famous N Collection, Supersonic N Spaceship, Secret N Agenda, Ballistic N Missile,
  The P are SPIES, Traveling N Circus, The P Lied, Sacred N Knowledge, Quantum N Computer,
  Hadron N Collider, Large N Obliterator, Interstellar N Cabal, Interstellar N Army,
  Interstellar N Pirates, Interstellar N Dynasty, Interstellar N Clan, Galactic N Smugglers,
  Galactic N Cabal, Galactic N Alliance, Galactic N Empire, Galactic N Army, Galactic N Crown,
  Galactic N Pirates, Galactic N Dynasty, Galactic N Clan, Alien N Army, Alien N Cabal,
  Alien N Alliance, Alien N Empire, Alien N Pirates, Alien N Clan, Grand N Empire, Grand N Dynasty,
  Grand N Army, Grand N Cabal, Grand N Alliance, Royal N Army, Royal N Cabal, Royal N Empire,
  Royal N Dynasty, Holy N Dynasty, Holy N Empire, Holy N Alliance, Eternal N Empire,
  Eternal N Cabal, Eternal N Alliance, Eternal N Dynasty, Invading N Cabal, Invading N Empire,
  Invading N Alliance, Immortal N Pirates, Shadow N Cabal, Secret N Dynasty, The Great N Army,
  The N Matrix
`);

/**
 * Write nouns in the singular, because the templates with P get their plural from `pluralizeNoun`.
 * That function knows regular endings and the two words Potato and Tomato: Puppy becomes Puppies,
 * and Sandwich becomes Sandwiches. A new noun with another irregular plural needs a case there.
 * The tests choose nouns by their position, for example 14 for Turtle, so add new ones at the end
 * to keep those positions.
 */
export const nationNameNouns = entries(`
  Snail, Cow, Giraffe, Donkey, Horse, Mushroom, Salad, Kitten, Fork, Apple, Pancake, Tree, Fern,
  Seashell, Turtle, Casserole, Gnome, Frog, Cheese, Mold, Clown, Boat, Robot, Millionaire,
  Billionaire, Pigeon, Fish, Bumblebee, Jelly, Wizard, Worm, Rat, Pumpkin, Zombie, Grass, Bear,
  Skunk, Sandwich, Butter, Soda, Pickle, Potato, Book, Friend, Feather, Flower, Oil, Train, Fan,
  Salmon, Cod, Sink, Villain, Bug, Car, Soup, Puppy, Rock, Stick, Succulent, Nerd, Mercenary, Ninja,
  Burger, Tomato, Penguin
`);
