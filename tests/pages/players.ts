import "../../src/client/kit/styles/main.css";
import "../../src/client/interaction/chat/ChatModal";
import "../../src/client/interaction/chat/EmojiTable";
import "../../src/client/i18n/LangSelector";
import "../../src/client/interaction/player/PlayerInfoOverlay";
import "../../src/client/interaction/player/PlayerPanel";
import { InputHandler } from "../../src/client/render/input/InputHandler";
import { pageMatch } from "../../src/client/render/testing/pageMatch";
import { translateIntents } from "../../src/client/session/connection/intentMessages";
import {
  CloseMenusEvent,
  GroundAttackHotkeyEvent,
  MouseMoveEvent,
  MouseUpEvent,
  OpenEmojiMenuEvent,
  TapEvent,
} from "../../src/client/session/events/inputEvents";
import type { MatchQueries } from "../../src/client/session/view/MatchQueries";
import type { Intent } from "../../src/protocol/match/intents";
import { PlayerType, UnitType } from "../../src/protocol/vocabulary";
import { answerQuery } from "../../src/simulation/match/answerQuery";

const texts = document.createElement("lang-selector");
texts.id = "canonical-lang-selector";
document.body.append(texts);
await texts.changeLanguage("en");

const panels = {
  card: document.querySelector("player-panel")!,
  emojis: document.querySelector("emoji-table")!,
  chat: document.querySelector("chat-modal")!,
  info: document.querySelector("player-info-overlay")!,
};

/** One row of tiles, each one pixel wide: the land of red, blue and the nation, free land, sea. */
const row = `rrbbnn..${"~".repeat(120)}`;
export const places = { red: 0, blue: 2, nation: 4, free: 6, sea: 60 };

/** Starts a match for the player "red", whose ally is blue. */
function startMatch() {
  const { game, players, match, advance } = pageMatch(
    {
      map: [row],
      players: {
        red: { troops: 10_000, gold: 1000n },
        blue: { troops: 1000 },
        nation: { type: PlayerType.Nation },
      },
    },
    "red",
  );
  const { red, blue, nation } = players;
  advance(() => {
    // The page only learns about land that changes hands during a tick.
    game.forEachTile((tile) => {
      const owner = game.owner(tile);
      if (owner.isPlayer()) owner.conquer(tile);
    });
    red.createAllianceRequest(blue)?.accept();
    nation.updateRelation(red, -100);
  });

  /** While `answers` is a list, it collects the simulation's answers, and the page has to wait. */
  const delayed: { answers: (() => void)[] | null } = { answers: null };
  const playerInteraction: MatchQueries["playerInteraction"] = (playerID, x, y, units) =>
    new Promise((resolve) => {
      const reply = answerQuery(game, { type: "player_actions", id: "", playerID, x, y, units });
      const answer = () => reply.type === "player_actions_result" && resolve(reply.result);
      if (delayed.answers) delayed.answers.push(answer);
      else answer();
    });
  const playerProfile: MatchQueries["playerProfile"] = async (playerID) => {
    const owner = game.playerBySmallID(playerID);
    if (!owner.isPlayer()) throw new Error("no such player");
    return owner.playerProfile();
  };
  Object.assign(match.game.worker, { playerInteraction, playerProfile });

  const sent: Intent[] = [];
  translateIntents(
    (eventClass, handler) => match.eventBus.on(eventClass, handler),
    (intent) => sent.push(intent),
  );
  for (const panel of Object.values(panels)) panel.enterMatch(match);
  new InputHandler(match.uiState, document.createElement("canvas"), match.eventBus).initialize();
  const attacks: object[] = [];
  match.eventBus.on(GroundAttackHotkeyEvent, (attack) => attacks.push(attack));

  const findActions = (tile: number) => match.game.myPlayer()!.actions(tile, null);
  return {
    ...panels,
    players,
    view: match.game,
    delayed,
    /** The intents that red has sent since the last call. */
    sent: () => sent.splice(0),
    /** How often the attack key has been pressed since the last call. */
    attacks: () => attacks.splice(0).length,
    tick(act?: () => void) {
      advance(act);
      panels.card.tick();
      panels.info.tick();
    },
    show: async (tile: number) => panels.card.show(await findActions(tile), tile),
    escape: () => match.eventBus.emit(new CloseMenusEvent()),
    click: (x: number) => match.eventBus.emit(new MouseUpEvent(x, 0)),
    altClick: (x: number) => match.eventBus.emit(new OpenEmojiMenuEvent(x, 0)),
    /** Moves the mouse over these places without a pause. */
    hover(...places: number[]) {
      for (const x of places) match.eventBus.emit(new MouseMoveEvent(x, 0));
    },
    tap: (x: number) => match.eventBus.emit(new TapEvent(x, 0)),
    launch: (type: keyof typeof UnitType, tile: number) =>
      advance(() => {
        blue.buildUnit(UnitType[type], tile, {});
      }),
  };
}

declare global {
  var players: { startMatch: typeof startMatch };
}

globalThis.players = { startMatch };
