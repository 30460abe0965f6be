/*
 * Fails when an exported class whose name ends in IntentEvent has no handler in translateIntents,
 * so a newly added order can't be silently dropped.
 */
import { expect, it } from "vitest";
import * as events from "../events/intentEvents";
import { translateIntents } from "./intentMessages";

it("translates every intent event", () => {
  const translated = new Set<unknown>();
  translateIntents(
    (eventClass) => translated.add(eventClass),
    () => {},
  );
  const intentEvents = Object.entries(events).filter(([name]) => name.endsWith("IntentEvent"));
  expect(intentEvents.filter(([, eventClass]) => !translated.has(eventClass))).toEqual([]);
});
