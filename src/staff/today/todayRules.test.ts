/*
 * Checks the rules of the board without rendering and without a server: the time window of a
 * queue, the queries against the schema of the request list, the blocks for three kinds of user,
 * and the wording of orders and risks. The times are passed in, so the results do not depend on
 * when the tests run.
 */
import { expect, it } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import { listRequestsSchema } from "@/model/requests/requestQueries";
import { blocksFor, orderLines, QUEUES, riskLines } from "./todayRules";

it("asks for what is due from now to the phone's next midnight", () => {
  // Built in local time, as endOfDay does it, so the test holds in whatever zone it runs. The day
  // after has the number 32, which Date carries over into 1 January of the next year.
  const openedAt = new Date(2026, 11, 31, 15, 30);
  const query = QUEUES.find(({ key }) => key === "due-today")?.query(openedAt);
  expect(query?.plannedFrom).toBe(openedAt.toISOString());
  expect(query?.plannedTo).toBe(new Date(2027, 0, 1).toISOString());
  // A query that passes has no error, hence undefined. Comparing the issues instead of a flag
  // makes a failure print what the schema rejected.
  for (const queue of QUEUES)
    expect(listRequestsSchema.safeParse(queue.query(openedAt)).error?.issues).toBeUndefined();
});

it.each<[SessionUser["role"], SessionUser["companyMode"], string[]]>([
  ["DISPATCHER", "SERVICE_CENTER", ["risks", "parts", "absent", "absenceRequests"]],
  ["OWNER", "SOLO_ENGINEER", ["risks", "parts"]],
  ["ENGINEER", "SERVICE_CENTER", []],
])("%s of a %s gets %o above the queues", (role, companyMode, expected) => {
  const blocks = blocksFor({ role, companyMode } as SessionUser);
  expect(Object.entries(blocks).flatMap(([name, isShown]) => (isShown ? name : []))).toEqual(expected);
});

it("tells how long an order of parts has been on its way", () => {
  const order = {
    id: "1",
    quote: { id: "2", number: "ЗЦ-1" },
    request: null,
    supplier: "Гидросила",
    status: "PARTIAL",
    orderedAt: "2026-12-20T09:00:00Z",
    dueAt: "2026-12-22T09:00:00Z",
    overdue: true,
  } as const;
  // From 20 December 09:00 to 23 December 12:00 is three days and three hours, told as three days.
  expect(orderLines(order, new Date("2026-12-23T12:00:00Z"))).toEqual([
    "ЗЦ-1 · Гидросила",
    null,
    {
      text: "пришёл не весь · заказан 3 сут назад · срок 22.12.2026 — прошёл",
      kind: "caption",
      tone: "crit",
    },
  ]);
});

it("a repair at risk without a planned day shows the forecast alone", () => {
  const forecast = {
    expectedOn: "2026-12-30",
    blocker: null,
    nextParty: "SUPPLIER",
    nextStep: "Отгрузить",
  } as const;
  const risk = { id: "1", number: "", title: "", equipment: "", overdue: false, plannedOn: null, forecast };
  expect(riskLines(risk)).toEqual([
    { text: "Прогноз позже срока · 30.12.2026", tone: "warn" },
    null,
    { text: "Поставщик · Отгрузить", kind: "secondary" },
  ]);
});
