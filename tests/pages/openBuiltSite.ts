import type { Settings } from "../../src/server/settings";
import type { PrepareMap } from "../../src/server/site/files";
import { openPhoneServer } from "../../src/server/testing/TestPlayer";
import { MapsOnDemand } from "../../tools/server/MapsOnDemand";
import { siteFolders } from "../browser";

/** The whole game behind a server of its own. */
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

/** The same, where only its address matters. */
export async function openBuiltSite(): Promise<string> {
  return (await openBuiltServer()).origin;
}
