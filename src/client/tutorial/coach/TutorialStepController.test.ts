/*
 * Checks the step controller with a clock and a player that the tests control. `startTutorial`
 * records each snapshot sent to a subscriber, so the tests can compare the whole sequence of steps
 * and hints as well as the final state.
 */
import { expect, it } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import { type TutorialActivity, TutorialStepController } from "./TutorialStepController";

function startTutorial() {
  // Time stands still except in `wait`, so the tests can hit the delay of the hint to the
  // millisecond.
  let now = 0;
  const controller = new TutorialStepController(() => now);
  const seen: string[] = [];
  // A question mark stands for a visible hint, so "spawn?" is the spawn step with its hint.
  controller.subscribe(({ step, hintVisible }) => seen.push(hintVisible ? `${step}?` : step));
  const owned = new Set<UnitType>();
  let hasSpawned = false;
  const me = {
    hasSpawned: () => hasSpawned,
    // The controller only reads the length of this list, so its content does not matter.
    units: (type: UnitType) => (owned.has(type) ? [type] : []),
  };
  return {
    controller,
    seen,
    act: (...types: Exclude<TutorialActivity["type"], "build">[]) => {
      for (const type of types) controller.observe({ type });
    },
    build: (unit: UnitType.City | UnitType.Port) => controller.observe({ type: "build", unit }),
    look(changes: { spawned?: boolean; owns?: UnitType } = {}) {
      // Changes add up: a later `look()` still reports the spawn and all buildings from earlier
      // calls.
      hasSpawned ||= changes.spawned === true;
      if (changes.owns) owned.add(changes.owns);
      controller.confirmFromGameView({ myPlayer: () => me } as unknown as GameView);
    },
    wait(ms: number) {
      now += ms;
      controller.tickInactivity();
    },
  };
}

it("leads through all steps in their order", () => {
  const { controller, seen, act, build, look } = startTutorial();
  // Actions for later steps do not count yet, except "pan".
  act("pan", "attack_ratio", "attack", "boat", "readiness_ack");
  expect(seen).toEqual(["spawn"]);
  look({ spawned: true });
  // The early "pan" was remembered, so a single "zoom" completes the step.
  act("zoom");
  act("attack_ratio");
  build(UnitType.City);
  look({ owns: UnitType.City });
  act("attack");
  expect(controller.currentStep()).toBe("build_city");
  // The city was confirmed during the attack step, so the next look passes "build_city" without a
  // new order.
  look();
  expect(controller.snapshot().highlight).toEqual({ kind: "hud", target: "hud-build-port" });
  // Does not count, because no port is confirmed yet.
  act("boat");
  build(UnitType.Port);
  look({ owns: UnitType.Port });
  expect(controller.snapshot().highlight).toEqual({ kind: "coastal" });
  act("boat");
  expect(controller.snapshot()).toMatchObject({ step: "readiness", completed: false });
  act("readiness_ack", "spawn");
  controller.back();
  expect(controller.snapshot()).toMatchObject({ stepIndex: 6, completed: true });
  // "port_boat" appears again when the port is confirmed, and "readiness" when the tutorial is
  // completed. The "spawn" and `back` after that add nothing.
  expect(seen).toEqual([
    "spawn",
    "pan_zoom",
    "hud_ratio",
    "attack",
    "build_city",
    "port_boat",
    "port_boat",
    "readiness",
    "readiness",
  ]);
});

it("shows a hint after 12 seconds without an action, once for each step", () => {
  const { controller, seen, act, wait } = startTutorial();
  wait(11_999);
  act("pan");
  wait(11_999);
  expect(seen).toEqual(["spawn"]);
  // The action at 11,999 ms restarted the wait, so this millisecond makes it exactly 12,000.
  wait(1);
  wait(12_000);
  expect(seen).toEqual(["spawn", "spawn?"]);
  act("spawn");
  wait(6000);
  controller.back();
  // By now 12,001 ms have passed since the spawn, but only 6001 since `back`, which restarted the
  // wait.
  wait(6001);
  expect(seen.slice(2)).toEqual(["pan_zoom", "spawn"]);
  controller.skip();
  wait(20_000);
  expect(controller.snapshot()).toMatchObject({ skipped: true, hintVisible: false });
});
