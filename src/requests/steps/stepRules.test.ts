/*
 * Checks the pure rules that choose the one step a card offers, the hint shown with it and the
 * message after it. The tables vary the allowed transitions, the viewer's role and the contractor,
 * and compare the resulting texts.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { TransitionCode } from "@/model/requests/transitions";
import { actionDoneMessage, primaryAction, statusHint } from "./stepRules";

// The order of candidates for the role decides, not the order of the allowed list: a dispatcher
// with ASSIGN and CLOSE gets CLOSE. An owner has no ACCEPT among his candidates, so that row gives
// null.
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

/**
 * A contractor without an act yet: completed works are then at the review stage.
 */
const theirs = { request: { act: null } };

// A contractor's stage outranks the viewer's own step, except once the status is terminal, as in
// the CANCELLED row. ASSIGNED with ASSIGN falls back to the standing text, because no request to
// the user is worded for ASSIGN outside a draft.
test.each<[RequestDetail["status"], TransitionCode[], object, string | null, object?]>([
  ["DRAFT", [], {}, null],
  ["DRAFT", [], { dispatcher: true }, null],
  ["DRAFT", ["ASSIGN"], { dispatcher: true }, "Назначьте инженера — он получит уведомление"],
  ["ASSIGNED", ["ACCEPT"], {}, "Примите заявку, чтобы диспетчер увидел, что вы выехали"],
  ["ASSIGNED", [], { owner: true }, "Ждём, когда инженер примет заявку"],
  ["ASSIGNED", ["ASSIGN"], { dispatcher: true }, "Ждём, когда инженер примет заявку"],
  ["COMPLETED_BY_ENGINEER", [], {}, "Работы отправлены диспетчеру на проверку"],
  ["COMPLETED_BY_ENGINEER", [], { owner: true }, null],
  ["CLOSED", [], { dispatcher: true }, "Заявка закрыта и принята"],
  ["CLOSED", [], { owner: true }, "Заявка закрыта, акт можно отправить клиенту"],
  ["ON_OBJECT", [], { dispatcher: true }, "Работы ведёт исполнитель с биржи", theirs],
  ["CANCELLED", [], { dispatcher: true }, "Заявка отменена", theirs],
  ["COMPLETED_BY_ENGINEER", [], {}, "Исполнитель сдал работы", theirs],
])("the hint for %s with %j to %o", (status, availableTransitions, viewer, hint, contractor) => {
  const request = { status, availableTransitions, contractor: contractor ?? null } as RequestDetail;
  expect(statusHint(request, viewer)).toBe(hint);
});

test("works that can't be closed yet are only checked", () => {
  const request = { status: "COMPLETED_BY_ENGINEER", availableTransitions: ["CLOSE"], contractor: null };
  // Both hints begin with the same advice to check; mayNotClose only cuts off the part about
  // accepting.
  const hint = (mayNotClose: boolean) => statusHint(request as never, { dispatcher: true, mayNotClose });
  expect(hint(true)).toMatch(/«Вернуть на доработку»$/);
  expect(hint(false)).toMatch(/«Принять и закрыть», акт сформируется сам$/);
});

test("a contractor from outside the platform is no engineer", () => {
  // With no contractor field there is no exchange stage, so the hint falls through to the
  // standings worded for an outside contractor.
  const request = { status: "ASSIGNED", availableTransitions: ["ASSIGN"], agreement: { external: true } };
  expect(statusHint(request as never, { dispatcher: true })).toBe("Ждём, когда подрядчик примет заявку");
});

test("the contractor's works are accepted after his act", () => {
  // Only the presence of an act counts, so an empty object moves the stage from review to accept.
  // The matched endings also need RETURN and CLOSE respectively among the allowed transitions.
  const hint = (act: object | null, ...availableTransitions: TransitionCode[]) =>
    statusHint(
      { status: "COMPLETED_BY_ENGINEER", availableTransitions, contractor: { request: { act } } as never },
      { dispatcher: true },
    );
  expect(hint(null, "RETURN")).toMatch(/принять можно после его акта$/);
  expect(hint({}, "CLOSE")).toMatch(/примите работы$/);
});

test("a step without a message of its own is just done", () => {
  expect(actionDoneMessage("ACCEPT", "KV-1")).toBe("Заявка KV-1 принята в работу");
  // DECLINE has no case of its own and reaches the default, which leaves the number out.
  expect(actionDoneMessage("DECLINE", "KV-1")).toBe("Готово");
});
