import type { PlayerView } from "./PlayerView";

/** Represents the owner of all unowned land. */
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
