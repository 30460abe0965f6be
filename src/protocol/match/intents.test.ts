/*
 * Checks which client intents the schemas let through, what form a parsed turn takes, and the
 * checksum built on that form. The two tables look only at whether parsing succeeds. The later
 * tests compare exact values and JSON text, because a changed field order changes the checksum.
 */
import { expect, test } from "vitest";
import { IntentSchema, TurnSchema } from "./intents";
import { quickChatKeys } from "./quickChat";
import { turnsChecksum } from "./turnsChecksum";

const id = "abcd1234";

/** Takes JSON text, because clients can send values that `JSON.stringify` never writes. */
const accepts = (json: string) => IntentSchema.safeParse(JSON.parse(json)).success;

// Edge values that must stay valid: null in both nullable fields, half a troop, 59 as the last
// emoji, and a config with a single field.
test.each([
  `{"type":"attack","targetID":null,"troops":null}`,
  `{"type":"attack","targetID":"${id}","troops":0.5}`,
  `{"type":"emoji","recipient":"AllPlayers","emoji":59}`,
  `{"type":"quick_chat","recipient":"${id}","quickChatKey":"greet.hello"}`,
  `{"type":"update_game_config","config":{"bots":0}}`,
])("accepts %s", (json) => {
  expect(accepts(json)).toBe(true);
});

// Some values exist only in raw JSON: 1e999 parses to Infinity. 1e300 is a whole number, but too
// large for a tile. Leaving out troops fails although null passes, and gold as text isn't
// converted. A key such as constructor would slip through a lookup that also sees inherited
// properties.
test.each([
  `{"type":"surrender"}`,
  `{"type":"attack","targetID":null}`,
  `{"type":"attack","targetID":"abcd123","troops":1}`,
  `{"type":"attack","targetID":"abcd12345","troops":1}`,
  `{"type":"attack","targetID":"abcd-234","troops":1}`,
  `{"type":"attack","targetID":"${id}\\n","troops":1}`,
  `{"type":"attack","targetID":null,"troops":-1}`,
  `{"type":"attack","targetID":null,"troops":1e999}`,
  `{"type":"cancel_attack","attackID":"${"a".repeat(9)}"}`,
  `{"type":"donate_gold","recipient":"${id}","gold":"5"}`,
  `{"type":"spawn","tile":5.5}`,
  `{"type":"spawn","tile":-1}`,
  `{"type":"spawn","tile":1e300}`,
  `{"type":"delete_unit","unitId":1e999}`,
  `{"type":"emoji","recipient":"${id}","emoji":60}`,
  `{"type":"emoji","recipient":"${id}","emoji":0.5}`,
  `{"type":"emoji","recipient":"everybody","emoji":0}`,
  `{"type":"quick_chat","recipient":"${id}","quickChatKey":"greet.go"}`,
  `{"type":"quick_chat","recipient":"${id}","quickChatKey":"constructor"}`,
  `{"type":"build_unit","unit":"Castle","tile":1}`,
  `{"type":"update_game_config","config":{"bots":401}}`,
])("refuses %s", (json) => {
  expect(accepts(json)).toBe(false);
});

test("a negative zero becomes zero", () => {
  const intent = IntentSchema.parse(JSON.parse(`{"type":"boat","troops":-0,"dst":-0}`));
  // toStrictEqual tells -0 from 0, while JSON.stringify writes both as 0 and would hide the
  // difference.
  expect(intent).toStrictEqual({ type: "boat", troops: 0, dst: 0 });
});

test("quick chat keys are unique", () => {
  expect(new Set(quickChatKeys).size).toBe(quickChatKeys.length);
});

test("a validated turn has only known fields, in a fixed order", () => {
  const turn = TurnSchema.parse({
    hash: null,
    extra: 1,
    intents: [
      { clientID: id, tile: 7, unit: "City", type: "build_unit", cheat: true },
      { isDisconnected: true, type: "mark_disconnected", clientID: id },
      { clientID: id, type: "toggle_pause" },
    ],
    turnNumber: 3,
  });
  // clientID comes last where only the sender's part supplies it, but stays second in
  // mark_disconnected, which has that field itself. The missing paused is filled with false.
  expect(JSON.stringify(turn)).toBe(
    `{"turnNumber":3,"intents":[` +
      `{"type":"build_unit","unit":"City","tile":7,"clientID":"${id}"},` +
      `{"type":"mark_disconnected","clientID":"${id}","isDisconnected":true},` +
      `{"type":"toggle_pause","paused":false,"clientID":"${id}"}],"hash":null}`,
  );
});

test("an intent in a turn needs the client id of its sender", () => {
  const turn = { turnNumber: 0, intents: [{ type: "spawn", tile: 1 }] };
  expect(TurnSchema.safeParse(turn).success).toBe(false);
});

test("the checksum of turns is FNV-1a over their JSON, in eight digits", () => {
  expect(turnsChecksum([])).toBe("741638a5");
  // This hash has only six hexadecimal digits, 763ba9, so the case fails without padding.
  expect(turnsChecksum([{ turnNumber: 559, intents: [] }])).toBe("00763ba9");
});
