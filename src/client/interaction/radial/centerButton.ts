/*
 * Decides what the middle button of the radial menu does and when it is greyed out. Both methods
 * check the spawn phase first, then whether the owner can be helped, and treat the rest as an
 * attack, so the order of these cases must stay the same in both.
 */
import { showToast } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { canSpawnAt, isFreeToSpawn } from "../../session/view/spawnAreas";
import type { CenterButtonElement, MenuElementParams } from "./MenuElement";
import { canHelpSelected } from "./rootRing";

/** The most common action for a tile: to spawn there, to send troops to a friend, or to attack. */
export const centerButtonElement: CenterButtonElement = {
  disabled(params) {
    const { game, tile, playerActions } = params;
    if (!game.isLand(tile)) return true;
    if (game.inSpawnPhase()) return !isFreeToSpawn(game, tile);
    if (canHelpSelected(params)) return !playerActions.interaction?.canDonateTroops;
    return !playerActions.canAttack;
  },

  action(params) {
    const { game, tile, playerActionHandler, myPlayer, selected, closeMenu } = params;
    if (game.inSpawnPhase()) {
      // Tested again at the click. A refusal shows a message and leaves the menu open for another
      // try.
      if (!canSpawnAt(game, tile)) {
        showToast(translate("heads_up_message.spawn_invalid_area"));
        return;
      }
      playerActionHandler.handleSpawn(tile);
    } else if (selected && canHelpSelected(params)) {
      playerActionHandler.handleDonateTroops(selected, troopsToGive(params));
    } else {
      // Land without an owner has no id, and null stands for it in the attack order.
      playerActionHandler.handleAttack(myPlayer, selected?.id() ?? null);
    }
    closeMenu();
  },
};

/**
 * Rounded down to whole troops: a ratio of 0.3 and 1005 troops give 301. A result of 0 is dropped
 * by `handleDonateTroops`.
 */
function troopsToGive({ uiState, myPlayer }: MenuElementParams): number {
  return Math.floor(uiState.attackRatio * myPlayer.troops());
}
