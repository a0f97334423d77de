/*
 * Pins down how homeRows sorts, groups and narrows requests for the two boards, and which it picks
 * to fetch ahead. The requests are bare objects with one-letter ids, and the rows are flattened to
 * strings, so each expectation reads like the screen from top to bottom.
 */
import { expect, test } from "vitest";
import type { RequestListItem } from "@/model/requests/requestList";
import { dispatcherRows, engineerRows, fetchedAhead, todaysRequests } from "./homeRows";

/**
 * Months count from 0, so this is noon on 10 June in local time. The helper below starts from
 * local parts as well, so "today" comes out the same in any time zone.
 */
const openedAt = new Date(2026, 5, 10, 12, 0);
const at = (day: number, hour: number) => new Date(2026, 5, day, hour).toISOString();

/**
 * The defaults make a plain request under way without a date; each case adds just the fields that
 * matter to it.
 */
const request = (id: string, fields: Partial<RequestListItem> = {}) =>
  ({ id, status: "IN_PROGRESS", priority: "NORMAL", plannedAt: null, ...fields }) as RequestListItem;

const texts = (rows: ReturnType<typeof engineerRows>) =>
  rows.map((row) => (row.kind === "heading" ? `${row.title} · ${row.count}` : `${row.kind} ${row.key}`));

const items = [
  request("a"),
  request("b", { status: "ASSIGNED", plannedAt: at(10, 18) }),
  request("c", { plannedAt: at(10, 16) }),
  request("d", { status: "COMPLETED_BY_ENGINEER", plannedAt: at(10, 15) }),
  request("e", { priority: "CRITICAL", plannedAt: at(12, 9) }),
  request("f", { status: "ASSIGNED", priority: "HIGH" }),
  request("g"),
];

test("an engineer sees new assignments by urgency, then the rest by its date", () => {
  // Both new assignments leave the dated groups, even "b", which is planned for today; "f" leads
  // by its HIGH priority. Today runs by hour, "d" at 15 before "c" at 16. The undated "a" and "g"
  // keep their given order.
  expect(texts(engineerRows(items, openedAt))).toEqual([
    "Новые назначения · 2",
    "incoming f",
    "incoming b",
    "Сегодня · 2",
    "request d",
    "request c",
    "Позже · 1",
    "request e",
    "Без срока · 2",
    "request a",
    "request g",
  ]);
  // Here "b" does belong to today, while "d" is left out because its engineer has completed it.
  expect(todaysRequests(items, openedAt).map(({ id }) => id)).toEqual(["c", "b"]);
});

test("a dispatcher sees everything by urgency; unopened assignments leave the quick filter aside", () => {
  const engineer = { id: "1", fullName: "Гусев Андрей" };
  // Only "h" counts as unopened: "i" has been seen, "j" names a contractor, and the assigned "b"
  // and "f" have no assignedTo.
  const all = [
    ...items,
    request("h", { status: "ASSIGNED", assignedTo: engineer, type: "REPAIR" }),
    request("i", { status: "ASSIGNED", assignedTo: engineer, assigneeSeenAt: at(9, 9), type: "BREAKDOWN" }),
    request("j", { status: "ASSIGNED", assignedTo: engineer, contractorName: "ООО «Ковш»" }),
  ];
  const shown = (chosen: Partial<Parameters<typeof dispatcherRows>[1]>) =>
    texts(dispatcherRows(all, { onlyUnseen: false, quick: null, exchange: null, ...chosen }, openedAt));
  // CRITICAL "e" and HIGH "f" lead, then the dated ones by hour, 15, 16 and 18, then those without
  // a date as given.
  expect(shown({})).toEqual(["Заявки · 10", ..."efdcbaghij".split("").map((id) => `request ${id}`)]);
  // "h" is a REPAIR and still shows, so the breakdown filter is ignored while onlyUnseen is on.
  expect(shown({ onlyUnseen: true, quick: "breakdown" })).toEqual(["Не открыли назначение · 1", "request h"]);
  expect(shown({ quick: "breakdown" })).toEqual(["Аварии · 1", "request i"]);
  expect(shown({ quick: "overdue" })).toEqual([]);
  // The exchange filter changes the heading alone; all 10 rows stay, since the narrowing belongs
  // to the query.
  expect(shown({ exchange: "listed" })[0]).toBe("На бирже · 10");
});

test("cards are fetched ahead for the first 15 requests with work to do", () => {
  // The completed request stands first on purpose: it must be skipped without using up one of the
  // 15 places, so ids 0 to 14 are expected out of 20.
  const many = [request("done", { status: "COMPLETED_BY_ENGINEER" })];
  for (let index = 0; index < 20; index++) many.push(request(String(index)));
  expect(fetchedAhead(many).map(({ id }) => id)).toEqual(
    Array.from({ length: 15 }, (_, index) => String(index)),
  );
});
