import type { Player } from "./Player";

/** Stands for the owner of unowned land. */
export class TerraNullius {
  smallID(): 0 {
    return 0;
  }

  clientID(): string {
    return "TERRA_NULLIUS_CLIENT_ID";
  }

  id(): null {
    return null;
  }

  isPlayer(): this is Player {
    return false;
  }
}
