import { installMissing, programs } from "./programs";

// Before the tests, for which the programs would have to be installed in their midst. What can't
// be had is told by the tests that need it.
installMissing(Object.values(programs));
