/*
 * Connects a SimulationHost to the parent thread through the port of a Node worker.
 */
import { parentPort } from "node:worker_threads";
import { SimulationHost } from "./SimulationHost";

const host = new SimulationHost((message, transfer) => parentPort?.postMessage(message, transfer));

parentPort?.on("message", (message) => host.receive(message));
