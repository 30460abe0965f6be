/*
 * Turns command-line arguments into either the file of a record or the checked settings of a new
 * match. Options are split into those that describe a match, which a record excludes, and those
 * that apply to both. Texts become numbers where they can, and the game's own schema then judges
 * them. Its first complaint is translated back into the name of the option, so that the user sees
 * one short line.
 */
import { isValidId } from "../../src/protocol/fieldSchemas";
import { generateID } from "../../src/protocol/generateID";
import { type GameConfig, GameConfigSchema } from "../../src/protocol/match/gameConfig";
import {
  Difficulty,
  GameMapSize,
  GameMode,
  GameType,
  teamSizeWords,
} from "../../src/protocol/vocabulary";
import { InputError, readArguments, readCount } from "../commandLine";
import { findMap } from "../maps/findMap";

/** The settings of a new match. A record contains all of them. */
const setup = {
  map: { type: "string" },
  size: { type: "string" },
  mode: { type: "string" },
  teams: { type: "string" },
  bots: { type: "string" },
  nations: { type: "string" },
  difficulty: { type: "string" },
  "game-id": { type: "string" },
} as const;

const options = {
  ...setup,
  ticks: { type: "string" },
  record: { type: "string" },
  save: { type: "string" },
  picture: { type: "string" },
  json: { type: "boolean" },
} as const;

export const usage = `npm run -s match -- [--map "World"] [--size Normal|Compact]
  [--mode "Free For All"|Team] [--teams N|Duos|Trios|Quads|"Humans Vs Nations"]
  [--bots 400] [--nations default|disabled|N] [--difficulty Medium] [--game-id ID]
  [--ticks N] [--record FILE] [--save FILE] [--picture FILE.png] [--json]`;

export interface MatchOptions {
  /** A new match, or the file of a recorded one. */
  match: { gameID: string; config: GameConfig } | { record: string };
  /**
   * The greatest number of ticks to play, infinite if the option is absent.
   */
  ticks: number;
  save?: string;
  picture?: string;
  json: boolean;
}

export function readOptions(args: readonly string[]): MatchOptions {
  const { values } = readArguments({ args: [...args], options });
  // Takes out the options that suit both kinds of match, so that chosen holds only those of the
  // setup. An option added outside the setup must be taken out here too, or a record would refuse
  // it.
  const { record, ticks, save, picture, json = false, ...chosen } = values;
  const extra = Object.keys(chosen);
  // For "--record x.json --bots 3" the message names --bots.
  if (record !== undefined && extra.length > 0) {
    throw new InputError(`--${extra[0]}: a record contains its own settings`);
  }
  const match = record === undefined ? newMatch(chosen) : { record };
  const limit = ticks === undefined ? Number.POSITIVE_INFINITY : readCount("ticks", ticks);
  return { match, ticks: limit, save, picture, json };
}

export function newMatch(chosen: { [option in keyof typeof setup]?: string }) {
  // A generated ID passes through the same check as one given by the user.
  const { map = "World", teams, "game-id": gameID = generateID() } = chosen;
  if (!isValidId(gameID)) throw new InputError(`--game-id: "${gameID}" is not 8 letters or digits`);

  // Teams without a mode imply a team match; with neither, it is a free-for-all.
  const mode = chosen.mode ?? (teams === undefined ? GameMode.FFA : GameMode.Team);
  // Reached only if the mode was given explicitly. The contradiction is refused rather than the
  // teams ignored.
  if (mode === GameMode.FFA && teams !== undefined) {
    throw new InputError(`--teams: a match of mode "${mode}" has no teams`);
  }
  // A team match without further details has two teams. A misspelt mode gets no teams here and is
  // left to the schema.
  const playerTeams = mode === GameMode.Team ? numberOrText(teams ?? "2") : undefined;
  if (typeof playerTeams === "number" && playerTeams < 2) {
    throw new InputError("--teams: expected at least 2");
  }
  // An unknown map throws its own error while this object is built, before the schema sees the
  // other fields.
  const config = GameConfigSchema.safeParse({
    gameMap: findMap(map),
    gameMapSize: chosen.size ?? GameMapSize.Normal,
    gameMode: mode,
    playerTeams,
    gameType: GameType.Singleplayer,
    difficulty: chosen.difficulty ?? Difficulty.Medium,
    nations: numberOrText(chosen.nations ?? "default"),
    bots: numberOrText(chosen.bots ?? "400"),
    donateGold: mode === GameMode.Team,
    donateTroops: mode === GameMode.Team,
    infiniteGold: false,
    infiniteTroops: false,
    instantBuild: false,
    randomSpawn: false,
  });
  if (!config.success) {
    // Reports the first issue only. The start of its path is the field of the settings.
    const [{ path, code, message }] = config.error.issues;
    const field = String(path[0]);
    // A field without an entry below shares its name with its option, such as bots, while
    // gameMapSize becomes --size.
    const { option = field, expected } = fields[field] ?? {};
    // The schema's message for a failed union doesn't list the choices, so the table supplies
    // them.
    const isUnion = code === "invalid_union" && expected;
    throw new InputError(`--${option}: ${isUnion ? `expected ${expected}` : message}`);
  }
  return { gameID, config: config.data };
}

/** Fields whose option has another name, or takes a number as well as a word. */
const fields: Record<string, { option?: string; expected?: string }> = {
  gameMapSize: { option: "size" },
  gameMode: { option: "mode" },
  playerTeams: { option: "teams", expected: `a number or one of ${teamSizeWords.join(", ")}` },
  nations: { expected: "a number, default or disabled" },
};

/**
 * Converts only plain digits: "3" becomes 3, while "Duos", "-1" and "2.5" stay text for the schema
 * to judge.
 */
function numberOrText(text: string): number | string {
  return /^\d+$/.test(text) ? Number(text) : text;
}
