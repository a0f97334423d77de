/*
 * Checks the rules for a received unit without rendering anything: the rights of both sides, the
 * step builders and the first line of a review. Small fixtures build the states on top of each
 * other, so a table row names just what sets it apart.
 */
import { expect, test } from "vitest";
import type { ReturnProgress, ShipmentInspection } from "@/model/warranty/claimRecords";
import { type Disposition, decisionStep, dispositionRights, returnStep } from "./dispositionRules";
import { reviewLines } from "./reviewTexts";

const at = "2026-10-06T09:00:00.000Z";
/**
 * Used as the factory's answer and, with a few more fields, as a response and a resolution.
 */
const said = { text: "Номер перебит", at };
const returned = { carrier: "СДЭК", trackNumber: "42", shippedAt: at };
/**
 * Has no answer, so the factory still owes one; the answered row adds it by spreading.
 */
const issue = { kind: "DAMAGE" as const, text: "Вмятина", at, eventId: "e" };
/**
 * The extra fields are spread last, so they can add a return and would also override the defaults.
 */
const decided = (decision: "STORE" | "RETURN" | "DISPOSE", more = {}): Disposition => ({
  decision,
  text: "Решено",
  at,
  ...more,
});
/**
 * The due day and the overdue flag stay fixed because dispositionRights reads only stage and
 * reminded.
 */
const stage = (name: ReturnProgress["stage"], reminded = false): ReturnProgress => ({
  stage: name,
  dueOn: null,
  overdue: false,
  reminded,
});

// The last two columns list the rights of the factory and of the service. They must follow the
// order in which dispositionRights returns its keys, as toEqual compares arrays position by
// position.
test.each<[string, Disposition, ReturnProgress | null, string[], string[]]>([
  ["nothing decided", undefined, null, ["decide"], []],
  ["kept", decided("STORE"), null, ["decide"], []],
  ["disposed of", decided("DISPOSE"), null, [], []],
  ["to be sent back", decided("RETURN"), stage("SHIP"), ["decide"], ["remind"]],
  ["to be sent back, reminded", decided("RETURN"), stage("SHIP", true), ["decide"], []],
  ["on its way", decided("RETURN", { returned }), stage("RECEIVE"), ["remind"], ["confirm", "dispute"]],
  ["disputed", decided("RETURN", { returned: { ...returned, issue } }), stage("DISPUTE"), ["answer"], []],
  [
    "disputed and answered",
    decided("RETURN", { returned: { ...returned, issue: { ...issue, answer: said } } }),
    stage("CONFIRM"),
    [],
    ["confirm"],
  ],
  ["received", decided("RETURN", { returned: { ...returned, receivedAt: at } }), stage("RECEIVED"), [], []],
])("a unit that is %s", (_, value, progress, factory, service) => {
  // Reduces the flags to the names of those that are true: a kept unit gives ["decide"] for the
  // factory and [] for the service. The user may write in every row, so refusal for lack of that
  // right is not covered.
  const may = (incoming: boolean) =>
    Object.entries(dispositionRights(value, progress, { incoming, writable: true })).flatMap(
      ([right, has]) => (has ? [right] : []),
    );
  expect([may(true), may(false)]).toEqual([factory, service]);
});

test("a decision needs a comment and must differ from the one that stands; only a return has a day", () => {
  // A complete return; the expectations below vary the typed values or the saved decision to show
  // what each rule depends on.
  const typed = { decision: "RETURN", text: "Узел исправен", sendBy: "2026-10-20" };
  expect(decisionStep(typed, decided("STORE"))).toMatchObject({ sendBy: "2026-10-20" });
  // The typed day is still there, but a unit that is kept has no day to be sent by, so the step
  // drops it.
  expect(decisionStep({ ...typed, decision: "STORE" }, undefined)).not.toHaveProperty("sendBy");
  expect(decisionStep({ ...typed, sendBy: "" }, undefined)).not.toHaveProperty("sendBy");
  expect(decisionStep(typed, decided("RETURN"))).toBeNull();
  // Six characters as typed but four without the blanks, which is below the minimum of five.
  expect(decisionStep({ ...typed, text: " узел " }, undefined)).toBeNull();
  // The carrier is long enough, so the single character of the track number is what makes this
  // null.
  expect(returnStep({ carrier: "СДЭК", trackNumber: "4", receiveBy: "" })).toBeNull();
});

/**
 * The mismatch is needed: without it, the first entry of reviewLines is not a text about the
 * serial number.
 */
const inspection: ShipmentInspection = { serial: "1", condition: "", mismatch: true };
test.each<[Partial<ShipmentInspection>, string]>([
  [{}, "Ждём пояснения сервиса"],
  [{ response: { ...said, eventId: "e" } }, "Ждём решения завода"],
  [{ resolution: { ...said, accepted: false } }, "Принадлежность узла не подтверждена"],
])("another serial number than sent: %j", (more, text) => {
  // Reads the first entry, so the line about the serial number has to stay at the head of the
  // list. The last row has a resolution but no response, and the resolution still sets the text.
  expect(reviewLines({ ...inspection, ...more })[0]).toBe(text);
});
