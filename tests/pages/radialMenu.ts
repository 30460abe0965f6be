import "../../src/client/kit/styles/main.css";
import "../../src/client/hud/building/BuildMenu";
import "../../src/client/interaction/chat/ChatModal";
import "../../src/client/interaction/chat/EmojiTable";
import "../../src/client/interaction/player/PlayerPanel";
import { createMainRadialMenu } from "../../src/client/interaction/radial/createMainRadialMenu";
import { pageMatch } from "../../src/client/render/testing/pageMatch";
import { ContextMenuEvent } from "../../src/client/session/events/inputEvents";
import {
  BuildUnitIntentEvent,
  SendAttackIntentEvent,
  SendDeleteUnitIntentEvent,
  SendDonateTroopIntentEvent,
} from "../../src/client/session/events/intentEvents";
import { CloseRadialMenuEvent } from "../../src/client/session/events/screenEvents";
import type { MatchQueries } from "../../src/client/session/view/MatchQueries";
import { UnitType } from "../../src/protocol/vocabulary";
import { answerQuery } from "../../src/simulation/match/answerQuery";

/** Event classes with names for the tests: the build shortens the names of classes. */
const recordedEvents = {
  attack: SendAttackIntentEvent,
  build: BuildUnitIntentEvent,
  delete: SendDeleteUnitIntentEvent,
  give: SendDonateTroopIntentEvent,
  dismiss: CloseRadialMenuEvent,
};

/** Starts a match for the player "red". Green and white are allies, and white has left. */
function startMatch() {
  const row = "~~....rrrrrrbbbbggggwwww";
  const { game, players, match, advance } = pageMatch(
    {
      map: [row, row, row],
      players: { red: { troops: 1000, gold: 10_000_000n }, blue: {}, green: {}, white: {} },
    },
    "red",
  );
  const { red, green, white } = players;
  advance(() => {
    // The page only learns about land that changes hands during a tick.
    game.forEachTile((tile) => {
      const owner = game.owner(tile);
      if (owner.isPlayer()) owner.conquer(tile);
    });
    for (const ally of [green, white]) red.createAllianceRequest(ally)?.accept();
    white.markDisconnected(true);
  });

  const events: unknown[] = [];
  for (const [name, eventClass] of Object.entries(recordedEvents)) {
    match.eventBus.on(eventClass, (event) => events.push([name, { ...event }]));
  }

  /** While `answers` is a list, it collects the simulation's answers, and the page has to wait. */
  const delayed: { answers: (() => void)[] | null } = { answers: null };
  const playerInteraction: MatchQueries["playerInteraction"] = (playerID, x, y, units) =>
    new Promise((resolve) => {
      const reply = answerQuery(game, { type: "player_actions", id: "", playerID, x, y, units });
      const answer = () => reply.type === "player_actions_result" && resolve(reply.result);
      if (delayed.answers) delayed.answers.push(answer);
      else answer();
    });
  Object.assign(match.game.worker, { playerInteraction });

  for (const tag of ["build-menu", "emoji-table", "player-panel"] as const) {
    document.querySelector(tag)!.enterMatch(match);
  }
  const menu = createMainRadialMenu(match);
  menu.init();
  return {
    red,
    menu,
    events,
    delayed,
    advance,
    press: (column: number) => match.eventBus.emit(new ContextMenuEvent(column, 1)),
    /** Builds a unit for red and returns its id. */
    build(type: keyof typeof UnitType, column: number) {
      let id = -1;
      advance(() => {
        id = red.buildUnit(UnitType[type], game.ref(column, 1), {}).id();
      });
      return id;
    },
  };
}

declare global {
  var radial: { startMatch: typeof startMatch };
}

globalThis.radial = { startMatch };
