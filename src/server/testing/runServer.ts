import { readSettings } from "../settings";
import { startServer } from "../startServer";
import { quickTimes } from "./quickTimes";

const { port } = await startServer({ ...readSettings(process.env), matchTimes: quickTimes });
console.log(`port ${port}`);
