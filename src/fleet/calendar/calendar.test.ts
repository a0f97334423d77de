/*
 * Checks the calendar's texts, paths and week limits against two sample records. The cases spread
 * small changes over `entry` and `visit`, so what a case names is what it is about. The expected
 * times also fix the display zone: 06:00 UTC has to read as 09:00.
 */
import { expect, test } from "vitest";
import type { RichLine } from "@/ui/Lines";
import type { FleetCalendarEntry, FleetCalendarVisit } from "./calendarRecords";
import { calendarDays, entryLink, isInWeek, visitLink, visitRiskLink, weekText } from "./calendarTexts";

/**
 * Has no time, branch or machine id but waits for parts, so the unchanged entry exercises the
 * fallbacks.
 */
const entry: FleetCalendarEntry = {
  id: "1",
  date: "2026-04-01",
  time: "",
  kind: "REPAIR",
  equipment: "БЛ-1",
  number: "BL-7",
  branchName: null,
  waitingForParts: true,
  requestId: "r",
};
/**
 * Falls on 2026-04-05, the last day of the week that starts on 2026-03-30.
 */
const visit = {
  requestId: "r",
  number: "BL-7",
  equipment: "БЛ-1",
  date: "2026-04-05",
  startsAt: "2026-04-05T06:00:00Z",
  endsAt: "2026-04-05T07:00:00Z",
  permitWarnings: [],
} satisfies FleetCalendarVisit;

test("a week begins on any day", () => {
  expect(weekText("2026-03-30")).toBe("30.03.2026 — 05.04.2026");
  // The days on either side of both limits: the first and the seventh belong to the week, their
  // outer neighbours don't.
  expect(
    ["2026-03-29", "2026-03-30", "2026-04-05", "2026-04-06"].map((day) => isInWeek(day, "2026-03-30")),
  ).toEqual([false, true, true, false]);
  const week = { start: "2026-03-30", branches: [], entries: [entry], visits: [visit] };
  // Days without entries or visits are left out, so two of the seven remain.
  expect(calendarDays(week).map(({ day }) => day)).toEqual(["2026-04-01", "2026-04-05"]);
});

// A machine id outranks the request as target. The delivery still has `waitingForParts` set, yet
// its text must not mention it, and its path uses the entry's `id`.
test.each<[Partial<FleetCalendarEntry>, string, string, string]>([
  [{}, "Ремонт · БЛ-1 · BL-7", "/request/r", "Без филиала · ждём запчасти"],
  [
    { time: "09:00", fleetEquipmentId: "m" },
    "09:00 · Ремонт · БЛ-1 · BL-7",
    "/equipment/m",
    "Без филиала · ждём запчасти",
  ],
  [{ kind: "DELIVERY", branchName: "Юг" }, "Поставка · БЛ-1 · BL-7", "/part-quotes/1", "Юг"],
])("an entry %j", (change, text, to, below) => {
  const link = entryLink({ ...entry, ...change });
  expect([link.title, link.to, (link.of[0] as RichLine).text]).toEqual([text, to, below]);
});

test("a visit tells what it is for, and what stands in its way", () => {
  const again = { ...visit, followUpPurpose: "Доделать", followUpReply: "CONFIRMED" } as const;
  expect(visitLink(again).title).toBe("Повторный выезд · БЛ-1 · BL-7 · Доделать · Инженер подтвердил выезд");
  // `reported: false` selects the text with the person and deadline; the empty note of the risk
  // must leave no separator behind.
  const obstacle = { reported: false, assignee: "Иванов", dueAt: "2026-04-04T06:00:00Z" };
  const risk = { status: "BLOCKED", note: "", obstacle } as const;
  const texts = (visitRiskLink({ ...visit, risk }).of as RichLine[]).map(({ text }) => text);
  expect(texts).toEqual(["Есть препятствие для выезда", "Иванов · Устранить до 04.04.2026, 09:00"]);
});
