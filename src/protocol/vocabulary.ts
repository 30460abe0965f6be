/**
 * Constants for client, server and simulation. Most are sent or stored by value, so values never
 * change.
 */

export enum GameType {
  Singleplayer = "Singleplayer",
  Public = "Public",
  Private = "Private",
}

/**
 * The value of `FFA` is "Free For All", so a received text has to be compared with the member and
 * not with the member's name.
 */
export enum GameMode {
  FFA = "Free For All",
  Team = "Team",
}

export enum RankedType {
  OneVOne = "1v1",
}

export enum GameMapSize {
  Compact = "Compact",
  Normal = "Normal",
}

export enum Difficulty {
  Easy = "Easy",
  Medium = "Medium",
  Hard = "Hard",
  Impossible = "Impossible",
}

export enum PlayerType {
  Bot = "BOT",
  Human = "HUMAN",
  Nation = "NATION",
}

export enum TrainType {
  Engine = "Engine",
  TailEngine = "TailEngine",
  Carriage = "Carriage",
}

/**
 * Names and values differ in places: `TransportShip` is "Transport", and `SAMMissile` has no space
 * while `SAMLauncher` is "SAM Launcher". Code that starts from a stored text must look up the
 * value, not the name.
 */
export enum UnitType {
  TransportShip = "Transport",
  Warship = "Warship",
  Shell = "Shell",
  SAMMissile = "SAMMissile",
  Port = "Port",
  AtomBomb = "Atom Bomb",
  HydrogenBomb = "Hydrogen Bomb",
  TradeShip = "Trade Ship",
  MissileSilo = "Missile Silo",
  DefensePost = "Defense Post",
  SAMLauncher = "SAM Launcher",
  City = "City",
  MIRV = "MIRV",
  MIRVWarhead = "MIRV Warhead",
  Train = "Train",
  Factory = "Factory",
}

/**
 * The numbers rise from hostile to friendly, so relations can be compared by size. `Hostile` is 0
 * and therefore falsy: test for undefined, not for truth.
 */
export enum Relation {
  Hostile = 0,
  Distrustful = 1,
  Neutral = 2,
  Friendly = 3,
}

export enum TerrainType {
  Plains = 0,
  Highland = 1,
  Mountain = 2,
  Lake = 3,
  Ocean = 4,
}

/**
 * `ATTACK_FAILED` is 0, which is falsy, so a check for a missing type must compare with undefined.
 * The numbers run to 24 without gaps, so a new type takes 25, wherever it is listed.
 */
export enum MessageType {
  ATTACK_FAILED = 0,
  ATTACK_CANCELLED = 1,
  ATTACK_REQUEST = 2,
  CONQUERED_PLAYER = 3,
  MIRV_INBOUND = 4,
  NUKE_INBOUND = 5,
  HYDROGEN_BOMB_INBOUND = 6,
  NAVAL_INVASION_INBOUND = 7,
  SAM_MISS = 8,
  SAM_HIT = 9,
  CAPTURED_ENEMY_UNIT = 10,
  UNIT_CAPTURED_BY_ENEMY = 11,
  UNIT_DESTROYED = 12,
  ALLIANCE_ACCEPTED = 13,
  ALLIANCE_REJECTED = 14,
  ALLIANCE_REQUEST = 15,
  ALLIANCE_BROKEN = 16,
  ALLIANCE_EXPIRED = 17,
  SENT_GOLD_TO_PLAYER = 18,
  RECEIVED_GOLD_FROM_PLAYER = 19,
  RECEIVED_GOLD_FROM_TRADE = 20,
  SENT_TROOPS_TO_PLAYER = 21,
  RECEIVED_TROOPS_FROM_PLAYER = 22,
  CHAT = 23,
  RENEW_ALLIANCE = 24,
}

/** For emojis to all players. */
export const AllPlayers = "AllPlayers";

export const Duos = "Duos";
export const Trios = "Trios";
export const Quads = "Quads";
export const HumansVsNations = "Humans Vs Nations";

