import { expect, test } from "vitest";
import { actionDoneMessage, contractorStage, primaryAction, statusHint } from "./stepRules";

test.each([
  ["an engineer", ["ACCEPT", "DECLINE"], {}, "ACCEPT: Принять в работу, immediate"],
  ["an engineer", ["ACCEPT", "START"], {}, "START: Начать работу, immediate"],
  ["an engineer", ["COMPLETE"], {}, "COMPLETE: Завершить работы, screen"],
  ["a dispatcher", ["ASSIGN", "CLOSE"], { dispatcher: true }, "CLOSE: Принять и закрыть, screen"],
  ["a dispatcher", ["ASSIGN"], { dispatcher: true }, "ASSIGN: Назначить инженера, screen"],
  ["a dispatcher", ["ASSIGN"], { dispatcher: true, reassign: true }, "ASSIGN: Переназначить, screen"],
  ["an owner", ["CLOSE", "ARRIVE"], { owner: true }, "ARRIVE: Прибыл на объект, immediate"],
  ["an owner", ["ACCEPT"], { owner: true }, null],
  ["anybody with a contractor", ["CLOSE"], { dispatcher: true, contracted: true }, null],
] as const)("%s who may %j is offered one step", (_, allowed, options, expected) => {
  const step = primaryAction(allowed, options);
  expect(step && `${step.code}: ${step.label}, ${step.kind}`).toBe(expected);
});

test.each([
  ["DRAFT", {}, null],
  ["ASSIGNED", { owner: true }, "Примите заявку, чтобы диспетчер увидел, что вы выехали"],
  ["ASSIGNED", { dispatcher: true }, "Ждём, когда инженер примет заявку"],
  ["CLOSED", { dispatcher: true }, "Заявка закрыта и принята"],
  ["CLOSED", { owner: true }, "Заявка закрыта, акт можно отправить клиенту"],
  ["ON_OBJECT", { dispatcher: true, contracted: "working" }, "Работы ведёт исполнитель с биржи"],
] as const)("the hint for %s to %o", (status, options, expected) => {
  expect(statusHint(status, options)).toBe(expected);
});

test("the contractor's works are accepted after his act", () => {
  const contractor = (act: object | null) => ({ request: { act } }) as never;
  const status = "COMPLETED_BY_ENGINEER";
  expect(contractorStage({ contractor: contractor(null), status: "CLOSED" })).toBe("working");
  expect(contractorStage({ contractor: contractor(null), status })).toBe("review");
  expect(contractorStage({ contractor: contractor({}), status })).toBe("accept");
});

test("a step without a message of its own is just done", () => {
  expect(actionDoneMessage("ACCEPT", "KV-1")).toBe("Заявка KV-1 принята в работу");
  expect(actionDoneMessage("DECLINE", "KV-1")).toBe("Готово");
});
