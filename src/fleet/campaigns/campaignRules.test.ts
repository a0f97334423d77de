/*
 * Checks the rules behind the campaign screens without drawing them: filters and branches, allowed
 * outcomes, the merging of a queued result into the list, inspection plans and bulletins. Small
 * builders make machines and campaigns with just the fields that a case needs. The tables name the
 * expected outcome of each row, and fixed days keep the results independent of the clock.
 */
import { expect, test } from "vitest";
import type { CampaignMachine, ServiceCampaign } from "@/model/fleet/campaigns";
import { newUuid } from "@/model/server/ids";
import { type CampaignView, machineBranches, machineIn, shownCampaigns, withResult } from "./campaignRules";
import { NEW_PLAN, planBody, planChoices, toggled } from "./inspectionPlan";
import { bulletinBody, bulletinLacks, NEW_BULLETIN, rangeError, serialError } from "./publishForm";
import { allowedOutcomes, resultForm } from "./resultForm";

/**
 * The id equals the number unless overridden, so a string of digits can stand for a list of
 * machines.
 */
const machine = (number: string, more: Partial<CampaignMachine> = {}): CampaignMachine => ({
  id: number,
  number,
  model: "СГ-45",
  overdue: false,
  ...more,
});
const needsRepair = { outcome: "NEEDS_REPAIR", note: "Трещина" } as const;
const repair = (status: "CLOSED" | "ASSIGNED") => ({ id: "r", number: "BL-1", status });
/**
 * The stored period says UPCOMING whatever the day is. The cases below thus show that the period
 * is worked out from dueOn and today.
 */
const mine = (dueOn: string) =>
  ({ mine: true, period: "UPCOMING", dueOn, assignee: "Соколова И. О." }) as const;

/**
 * The cast allows the other fields to be left out. Called without machines it makes a campaign
 * that does not tell its machines, which differs from one with an empty list.
 */
const campaign = (machines?: CampaignMachine[]) =>
  ({ id: "c", title: "Тормоза", machines }) as ServiceCampaign;
/**
 * Each machine stands for one case, and the numbers fall so that sorting by number shows up as a
 * changed order.
 */
const brakes = campaign([
  machine("5", { branch: "Юг", overdue: true, inspection: mine("2027-03-02") }),
  machine("4", { branch: "ЮГ", inspection: mine("2027-03-01") }),
  machine("3", { inspection: { ...mine("2027-03-01"), mine: false } }),
  machine("2", { result: needsRepair, inspection: mine("2027-03-01") }),
  machine("1", { result: needsRepair, repair: repair("CLOSED") }),
  machine("0", { stage: "DONE", result: needsRepair }),
]);
const TODAY = "2027-03-02";
const ALL: CampaignView = { branch: "", isMine: false, period: "UPCOMING", filter: "ALL" };

// Machine 2 needs a repair and has none, so its stage is worked out as REPAIR; machine 1 has a
// closed one and comes to CONFIRM. Machine 0 has the same result, but the stage given by the
// server wins. Of the machines due on 2027-03-01, the day before TODAY, 4 and 2 are the reader's
// own and 3 is not, which leaves "24", now in ascending order.
test.each<[string, Partial<CampaignView>, string]>([
  ["all", {}, "543210"],
  ["a branch, in whatever case", { branch: "branch:юг" }, "54"],
  ["no branch", { branch: "none", filter: "PENDING" }, "3"],
  ["a stage that the server left out", { filter: "REPAIR" }, "2"],
  ["a closed repair", { filter: "CONFIRM" }, "1"],
  ["the server's own stage", { filter: "DONE" }, "0"],
  ["overdue", { filter: "OVERDUE" }, "5"],
  ["the reader's own that are late by now, by number", { isMine: true, period: "OVERDUE" }, "24"],
  ["the reader's own of today", { isMine: true, period: "TODAY" }, "5"],
])("the filters leave %s", (_, change, numbers) => {
  const [shown] = shownCampaigns([brakes], { ...ALL, ...change }, TODAY);
  expect(shown?.machines?.map(({ number }) => number).join("")).toBe(numbers);
});

test("a campaign without machines left drops out, one that tells none stays", () => {
  const others = [brakes, campaign()];
  // The reader's inspections in brakes are due today or earlier, so none is upcoming and the
  // campaign drops out. The one with undefined machines cannot be judged and stays.
  expect(shownCampaigns(others, { ...ALL, isMine: true }, TODAY)).toEqual([campaign()]);
  // "Юг" and "ЮГ" fall together under one lower-case value, and machines without a branch get an
  // entry of their own.
  expect(machineBranches(brakes.machines ?? [])).toEqual([
    { value: "branch:юг", label: "ЮГ" },
    { value: "none", label: "Без филиала" },
  ]);
});

test("a machine under repair is fixed only once the repair is closed", () => {
  const stored = { result: { outcome: "FIXED", measurement: "2 мм" }, resultRevision: "7" } as const;
  // The stored outcome is FIXED, yet the repair is only ASSIGNED. The form therefore starts with
  // NEEDS_REPAIR, the one outcome allowed, and still keeps the measurement.
  const open = machine("1", { ...stored, repair: repair("ASSIGNED") });
  expect(allowedOutcomes(open)).toEqual(["NEEDS_REPAIR"]);
  expect(allowedOutcomes({ ...open, repair: repair("CLOSED") })).toEqual(["NEEDS_REPAIR", "FIXED"]);
  expect(resultForm(open).texts.get()).toEqual({ outcome: "NEEDS_REPAIR", measurement: "2 мм", note: "" });
  // An unsent input fills the form in place of the machine's own result, which is missing here.
  const input = { outcome: "OK", note: "Чисто", submissionId: "" } as const;
  expect(resultForm(machine("2"), { input }).texts.get()).toMatchObject({ outcome: "OK", note: "Чисто" });
});

