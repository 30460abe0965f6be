import type { PlayerView } from "./PlayerView";

/** The owner of all unowned land, as the page sees it. */
export class TerraNulliusView {
  smallID(): 0 {
    return 0;
  }

  clientID(): string {
    return "TERRA_NULLIUS_CLIENT_ID";
  }

  id(): null {
    return null;
  }

  isPlayer(): this is PlayerView {
    return false;
  }
}
