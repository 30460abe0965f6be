import type { ServerConfig } from "../../../protocol/site/serverConfig";

/** The settings of this page's servers. Only `loadServerConfig.ts` changes them. */
export const configState = {
  currentServerConfig: null as ServerConfig | null,
  /** The base URL of the services, which is also the issuer of their tokens. */
  apiIssuer: null as string | null,
  apiAudience: null as string | null,
  selfHostAuth: null as boolean | null,
  /** Whether a reply of the server has been applied. */
  serverEnvApplied: false,
  /** Whether the phone app uses default settings, because it couldn't reach the server. */
  offlineConfigActive: false,
};
