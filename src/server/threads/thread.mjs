// Each thread has to register the TypeScript loader for itself.
import { register } from "tsx/esm/api";

register();
await import("./thread.ts");
