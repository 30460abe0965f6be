/*
 * Turns the intents of a turn into executions that the game can run. `createExecs` takes the
 * deferred orders whose wait is over, then sends each intent through `createExec`, which finds the
 * sender's player and picks a factory by the intent's type. The result either joins the returned
 * list or waits in `EarlyOrders` until the spawn phase has ended. The remaining public methods
 * build executions that `GameRunner.init` adds at the start, some of them only if the config asks
 * for them.
 */
import type { IntentOf, IntentType, Turn, TurnIntent } from "../../protocol/match/intents";
import { PlayerType } from "../../protocol/vocabulary";
import { AiPlayerExecution } from "../ai/AiPlayerExecution";
import { NationExecution } from "../ai/NationExecution";
import { AttackExecution } from "../execution/attack/AttackExecution";
import { RetreatExecution } from "../execution/attack/RetreatExecution";
import { DeleteUnitExecution } from "../execution/commands/DeleteUnitExecution";
import { MoveWarshipExecution } from "../execution/commands/MoveWarshipExecution";
import { UpgradeStructureExecution } from "../execution/commands/UpgradeStructureExecution";
import { ConstructionExecution } from "../execution/construction/ConstructionExecution";
import { AllianceExtensionExecution } from "../execution/diplomacy/AllianceExtensionExecution";
import { AllianceRejectExecution } from "../execution/diplomacy/AllianceRejectExecution";
import { AllianceRequestExecution } from "../execution/diplomacy/AllianceRequestExecution";
import { BreakAllianceExecution } from "../execution/diplomacy/BreakAllianceExecution";
import { DonateGoldExecution } from "../execution/diplomacy/DonateGoldExecution";
import { DonateTroopExecution } from "../execution/diplomacy/DonateTroopExecution";
import { EmbargoAllExecution } from "../execution/diplomacy/EmbargoAllExecution";
import { EmbargoExecution } from "../execution/diplomacy/EmbargoExecution";
import { EmojiExecution } from "../execution/diplomacy/EmojiExecution";
import { QuickChatExecution } from "../execution/diplomacy/QuickChatExecution";
import { TargetPlayerExecution } from "../execution/diplomacy/TargetPlayerExecution";
import { BoatRetreatExecution } from "../execution/naval/BoatRetreatExecution";
import { TransportShipExecution } from "../execution/naval/TransportShipExecution";
import { AssumeNationExecution } from "../execution/player/AssumeNationExecution";
import { MarkDisconnectedExecution } from "../execution/player/MarkDisconnectedExecution";
import { NoOpExecution } from "../execution/player/NoOpExecution";
import { PauseExecution } from "../execution/player/PauseExecution";
import { SpawnExecution } from "../execution/player/SpawnExecution";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { BotSpawner } from "./BotSpawner";
import { EarlyOrders } from "./EarlyOrders";

/** The server handles the last two of the excluded intents, and `createExec` the first. */
type OrderType = Exclude<IntentType, "assume_nation" | "kick_player" | "update_game_config">;

/**
 * The mapped type asks for one factory per order type, so a new intent type fails to compile here
 * until it gets a factory or is excluded above.
 */
type ExecutionFactories = {
  [Type in OrderType]: (sender: Player, intent: IntentOf<Type>, gameID: string) => Execution;
};

/**
 * Creates the execution of each order. The executions themselves check all values of an intent. In
 * the spawn phase, an order waits unless its execution has `activeDuringSpawnPhase`.
 */
const executionFactories: ExecutionFactories = {
  attack: (sender, { targetID, troops }) => new AttackExecution(troops, sender, targetID),
  cancel_attack: (sender, { attackID }) => new RetreatExecution(sender, attackID),
  boat: (sender, { dst, troops }) => new TransportShipExecution(sender, dst, troops),
  cancel_boat: (sender, { unitID }) => new BoatRetreatExecution(sender, unitID),
  allianceRequest: (sender, { recipient }) => new AllianceRequestExecution(sender, recipient),
  // The rejecting player is the sender, so here the requestor comes first and the sender second,
  // unlike in the neighbouring factories.
  allianceReject: (sender, { requestor }) => new AllianceRejectExecution(requestor, sender),
  breakAlliance: (sender, { recipient }) => new BreakAllianceExecution(sender, recipient),
  allianceExtension: (sender, { recipient }) => new AllianceExtensionExecution(sender, recipient),
  targetPlayer: (sender, { target }) => new TargetPlayerExecution(sender, target),
  emoji: (sender, { recipient, emoji }) => new EmojiExecution(sender, recipient, emoji),
  quick_chat: (sender, { recipient, quickChatKey, target }) =>
    new QuickChatExecution(sender, recipient, quickChatKey, target),
  donate_troops: (sender, { recipient, troops }) =>
    new DonateTroopExecution(sender, recipient, troops),
  donate_gold: (sender, { recipient, gold }) => new DonateGoldExecution(sender, recipient, gold),
  embargo: (sender, { targetID, action }) => new EmbargoExecution(sender, targetID, action),
  embargo_all: (sender, { action }) => new EmbargoAllExecution(sender, action),
  build_unit: (sender, { unit, tile, rocketDirectionUp }) =>
    new ConstructionExecution(sender, unit, tile, rocketDirectionUp),
  upgrade_structure: (sender, { unitId }) => new UpgradeStructureExecution(sender, unitId),
  delete_unit: (sender, { unitId }) => new DeleteUnitExecution(sender, unitId),
  move_warship: (sender, { unitId, tile }) => new MoveWarshipExecution(sender, unitId, tile),
  // The only factory that uses the match ID. The tile comes from the intent, whereas
  // `spawnPlayers` leaves it out.
  spawn: (sender, { tile }, gameID) => new SpawnExecution(gameID, sender.info(), tile),
  mark_disconnected: (sender, { isDisconnected }) =>
    new MarkDisconnectedExecution(sender, isDisconnected),
  toggle_pause: (sender, { paused }) => new PauseExecution(sender, paused),
};

