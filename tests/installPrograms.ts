import { installMissing, programs } from "./programs";

// Installs all programs at once before the tests start. If some of them can't be installed, the
// tests that need them report it.
installMissing(Object.values(programs));
