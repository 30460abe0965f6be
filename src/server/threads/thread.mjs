// A thread has to learn by itself to read the language that the rest is written in.
import { register } from "tsx/esm/api";

register();
await import("./thread.ts");
