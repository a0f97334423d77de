/*
 * Checks the fleet's home without drawing it: which sections are chosen for a given view, and what
 * the tiles and lines say. Small base records are spread and changed, so each case shows just the
 * fields that matter to it.
 */
import { expect, test } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { FleetOverview, FleetPartsOrder, FleetStoppedMachine } from "./fleetRecords";
import { type FleetView, fleetSections } from "./fleetSections";
import { fleetTiles, partsOrderLines, siteMachineText, stoppedLines } from "./fleetTexts";

/**
 * A quiet fleet: everything works, nothing is pending, and optional lists such as `idle` are left
 * out.
 */
const overview: FleetOverview = {
  total: 40,
  working: 40,
  down: 0,
  downCostPerDay: 0,
  estimatesPending: 0,
  documents: { expired: 0, soon: 0 },
  stopped: [],
};
/**
 * The cast allows a record with only the fields that the texts read here.
 */
const machine = { id: "m", inventoryNumber: "БЛ-1", model: "СГ-45" } as Equipment;

// Each row gives a name, the change to the view, the sections that must be there and those that
// must not. A failed refresh keeps its overview, so the error and the tiles appear together; a
// failed first read has no tiles.
test.each<[string, Partial<FleetView>, string[], string[]]>([
  ["nothing read yet", { overviewState: "loading" }, ["loading"], ["tiles", "failed", "sites"]],
  ["a failed first read", { overviewState: "failed", machines: [machine] }, ["failed", "sites"], ["tiles"]],
  ["a failed refresh", { overview, overviewState: "failed" }, ["failed", "tiles"], ["idle", "stopped"]],
  ["no budget", { budget: { months: [], totals: { all: 0, maintenance: [], repairs: [] } } }, [], ["budget"]],
  ["complete data", { readiness: { percent: 100 } }, [], ["readiness"]],
  ["incomplete data", { readiness: { percent: 0 } }, ["readiness"], []],
])("the fleet's home with %s", (_with, change, present, absent) => {
  const user = { role: "DISPATCHER" } as SessionUser;
  const names: string[] = fleetSections({ user, overviewState: "loaded", machines: [], ...change });
  // Asks only that these names occur, so an empty list passes and other sections may be present.
  expect(names).toEqual(expect.arrayContaining(present));
  expect(names.filter((name) => absent.includes(name))).toEqual([]);
});

test("tiles say only what there is, in the colour of the worst", () => {
  // The second tile is about stopped machines: a cost of 500 a day must not colour it while none
  // stands.
  expect(fleetTiles({ ...overview, down: 0, downCostPerDay: 500 })[1]).toMatchObject({ tone: undefined });
  // The whole list is compared, so this also proves that zero estimates and zero documents give no
  // tile.
  expect(fleetTiles({ ...overview, down: 2 })).toEqual([
    { label: "В работе", value: "40 из 40" },
    { label: "Стоят", value: "2", tone: "warn" },
  ]);
  // The documents' tile comes third, after the two that are there even in a quiet fleet.
  const [, , documents] = fleetTiles({ ...overview, documents: { expired: 0, soon: 2 } });
  expect(documents).toEqual({
    label: "Документы",
    value: "2",
    tone: "warn",
    note: "истекли 0 · скоро 2",
  });
});

/**
 * Reduces styled lines to their text and leaves plain strings, and entries that are no line, as
 * they are.
 */
const text = (lines: ReturnType<typeof stoppedLines>) =>
  lines.map((line) => (line && typeof line === "object" ? line.text : line));

test("a machine that stands, and one that works until its repair", () => {
  const stopped = { ...machine, downtime: null, repair: null } as FleetStoppedMachine;
  // Without downtime the machine counts as working, though under repair.
  expect(text(stoppedLines(stopped))).toEqual(["БЛ-1 · СГ-45", "В ремонте, работает", "Заявки нет"]);
  const downtime = { days: 21, category: "PARTS", cost: 0 } as const;
  const repair = { requestId: "r", number: "BL-7", status: "IN_PROGRESS", who: null } as const;
  // The first line, with the machine's name, is cut off as already checked. 21 checks the singular
  // form after a number ending in 1.
  expect(text(stoppedLines({ ...stopped, downtime, repair })).slice(1)).toEqual([
    "Стоит 21 сутки · ждёт запчасть",
    "BL-7 · в работе",
  ]);
});

// A new date reads differently once the order is overdue, and then the original date follows. An
// order closed short says only that, even when it is overdue as well.
test.each<[Partial<FleetPartsOrder>, string]>([
  [{}, "Ждём запчасти"],
  [{ expectedBy: "2026-03-07" }, "Ждём запчасти · ожидаем к 07.03.2026"],
  [
    { overdue: true, expectedBy: "2026-03-07", originalExpectedBy: "2026-03-01" },
    "Поставка просрочена · уточнено на 07.03.2026 · первоначально 01.03.2026",
  ],
  [{ overdue: true, closedShort: true }, "Заказ закрыт с недопоставкой"],
])("an order %j", (change, expected) => {
  const order = { quoteNumber: "1", parts: [], overdue: false, closedShort: false } as unknown;
  // Only the first line is compared; the number and the parts are outside this test.
  expect(text(partsOrderLines({ ...(order as FleetPartsOrder), ...change }))[0]).toBe(expected);
});

test("a machine of a site's list names its drivers, its place and why it does not work", () => {
  // Without an overview there is no state to tell, and a machine with no `operators` at all says
  // that it has no driver.
  expect(siteMachineText(machine, undefined)).toEqual({ text: "БЛ-1 · СГ-45 · без машиниста", state: null });
  const driven = { ...machine, operators: [{ id: "o", fullName: "Медведев Тимур" }] };
  const idle = [{ id: "m", inventoryNumber: "БЛ-1", days: 3 }];
  // The idle entry is found by the machine's id, "m" in both records; of the driver's full name
  // only the first word is shown.
  expect(siteMachineText(driven, { ...overview, idle })).toEqual({
    text: "БЛ-1 · СГ-45 · Медведев",
    state: { kind: "idle", text: "без работы 3 рабочих дня" },
  });
});
