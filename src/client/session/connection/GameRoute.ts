import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { getActiveDeploymentSlot, resolveDeploymentSlot } from "../../api/routing/deploymentSlot";
import { getGameSessionSlot, pinGameSessionSlot } from "../../api/routing/gameSessionPins";
import { gameSocketUrl } from "../../api/routing/serviceUrls";
import { emitReconnectTelemetry } from "../../api/telemetry/reconnectTelemetry";
import { parseUrl } from "../../foundation/parseUrl";
import type { LobbyConfig } from "../LobbyConfig";

/** Finds the URL of a game's server. If there is a relay, it is used until it fails once. */
export class GameRoute {
  slot: DeploymentSlot | null = null;
  useOriginGameWs = false;
  private hasRelay = false;

  constructor(private readonly lobby: Pick<LobbyConfig, "gameID" | "serverConfig">) {}

  /** A game always stays in the deployment slot in which it began. */
  async findSlot(): Promise<DeploymentSlot | null> {
    return (
      getGameSessionSlot(this.lobby.gameID) ??
      resolveDeploymentSlot() ??
      (await getActiveDeploymentSlot())
    );
  }

  /** Throws a `RoutingUnavailableError` if the slot is required, but unknown. */
  socketUrl(slot: DeploymentSlot | null): string {
    const { gameID, serverConfig } = this.lobby;
    if (slot && !getGameSessionSlot(gameID)) pinGameSessionSlot(gameID, slot);
    this.slot = slot;
    emitReconnectTelemetry("slot_routing", { gameID, slot });
    const { origin, relay } = gameSocketUrl(serverConfig, gameID, slot);
    this.hasRelay = relay !== undefined;
    const url = relay && !this.useOriginGameWs ? relay : origin;
    console.log(`game ws connecting: ${withoutSecrets(url)}`);
    return url;
  }

  /** Returns whether a relay was in use. */
  leaveRelay(): boolean {
    if (!this.hasRelay || this.useOriginGameWs) return false;
    this.useOriginGameWs = true;
    return true;
  }
}

function withoutSecrets(address: string): string {
  const url = parseUrl(address);
  if (!url) return address.split("?")[0];
  for (const name of ["sessionId", "token"]) {
    if (url.searchParams.has(name)) url.searchParams.set(name, "redacted");
  }
  return url.href;
}
