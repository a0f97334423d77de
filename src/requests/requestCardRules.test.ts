/*
 * Pins down the texts on a request's card against a fixed clock, so that ages and deadlines don't
 * depend on when the tests run. The cases lay a few fields over one base request, and the expected
 * rows are compared in order, with the site first.
 */
import { expect, test } from "vitest";
import type { RequestListItem } from "@/model/requests/requestList";
import { cardDetails, cardWaits } from "./requestCardRules";

const now = new Date("2026-06-10T09:00:00Z");
const ago = (minutes: number) => new Date(now.getTime() - minutes * 60_000).toISOString();

/**
 * Assigned 50 minutes ago and not opened, so the first case needs no changes.
 */
const item = {
  status: "ASSIGNED",
  priority: "NORMAL",
  site: { name: "Карьер" },
  client: null,
  contractorName: null,
  assignedTo: { id: "1", fullName: "Гусев Андрей Павлович" },
  assignedAt: ago(50),
  assigneeSeenAt: null,
  plannedAt: null,
} as unknown as RequestListItem;

const site = { label: "Объект", value: "Карьер" };
/**
 * `late` is left out unless given, since the row of an opened request has none at all.
 */
const engineer = (value: string, late?: boolean) => ({
  label: "Инженер",
  value,
  ...(late !== undefined && { late }),
});

// Unopened for 50 minutes is late, for 30 it is not. A contractor hides the engineer, and a closed
// request shows no deadline though its planned time passed two hours ago.
test.each([
  ["unopened for long", {}, [engineer("Гусев А. П. · не открыл · 50 мин", true)]],
  ["just assigned", { assignedAt: ago(30) }, [engineer("Гусев А. П. · не открыл · 30 мин", false)]],
  ["opened", { assigneeSeenAt: ago(5) }, [engineer("Гусев А. П.")]],
  ["with a contractor", { contractorName: "ООО «Ковш»" }, [{ label: "Исполнитель", value: "ООО «Ковш»" }]],
  [
    "done, but late",
    { status: "COMPLETED_BY_ENGINEER", plannedAt: ago(120) },
    [engineer("Гусев А. П."), { label: "Срок", value: "Просрочена на 2 часа", late: true }],
  ],
  ["closed", { status: "CLOSED", plannedAt: ago(120) }, [engineer("Гусев А. П.")]],
  [
    "urgent, for a client",
    { assignedTo: null, client: { id: "2", name: "АО «Мост»" }, priority: "HIGH" },
    [
      { label: "Клиент", value: "АО «Мост»" },
      { label: "Приоритет", value: "Высокий", priority: "HIGH" },
    ],
  ],
] as [string, Partial<RequestListItem>, object[]][])("details of a request %s", (_, fields, expected) => {
  expect(cardDetails({ ...item, ...fields }, now, now)).toEqual([site, ...expected]);
});

test("only who watches over assignments reads about the engineer", () => {
  // Without the third argument there is no engineer row, although the request has an assignee.
  expect(cardDetails(item, now)).toEqual([site]);
});

test("what a request waits for", () => {
  const waiting = { kind: "ACT", side: "CUSTOMER", dueAt: "2026-06-11T09:00:00Z" } as const;
  const exchangeWaiting = { publishedAt: ago(125), offersUntil: "2026-06-11T09:00:00Z" };
  // The 125 minutes become 2 hours 5 minutes, and 09:00 UTC is shown as 12:00.
  expect(cardWaits({ ...item, waiting, exchangeWaiting }, now)).toEqual([
    "Ждём: Заказчик · приёмка работ до 11.06 12:00",
    "На бирже 2 ч 5 мин · отклики до 11.06.2026, 12:00",
  ]);
  expect(cardWaits({ ...item, waiting: { ...waiting, dueAt: null } }, now)).toEqual([
    "Ждём: Заказчик · приёмка работ",
  ]);
});
