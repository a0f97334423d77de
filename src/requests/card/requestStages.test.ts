/*
 * Checks the timeline of a request as readable lines, one for each stage. The helper shown turns
 * the stages from requestStages into a mark, a title, a time and a hint, and the tests vary
 * status, performer and viewer over one assigned request. Closed and cancelled requests are
 * checked apart, since neither has a current stage.
 */
import { expect, test } from "vitest";
import type { RequestStatus } from "@/model/requests/requestCodes";
import { requestStages } from "./requestStages";

type Request = Parameters<typeof requestStages>[0];

const assigned: Request = {
  status: "ASSIGNED",
  createdAt: "2026-06-01T06:00:00Z",
  assignedAt: "2026-06-01T07:00:00Z",
  acceptedAt: null,
  arrivedAt: null,
  completedAt: null,
  closedAt: null,
  cancelledAt: null,
  assignedTo: { id: "1", fullName: "  Орлов  Игорь викторович ", phone: null, isActive: true },
  contractor: null,
};
const contractor = { company: { name: "Техно" } } as Request["contractor"];

/** "✓" done, "→ what it waits for" current, "×" cancelled; a time where the stage has one. */
const shown = (request: Request, owner = false) =>
  requestStages(request, { owner }).map(({ title, at, hint, state }) => {
    const mark = { done: "✓", current: "→", todo: " ", cancelled: "×" }[state];
    // Missing times and hints drop out, but the mark of a stage to come is a space, which is
    // truthy and stays; joined with another space, such lines begin with two.
    return [mark, title, at?.slice(11, 16), hint].filter(Boolean).join(" ");
  });

test("a request shows what is done, what it waits for and what follows", () => {
  // The spare spaces go, the surname stays whole and each further name gives its first letter in
  // the case it was written, hence "И. в.". The hint on the third line belongs to the second
  // stage, the last one reached.
  expect(shown(assigned)).toEqual([
    "✓ Заявка создана 06:00",
    "✓ Инженер назначен 07:00",
    "→ Принята в работу Орлов И. в. · ждёт принятия",
    "  На объекте",
    "  Работы выполнены",
    "  Закрыта, акт сформирован",
  ]);
  // An owner without a contractor has no stage of assignment, so five lines are left instead of
  // six.
  expect(shown({ ...assigned, status: "DRAFT", assignedAt: null }, true)).toEqual([
    "✓ Заявка создана 06:00",
    "→ Работа начата Ждёт начала работ",
    "  На объекте",
    "  Работы выполнены",
    "  Закрыта, акт сформирован",
  ]);
});

test.each<[RequestStatus, Partial<Request>, boolean, string]>([
  ["DRAFT", {}, false, "Инженер назначен Ждёт назначения инженера"],
  ["ASSIGNED", { assignedTo: null }, false, "Принята в работу Ждёт принятия"],
  ["ASSIGNED", { contractor }, true, "Принята в работу Техно · назначает инженера"],
  ["IN_PROGRESS", {}, false, "На объекте Выезд на объект"],
  ["COMPLETED_BY_ENGINEER", {}, false, "Закрыта, акт сформирован Проверка диспетчером"],
  ["COMPLETED_BY_ENGINEER", {}, true, "Закрыта, акт сформирован Стоимость и закрытие"],
  [
    "COMPLETED_BY_ENGINEER",
    { contractor },
    false,
    "Работы приняты, акт исполнителя Проверка и приёмка по акту исполнителя",
  ],
])("in %s with %j the next stage reads so (owner: %s)", (status, change, owner, next) => {
  // The base request has no acceptedAt, yet IN_PROGRESS counts the acceptance as done: for a known
  // status its rank decides, not the times.
  const current = shown({ ...assigned, ...change, status }, owner).filter((line) => line.startsWith("→"));
  expect(current).toEqual([`→ ${next}`]);
});

test("a closed request waits for nothing, a cancelled one ends where it was", () => {
  const closed = requestStages({ ...assigned, status: "CLOSED" }, { owner: false });
  expect(closed.every(({ state, hint }) => state === "done" && hint === null)).toBe(true);
  // A cancelled request keeps just the stages that have a time, here two, and the cancellation
  // closes the list.
  expect(shown({ ...assigned, status: "CANCELLED", cancelledAt: "2026-06-01T09:00:00Z" })).toEqual([
    "✓ Заявка создана 06:00",
    "✓ Инженер назначен 07:00",
    "× Заявка отменена 09:00",
  ]);
});
