import { emblems } from "./designs/emblems";
import { nature } from "./designs/nature";
import { signals } from "./designs/signals";
import { vorhelm } from "./designs/vorhelm";
import { weaves } from "./designs/weaves";
export const designs = { ...vorhelm, ...nature, ...signals, ...weaves, ...emblems };
