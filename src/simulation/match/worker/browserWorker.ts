/*
 * Connects a SimulationHost to the page that started this web worker, and logs errors that nothing
 * else caught.
 */
import { SimulationHost } from "./SimulationHost";

const host = new SimulationHost((message, transfer) => self.postMessage(message, { transfer }));

self.addEventListener("message", (event) => host.receive(event.data));
self.addEventListener("error", (event) => console.error("Worker error:", event));
self.addEventListener("unhandledrejection", (event) =>
  console.error("Unhandled promise rejection in worker:", event),
);
