import { expect, test } from "vitest";
import { emptyReport, firstFill, withWork } from "./typedReport";

const service = { id: "w1", name: "ТО-500", hours: 2.5, checklist: ["Масло", "Фильтр"] };

test("a new form begins with the planned works, a draft with its own text and today's checklist", () => {
  const request = { parts: [], workTypes: [service, { ...service, id: "w2", name: "Насос", checklist: [] }] };
  const filled = firstFill(request, null, ["Масло"]);
  const line = "Чек-лист: 1 из 2, не выполнено: Фильтр";
  expect([filled.report, filled.hours, filled.pickedWorks.length]).toEqual([
    `ТО-500 — 2,5 ч\nНасос — 2,5 ч\n${line}`,
    "5",
    2,
  ]);
  const draft = {
    savedAt: "",
    report: "Чек-лист: 0 из 2\nЗаменил масло",
    hours: "3",
    equipmentHours: "",
    signerName: "Ким",
    parts: [],
    pickedWorks: [],
    controlDraft: undefined,
  };
  expect(firstFill(request, draft, ["Масло"])).toEqual({
    ...emptyReport([]),
    report: `Заменил масло\n${line}`,
    hours: "3",
    signerName: "Ким",
  });
});

test("a work picked twice counts twice and is listed once", () => {
  const once = { ...emptyReport([]), ...withWork(emptyReport([]), service) };
  const twice = withWork({ ...once, hours: "2,5" }, service);
  expect(once.hours).toBe("2,5");
  expect([twice.hours, twice.report, twice.pickedWorks?.length]).toEqual([
    "5",
    "ТО-500 — 2,5 ч\nТО-500 — 2,5 ч",
    1,
  ]);
});
