import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { getActiveDeploymentSlot, resolveDeploymentSlot } from "../../api/routing/deploymentSlot";
import { getGameSessionSlot, pinGameSessionSlot } from "../../api/routing/gameSessionPins";
import { gameSocketUrl } from "../../api/routing/serviceUrls";
import { emitReconnectTelemetry } from "../../api/telemetry/reconnectTelemetry";
import { parseUrl } from "../../foundation/parseUrl";
import type { LobbyConfig } from "../LobbyConfig";

/** The way to the server of one game: through the relay, until that fails once. */
export class GameRoute {
  slot: DeploymentSlot | null = null;
  useOriginGameWs = false;
  private hasRelay = false;

  constructor(private readonly lobby: Pick<LobbyConfig, "gameID" | "serverConfig">) {}

  /** A game stays in the slot in which it began. */
  async findSlot(): Promise<DeploymentSlot | null> {
    return (
      getGameSessionSlot(this.lobby.gameID) ??
      resolveDeploymentSlot() ??
      (await getActiveDeploymentSlot())
    );
  }

  /** Throws a `RoutingUnavailableError` when nobody knows the slot, and it takes one. */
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

  /** Answers whether there was a relay to leave. */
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
