import { expect, it } from "vitest";
import * as events from "../events/intentEvents";
import { translateIntents } from "./intentMessages";

it("has words for every order that a screen can give", () => {
  const translated = new Set<unknown>();
  translateIntents(
    (eventClass) => translated.add(eventClass),
    () => {},
  );
  const orders = Object.entries(events).filter(([name]) => name.endsWith("IntentEvent"));
  expect(orders.filter(([, order]) => !translated.has(order))).toEqual([]);
});