/** Creates the executions for the intents of players, and those for the start of a match. */
export class ExecutionManager {
  private readonly earlyOrders: EarlyOrders;

  constructor(
    private readonly game: Game,
    private readonly gameID: string,
  ) {
    this.earlyOrders = new EarlyOrders(game);
  }

  /** An intent that causes an error is logged and left out. */
  createExecs(turn: Turn): Execution[] {
    // Comes before the loop, so that orders kept from the spawn phase stand ahead of this turn's
    // own. While the phase lasts, the list starts empty.
    const executions = this.earlyOrders.release();
    for (const intent of turn.intents) {
      // The `try` is inside the loop, so a bad intent costs only itself. With intents A, B and C
      // where B throws, A and C still get their executions.
      try {
        const execution = this.createExec(intent);
        // `defer` has already stored the execution when it returns true. Pushing it here as well
        // would hand it to the game twice.
        if (!this.earlyOrders.defer(intent.clientID, execution)) executions.push(execution);
      } catch (error) {
        console.warn(`turn ${turn.turnNumber}: dropped an intent:`, error);
      }
    }
    return executions;
  }

  createExec(intent: TurnIntent): Execution {
    const { clientID } = intent;
    // Comes before the lookup of the sender, so this intent gets its execution even if the client
    // has no player in the match.
    if (intent.type === "assume_nation") {
      return new AssumeNationExecution(clientID, intent.nationId);
    }
    const sender = this.game.playerByClientID(clientID);
    if (sender === null) {
      console.warn(`player with clientID ${clientID} not found`);
      // An unknown client is not treated as an error: the intent still yields an execution, which
      // `createExecs` handles like the others.
      return new NoOpExecution();
    }
    // Intents outside the table, such as `kick_player`, end here. `createExecs` catches the error,
    // while a direct caller of `createExec` has to handle it.
    if (!isOrder(intent)) throw new Error(`intent type ${intent.type} not found`);
    return this.createOrder(intent.type, sender, intent);
  }

  /**
   * The type parameter ties the factory to the matching intent. If the table were indexed with the
   * whole union of types, the compiler couldn't pair the two.
   */
  private createOrder<Type extends OrderType>(
    type: Type,
    sender: Player,
    intent: IntentOf<Type>,
  ): Execution {
    return executionFactories[type](sender, intent, this.gameID);
  }

  spawnBots(count: number): Execution[] {
    // Each call starts a new generator from the same match ID, so a second call would repeat the
    // same names and ids from the beginning.
    return new BotSpawner(this.gameID).spawnBots(count);
  }

  nationExecutions(): Execution[] {
    return this.game.nations().map((nation) => new NationExecution(this.gameID, nation));
  }

  /** Lets the computer play for these clients. */
  humanAiExecutions(clientIDs: readonly string[]): Execution[] {
    return clientIDs.map((clientID) => new AiPlayerExecution(this.gameID, clientID));
  }

  /** Places every human at a random tile. */
  spawnPlayers(): Execution[] {
    return this.game
      .allPlayers()
      .filter((player) => player.type() === PlayerType.Human)
      .map((player) => new SpawnExecution(this.gameID, player.info()));
  }
}

/**
 * Checks own properties only. With `in`, a type such as `toString` would pass, because the table
 * inherits it from `Object.prototype`, and `createOrder` would call the wrong function.
 */
function isOrder(intent: TurnIntent): intent is TurnIntent & { type: OrderType } {
  return Object.hasOwn(executionFactories, intent.type);
}
