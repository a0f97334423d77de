/*
 * Checks how a repeat action is read from a link, who did the earlier repair and which call hands
 * the work back to them.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { previousRepairPerformer, repeatActionOf, repeatReturnOperation } from "./repeatActions";

test("a link names an action by its exact code", () => {
  // "toString" is in the list because a plain object lookup would find it on the prototype; it has
  // to give null like any other unknown value.
  expect(["RETURN", "return", "toString", 1, undefined].map(repeatActionOf)).toEqual([
    "RETURN",
    null,
    null,
    null,
    null,
  ]);
});

test("the work goes back to whoever did it: an agreement's contractor, a company, an engineer", () => {
  const request = {
    agreement: { id: "a", name: "Ремсервис", external: true },
    contractor: { company: { id: "c", name: "Ковш" } },
    assignedTo: { id: "e", fullName: "Орлов Илья" },
  } as unknown as RequestDetail;
  // The request names all three performers, and each row takes away the one that won before, so
  // the rows show the order of precedence. The external flag alone turns EXTERNAL into AGREEMENT.
  const performers = [
    request,
    { ...request, agreement: { ...request.agreement!, external: false } },
    { ...request, agreement: null },
    { ...request, agreement: null, contractor: null },
  ].map((done) => previousRepairPerformer(done)!);
  expect(performers.map(({ kind, name }) => `${kind} ${name}`)).toEqual([
    "EXTERNAL Ремсервис",
    "AGREEMENT Ремсервис",
    "COMPANY Ковш",
    "ENGINEER Орлов Илья",
  ]);
  // The city is used for a company only, and is trimmed there.
  expect(performers.map((performer) => repeatReturnOperation("r", performer, " Тверь "))).toEqual([
    { path: "/requests/r/assign-external", body: { agreementId: "a" } },
    { path: "/agreements/a/send", body: { requestId: "r" } },
    { path: "/requests/r/listing", body: { mode: "OFFERS", city: "Тверь", targetCompanyId: "c" } },
    { path: "/requests/r/assign", body: { engineerId: "e" } },
  ]);
  expect(previousRepairPerformer({ agreement: null, contractor: null, assignedTo: null })).toBeNull();
});
