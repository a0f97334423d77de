/*
 * Checks how a stored code becomes a repeat action, and how an earlier repair becomes the POST
 * call that returns the new request to its performer. The table runs both steps in a row, from
 * repair to performer to path and body.
 */
import { expect, test } from "vitest";
import { previousRepairPerformer, repeatActionOf, repeatReturnOperation } from "./repeatActions";

test("only the three codes name a repeat action", () => {
  // "toString" guards against a lookup that would accept inherited object keys, and "return" shows
  // that case matters.
  expect(["RETURN", "WARRANTY", "return", "toString", 1, undefined].map(repeatActionOf)).toEqual([
    "RETURN",
    "WARRANTY",
    null,
    null,
    null,
    null,
  ]);
});

type Repair = Parameters<typeof previousRepairPerformer>[0];

const agreement = { id: "a", name: "Сервис", external: false };
const contractor = { company: { id: "c", name: "Ремонт", mode: "SERVICE_CENTER", phone: null } };
const assignedTo = { id: "e", fullName: "Орлов Игорь" };

// The rows follow the order of precedence. Lower-ranking performers stay filled in, so the first
// row fails if a contractor or an engineer is picked before the agreement.
test.each([
  [
    "an outside agreement",
    { agreement: { ...agreement, external: true }, contractor, assignedTo },
    "/requests/new/assign-external",
    { agreementId: "a" },
  ],
  ["an agreement", { agreement, contractor, assignedTo }, "/agreements/a/send", { requestId: "new" }],
  [
    "a company from the exchange",
    { agreement: null, contractor, assignedTo },
    "/requests/new/listing",
    { mode: "OFFERS", city: "Омск", targetCompanyId: "c" },
  ],
  [
    "an own engineer",
    { agreement: null, contractor: null, assignedTo },
    "/requests/new/assign",
    { engineerId: "e" },
  ],
])("the request goes back to %s", (_who, repair, path, body) => {
  // The fixtures hold just the fields these functions read, hence the cast.
  const performer = previousRepairPerformer(repair as unknown as Repair);
  // The padded city must come out as "Омск" in the listing body and be absent from the other
  // three.
  expect(performer && repeatReturnOperation("new", performer, " Омск ")).toEqual({ path, body });
});

test("a repair that nobody did has no performer", () => {
  expect(previousRepairPerformer({ agreement: null, contractor: null, assignedTo: null })).toBeNull();
});
