import { UnitType } from "../../../protocol/vocabulary";
import type { Color } from "../../session/colors/Color";
import type { Theme } from "../../session/colors/Theme";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";

/** The colours of units in the alternate view, which show their relation to this page's player. */
export class UnitColors {
  alternateView = false;

  constructor(
    private readonly game: GameView,
    private readonly theme: Theme,
  ) {}

  /** Undefined in the normal view, in which units have the colours of their owners. */
  relationColor(unit: UnitView): Color | undefined {
    if (!this.alternateView) return undefined;
    const me = this.game.myPlayer();
    if (!me) return this.theme.enemyColor();
    const destination = this.tradePartner(unit);
    return (
      (destination && this.friendlyColor(me, destination)) ??
      this.friendlyColor(me, unit.owner()) ??
      this.theme.enemyColor()
    );
  }

  private friendlyColor(me: PlayerView, other: PlayerView): Color | undefined {
    if (other === me) return this.theme.selfColor();
    return me.isFriendly(other) ? this.theme.allyColor() : undefined;
  }

  /** The owner of the port to which a trade ship sails, who also profits from the ship. */
  private tradePartner(unit: UnitView): PlayerView | undefined {
    const portId = unit.type() === UnitType.TradeShip ? unit.targetUnitId() : undefined;
    return portId === undefined ? undefined : this.game.unit(portId)?.owner();
  }
}
