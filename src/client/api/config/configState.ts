import type { ServerConfig } from "../../../protocol/site/serverConfig";

/** What this page has learned about its servers. `loadServerConfig.ts` alone writes it. */
export const configState = {
  currentServerConfig: null as ServerConfig | null,
  /** The base address of the services, whose tokens name it as their issuer. */
  apiIssuer: null as string | null,
  apiAudience: null as string | null,
  selfHostAuth: null as boolean | null,
  /** A reply of the server has been applied. */
  serverEnvApplied: false,
  /** The phone app plays without a server for now. */
  offlineConfigActive: false,
};
