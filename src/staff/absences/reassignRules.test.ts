/*
 * Checks the rules around a hand-over without a server or a screen: who gets a request, how the
 * result is worded, and which typed days may be sent. The tables go through the functions that the
 * screens use, so choices are tested together with the plan built from them.
 */
import { expect, it } from "vitest";
import { reassignPlan } from "../absenceRules";
import { absenceBody, endProblem, startProblem } from "./absenceBody";
import { type Choices, effectiveChoices, type ReassignRequest, reassignedText } from "./reassignRules";

/**
 * The id doubles as the name, as these tests compare ids alone.
 */
const option = (userId: string) => ({ userId, fullName: userId, note: "", absence: null });
const request = (suggestedId: string | null, options: string[]): ReassignRequest => ({
  id: "r",
  number: "KV-1",
  title: "",
  status: "ASSIGNED",
  plannedAt: null,
  equipment: { inventoryNumber: "", model: "" },
  suggestedId,
  options: options.map(option),
});

// The key "r" in the choices is the id that `request` gives. An empty object means that the user
// touched nothing, which differs from a null under "r". The suggestion "left" is not among the
// options, so it must not get the request.
it.each<[string, string | null, string[], Choices, string | undefined]>([
  ["the suggestion", "zuev", ["orlov", "zuev"], {}, "zuev"],
  ["the user's own choice", "zuev", ["orlov", "zuev"], { r: "orlov" }, "orlov"],
  ["nobody, as the user chose", "zuev", ["orlov", "zuev"], { r: null }, undefined],
  ["nobody whom the list does not show", "left", ["orlov"], {}, undefined],
  ["nobody where there is no one", null, [], {}, undefined],
])("a request goes to %s", (_, suggestedId, options, made, engineerId) => {
  const requests = [request(suggestedId, options)];
  // A request that goes to nobody gives no step, so the plan is empty and the optional chaining
  // yields undefined.
  expect(reassignPlan(requests, effectiveChoices(requests, made))[0]?.engineerId).toBe(engineerId);
});

// The numbers cover the three Russian plural forms: 21 takes the singular, 11 the form for many
// and 2 the form for few. Zero is worded without a number.
it.each([
  [21, [], "21 заявка переназначена"],
  [11, [], "11 заявок переназначено"],
  [2, ["KV-7 — Заявка закрыта"], "2 заявки переназначены. Не переназначены: KV-7 — Заявка закрыта"],
  [
    0,
    ["KV-7 — нет связи", "KV-8 — нет связи"],
    "Ни одна заявка не переназначена. Не переназначены: KV-7 — нет связи; KV-8 — нет связи",
  ],
])("%s done, failed %o", (done, failures, text) => {
  expect(reassignedText(done, failures)).toBe(text);
});

// With nothing done and answers missing, the text must not claim that no request was reassigned.
it("calls nothing failed of which no answer came", () => {
  const text = "Нет связи, пока неизвестно, переназначены ли: KV-7; KV-8";
  expect(reassignedText(0, [], ["KV-7", "KV-8"])).toBe(text);
  expect(reassignedText(1, [], ["KV-7", "KV-8"])).toBe(`1 заявка переназначена. ${text}`);
});

// Single digits are accepted, 31.02.2026 has the right shape but is no real day, and an empty end
// gets no message. From 01.01.2026 to 02.01.2027 is 367 days with both ends, more than a year.
it.each([
  ["5.3.2026", "6.3.2026", undefined, undefined],
  ["31.02.2026", "", "Формат: 20.10.2026", undefined],
  ["20.10.26", "30.10", "Формат: 20.10.2026", "Формат: 30.10.2026"],
  ["20.10.2026", "19.10.2026", undefined, "Конец — не раньше начала"],
  ["01.01.2026", "02.01.2027", undefined, "Не длиннее года"],
])("from %s to %s: %s, %s", (startsOn, endsOn, start, end) => {
  const typed = { kind: "SICK", startsOn, endsOn, comment: " к врачу " };
  expect([startProblem(typed), endProblem(typed)]).toEqual([start, end]);
  // A body is expected just where neither field has a message. The expected body holds the first
  // row's days, so another valid row would need its own.
  const isSent = !start && !end;
  const sent = { kind: "SICK", startsOn: "2026-03-05", endsOn: "2026-03-06", comment: "к врачу" };
  expect(absenceBody(typed)).toEqual(isSent ? sent : null);
});