/** The settings for teams, besides a plain number of teams. */
export const teamSizeWords = [Duos, Trios, Quads, HumansVsNations] as const;
/**
 * A number and a word are told apart with `typeof`. `HumansVsNations` has no entry in `teamSizes`,
 * so a lookup there gives undefined, as it does for a number.
 */
export type TeamCountConfig = number | (typeof teamSizeWords)[number];

/** Players per team, for settings that define it. */
export const teamSizes: ReadonlyMap<TeamCountConfig, number> = new Map([
  [Duos, 2],
  [Trios, 3],
  [Quads, 4],
]);

/**
 * Seven colours, then three names that are not colours. `Team` is a plain string, so the compiler
 * finds a misspelt name only where these constants are used.
 */
export const TeamName = {
  Red: "Red",
  Blue: "Blue",
  Teal: "Teal",
  Purple: "Purple",
  Yellow: "Yellow",
  Orange: "Orange",
  Green: "Green",
  Bot: "Bot",
  Humans: "Humans",
  Nations: "Nations",
} as const;

/** One of `TeamName`, or "Team 1", "Team 2" and so on if there are eight or more teams. */
export type Team = string;

/** A set of unit types in a fixed order. */
export class UnitTypeSet<Type extends UnitType = UnitType> {
  /**
   * Keeps the given array itself, without copying it or removing duplicates.
   */
  constructor(readonly types: readonly Type[]) {}

  has(type: UnitType): type is Type {
    // Widened because `includes` on an array of `Type` accepts only a `Type`, while callers may
    // ask about other units.
    const types: readonly UnitType[] = this.types;
    return types.includes(type);
  }
}

export const nukeAndWarshipTypes = new UnitTypeSet([
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.MIRV,
  UnitType.Warship,
]);

/**
 * Unlike `nukeAndWarshipTypes`, this has the MIRV's warhead and no warship. The warhead is not in
 * `buildableTypes` either.
 */
export const NUKE_UNIT_TYPES = new UnitTypeSet([
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.MIRVWarhead,
  UnitType.MIRV,
]);

export const structureTypes = new UnitTypeSet([
  UnitType.City,
  UnitType.DefensePost,
  UnitType.SAMLauncher,
  UnitType.MissileSilo,
  UnitType.Port,
  UnitType.Factory,
]);

/**
 * Six structures, then four weapons. The two lists share no type, so the ten entries are distinct.
 */
export const buildableTypes = new UnitTypeSet([
  ...structureTypes.types,
  ...nukeAndWarshipTypes.types,
]);

/**
 * These unions follow from the arrays above: a type added to a set joins its union too.
 */
export type StructureType = (typeof structureTypes.types)[number];
export type WeaponType = (typeof nukeAndWarshipTypes.types)[number];
export type BuildableType = (typeof buildableTypes.types)[number];

/**
 * The transport ship comes last, at index 10, so indexes 0 to 9 match `buildableTypes`.
 */
export const buildableTypesWithTransport = new UnitTypeSet([
  ...buildableTypes.types,
  UnitType.TransportShip,
]);

/** Emoji messages send an index of this table. Variation selectors are part of the emoji. */
export const emojiTable: readonly string[] = [
  ..."😀😊🥰😇😎😞🥺😭😱😡😈🤡🥱🫡🖕👋👏✋🙏💪👍👎🫴🤌",
  "\u{1F926}\u200D\u2642\uFE0F",
  ..."🤝🆘",
  "\u{1F54A}\uFE0F",
  "\u{1F3F3}\uFE0F",
  ..."⏳🔥💥💀",
  "\u2622\uFE0F",
  "\u26A0\uFE0F",
  "\u2196\uFE0F",
  "\u2B06\uFE0F",
  "\u2197\uFE0F",
  ..."👑🥇",
  "\u2B05\uFE0F",
  "🎯",
  "\u27A1\uFE0F",
  ..."🥈🥉",
  "\u2199\uFE0F",
  "\u2B07\uFE0F",
  "\u2198\uFE0F",
  "\u2764\uFE0F",
  ..."💔💰⚓⛵🏡",
  "\u{1F6E1}\uFE0F",
  ..."🏭🚂❓🐔🐀",
];
