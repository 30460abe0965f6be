/*
 * Connects the order events to the protocol by registering one handler per event class through the
 * `on` it is given. When an event arrives, its handler builds a plain message and passes it to
 * `send` at once. Nothing is stored, checked or delayed here, so the order of the messages is the
 * order of the events. Player views are replaced by their ids, because a message carries data and
 * not the client's objects.
 */
import type { Intent } from "../../../protocol/match/intents";
import { AllPlayers } from "../../../protocol/vocabulary";
import {
  BuildUnitIntentEvent,
  CancelAttackIntentEvent,
  CancelBoatIntentEvent,
  MoveWarshipIntentEvent,
  PauseGameIntentEvent,
  SendAllianceExtensionIntentEvent,
  SendAllianceRejectIntentEvent,
  SendAllianceRequestIntentEvent,
  SendAttackIntentEvent,
  SendBoatAttackIntentEvent,
  SendBreakAllianceIntentEvent,
  SendDeleteUnitIntentEvent,
  SendDonateGoldIntentEvent,
  SendDonateTroopIntentEvent,
  SendEmbargoAllIntentEvent,
  SendEmbargoIntentEvent,
  SendEmojiIntentEvent,
  SendKickPlayerIntentEvent,
  SendQuickChatIntentEvent,
  SendSpawnIntentEvent,
  SendTargetPlayerIntentEvent,
  SendUpdateGameConfigIntentEvent,
  SendUpgradeStructureIntentEvent,
} from "../events/intentEvents";

/**
 * The `never[]` parameters let a class with any constructor signature match, and E is inferred
 * from that class. So each handler below gets the fields of its own event without a cast.
 */
export type Listen = <E extends object>(
  eventClass: abstract new (...args: never[]) => E,
  handler: (event: E) => void,
) => void;

/** Translates the events of the screens into intents of the protocol, and sends them. */
export function translateIntents(on: Listen, send: (intent: Intent) => void): void {
  // The event also has a requestor, but the message names only the recipient.
  // SendBreakAllianceIntentEvent is treated the same way.
  on(SendAllianceRequestIntentEvent, ({ recipient }) =>
    send({ type: "allianceRequest", recipient: recipient.id() }),
  );
  on(SendAllianceRejectIntentEvent, ({ requestor }) =>
    send({ type: "allianceReject", requestor: requestor.id() }),
  );
  on(SendAllianceExtensionIntentEvent, ({ recipient }) =>
    send({ type: "allianceExtension", recipient: recipient.id() }),
  );
  on(SendBreakAllianceIntentEvent, ({ recipient }) =>
    send({ type: "breakAlliance", recipient: recipient.id() }),
  );
  on(SendSpawnIntentEvent, ({ tile }) => send({ type: "spawn", tile }));
  // Null passes through unchanged in both fields: a null targetID means unowned land, and null
  // troops leave the number to the simulation.
  on(SendAttackIntentEvent, ({ targetID, troops }) => send({ type: "attack", targetID, troops }));
  on(SendUpgradeStructureIntentEvent, ({ unitType, unitId }) =>
    send({ type: "upgrade_structure", unit: unitType, unitId }),
  );
  on(SendBoatAttackIntentEvent, ({ troops, dst }) => send({ type: "boat", troops, dst }));
  on(SendTargetPlayerIntentEvent, ({ targetID }) =>
    send({ type: "targetPlayer", target: targetID }),
  );
  // AllPlayers is a constant and not a view, so it must be sorted out before id() is called.
  on(SendEmojiIntentEvent, ({ recipient, emoji }) =>
    send({
      type: "emoji",
      recipient: recipient === AllPlayers ? recipient : recipient.id(),
      emoji,
    }),
  );
  // Gold is a bigint, which JSON can't represent, so it becomes a number, exact up to 2^53 - 1.
  // Null needs its own branch: Number(null) is 0, which would turn "let the simulation decide"
  // into a donation of nothing.
  on(SendDonateGoldIntentEvent, ({ recipient, gold }) =>
    send({
      type: "donate_gold",
      recipient: recipient.id(),
      gold: gold === null ? null : Number(gold),
    }),
  );
  on(SendDonateTroopIntentEvent, ({ recipient, troops }) =>
    send({ type: "donate_troops", recipient: recipient.id(), troops }),
  );
  on(SendQuickChatIntentEvent, ({ recipient, quickChatKey, target }) =>
    send({ type: "quick_chat", recipient: recipient.id(), quickChatKey, target }),
  );
  on(SendEmbargoIntentEvent, ({ target, action }) =>
    send({ type: "embargo", targetID: target.id(), action }),
  );
  on(SendEmbargoAllIntentEvent, ({ action }) => send({ type: "embargo_all", action }));
  on(BuildUnitIntentEvent, ({ unit, tile, rocketDirectionUp }) =>
    send({ type: "build_unit", unit, tile, rocketDirectionUp }),
  );
  on(PauseGameIntentEvent, ({ paused }) => send({ type: "toggle_pause", paused }));
  on(CancelAttackIntentEvent, ({ attackID }) => send({ type: "cancel_attack", attackID }));
  on(CancelBoatIntentEvent, ({ unitID }) => send({ type: "cancel_boat", unitID }));
  on(MoveWarshipIntentEvent, ({ unitId, tile }) => send({ type: "move_warship", unitId, tile }));
  on(SendDeleteUnitIntentEvent, ({ unitId }) => send({ type: "delete_unit", unitId }));
  on(SendKickPlayerIntentEvent, ({ target }) => send({ type: "kick_player", target }));
  on(SendUpdateGameConfigIntentEvent, ({ config }) => send({ type: "update_game_config", config }));
}
