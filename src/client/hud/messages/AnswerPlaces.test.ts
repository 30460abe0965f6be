/*
 * Feeds successive lists of lines to one `AnswerPlaces` and checks which lines have enabled
 * answers. Fake time is moved to just before and then exactly to the limit of 1000 ms.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { MessageType } from "../../../protocol/vocabulary";
import { AnswerPlaces } from "./AnswerPlaces";
import type { EventButton, EventEntry } from "./EventEntry";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Lines are compared by identity, so the test reuses the same objects from one list to the next.
 */
const line = (description: string, ...buttons: EventButton[]): EventEntry => ({
  description,
  type: MessageType.ALLIANCE_REQUEST,
  createdAt: 0,
  buttons,
});
const accept: EventButton = { text: "Accept", className: "btn", action() {} };
const focus: EventButton = { ...accept, text: "Focus", preventClose: true };

it("disables answers for a second after another line was in their place", () => {
  const [first, second, third] = ["first", "second", "third"].map((name) => line(name, accept));
  const news = line("news", focus);
  const onSettled = vi.fn();
  const places = new AnswerPlaces(onSettled);
  const settled = (...lines: EventEntry[]) => {
    places.update(lines);
    return lines.filter((each) => places.isSettled(each)).map(({ description }) => description);
  };
  expect(settled(first)).toEqual(["first"]);
  // Places count from the bottom: `second` takes place 0 from `first`, which moves up to the
  // unused place 1 and stays enabled.
  expect(settled(first, second)).toEqual(["first"]);
  vi.advanceTimersByTime(999);
  expect(settled(first, second)).toEqual(["first"]);
  expect(onSettled).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onSettled).toHaveBeenCalledOnce();
  // `news` has no answers, so it takes no place and moves no other line.
  expect(settled(first, news, second, news)).toEqual(["first", "news", "second", "news"]);

  // After the second line is answered, the first one takes its place.
  expect(settled(first)).toEqual([]);
  vi.advanceTimersByTime(500);
  // Removing `first` restarts the second for its place, so the 500 ms that have passed don't count
  // for `third`.
  expect(settled()).toEqual([]);
  vi.advanceTimersByTime(999);
  expect(settled(third)).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(settled(third)).toEqual(["third"]);
});
