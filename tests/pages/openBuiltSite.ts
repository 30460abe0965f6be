import type { Settings } from "../../src/server/settings";
import type { PrepareMap } from "../../src/server/site/files";
import { openPhoneServer } from "../../src/server/testing/TestPlayer";
import { MapsOnDemand } from "../../tools/server/MapsOnDemand";
import { siteFolders } from "../browser";

/** Starts a server with the built page and all maps. */
export function openBuiltServer(settings: Partial<Settings> = {}, waitForMap?: PrepareMap) {
  const maps = new MapsOnDemand();
  return openPhoneServer(
    {},
    { siteFolders: siteFolders(), ...settings },
    {
      prepareMap: async (directory, file) => {
        await waitForMap?.(directory, file);
        await maps.prepare(directory, file);
      },
    },
  );
}

/** Starts the same server, and returns only its address. */
export async function openBuiltSite(): Promise<string> {
  return (await openBuiltServer()).origin;
}