test("what the server has taken shows at once, unless the list has moved on", () => {
  // The user saw a result without a measurement, while the list below holds an empty one. The two
  // must count as equal, or the sent result would not be shown.
  const sent = { input: { outcome: "OK", note: " Чисто", measurement: "" }, seen: needsRepair } as const;
  const after = (one: CampaignMachine) =>
    machineIn(withResult([campaign([one])], { ...sent, campaignId: "c", equipmentId: "1" }), "c", "1");
  const stored = { result: { ...needsRepair, measurement: "" }, resultRevision: "7" };
  expect(after(machine("1", stored))).toMatchObject({ result: { outcome: "OK" }, stage: "DONE" });
  // This result is not the one that was seen, so somebody else has written since and the machine
  // must come back unchanged.
  const colleagues = machine("1", { result: { outcome: "FIXED" }, resultRevision: "8" });
  expect(after(colleagues)).toEqual(colleagues);
});

/**
 * Array.from gives a plain string[]; the cast to a tuple gives each name a definite string.
 */
const [planned, unplanned, south, anna, boris] = Array.from({ length: 5 }, newUuid) as [
  string,
  string,
  string,
  string,
  string,
];
/**
 * Covers a machine with a plan, one without, and one of another branch, along with a person for
 * each side.
 */
const toPlan: ServiceCampaign = {
  ...campaign([
    machine("1", { id: planned, inspection: mine("2027-03-01") }),
    machine("2", { id: unplanned }),
    machine("3", { id: south, branch: "Юг" }),
  ]),
  inspectionAssignees: [
    { id: anna, name: "Анна" },
    { id: boris, name: "Борис", branch: "Юг" },
  ],
};

// The planned machine passes with a day alone; the unplanned one needs a person as well as a day.
// Adding both with toggled checks a text of two ids, and "1.3.2027" a day without leading zeros.
test.each<[string, Partial<typeof NEW_PLAN>, boolean]>([
  ["nothing", {}, false],
  ["a new day for a planned machine", { ids: planned, dueOn: "01.03.2027" }, true],
  ["a planned machine and nothing new", { ids: planned }, false],
  ["an unplanned machine without a day", { ids: unplanned, assigneeId: anna }, false],
  [
    "both for an unplanned one",
    { ids: toggled(planned, unplanned), assigneeId: anna, dueOn: "1.3.2027" },
    true,
  ],
  ["a day that does not exist", { ids: planned, assigneeId: anna, dueOn: "30.02.2026" }, false],
  ["somebody of another branch", { ids: planned, assigneeId: boris }, false],
  ["a machine of another branch", { ids: south, assigneeId: anna, dueOn: "01.03.2027" }, false],
])("a plan with %s", (_, typed, isSent) => {
  // No machine belongs to this branch, so planChoices must fall back to one that exists. It takes
  // the machines without a branch, which is why the southern machine and Борис are turned down.
  const offered = planChoices(toPlan, "branch:север");
  expect(planBody({ ...NEW_PLAN, ...typed }, offered) !== undefined).toBe(isSent);
});

test("a bulletin goes out without what was left blank, and not with a day that does not exist", () => {
  const typed = { ...NEW_BULLETIN, title: "Тормоза", brand: "Горан", model: " СГ-45 ", serialFrom: " " };
  const instructions = "Осмотрите трубки";
  // The model comes back trimmed, and the serial number of a single space counts as blank. toEqual
  // treats a key set to undefined like a missing one.
  expect(bulletinBody({ ...typed, instructions })).toEqual({
    title: "Тормоза",
    brand: "Горан",
    model: "СГ-45",
    instructions,
  });
  expect(bulletinBody({ ...typed, instructions, dueOn: "31.02.2026" })).toBeUndefined();
});

// The second row has numbers of 20 and 21 digits. Compared as text, "1…" would come before "9…"
// and the range would look reversed, so they must be compared by value.
test.each([
  ["100", "200", undefined],
  ["99999999999999999999", "100000000000000000000", undefined],
  ["200", "100", "Меньше первого номера"],
  ["100", "", "Укажите и последний номер"],
  ["", "100", "Укажите и первый номер"],
  ["100", "МГ-1", "До 24 цифр"],
  ["МГ-1", "100", "До 24 цифр"],
])("a bulletin for the numbers from %j to %j says: %s", (serialFrom, serialTo, error) => {
  const texts = { title: "Тормоза", brand: "Горан", instructions: "Осмотрите трубки" };
  const typed = { ...NEW_BULLETIN, ...texts, serialFrom, serialTo };
  // The same order as on the screen does not matter here: whichever of the two fields reports,
  // exactly one text is expected.
  expect(rangeError(typed) ?? serialError(serialFrom)).toBe(error);
  // Ties message and body together: a range with an error must not go out, and one without must.
  // The rows without an error name no model, so a full range is enough.
  expect(bulletinBody(typed) === undefined).toBe(!!error);
  // A wrong range is an error of its field and not something lacking, so the list of missing
  // fields stays empty in each row.
  expect(bulletinLacks(typed).some(Boolean)).toBe(false);
});
