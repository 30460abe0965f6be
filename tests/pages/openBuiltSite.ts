import type { Settings } from "../../src/server/settings";
import { openPhoneServer } from "../../src/server/testing/TestPlayer";
import { MapsOnDemand } from "../../tools/server/MapsOnDemand";
import { siteFolders } from "../browser";

/** The whole game behind a server of its own. */
export function openBuiltServer(settings: Partial<Settings> = {}) {
  const maps = new MapsOnDemand();
  return openPhoneServer(
    {},
    { siteFolders: siteFolders(), ...settings },
    { prepareMap: (directory, file) => maps.prepare(directory, file) },
  );
}

/** The same, where only its address matters. */
export async function openBuiltSite(): Promise<string> {
  return (await openBuiltServer()).origin;
}
