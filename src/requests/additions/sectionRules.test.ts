/*
 * Checks the rules behind the section of additions: what each viewer may do, how typed prices are
 * sent, when a shown sum is out of date, and what is said about steps still on the phone. The
 * fixtures follow one addition from unpriced to priced to sent. Most tests build a view of the
 * request for a user first and hand it to the function under test, as the section's rules take
 * their permissions from that view.
 */
import { expect, test } from "vitest";
import type { Addition, AdditionTerms } from "@/model/requests/additions";
import type { QueuedAction } from "@/sync/queuedAction";
import type { OwnStep } from "../steps/ownItems";
import {
  additionActions,
  additionsView,
  additionTexts,
  isPricedAnew,
  pricesBody,
  pricesLack,
  queuedAdditions,
  waitingSignature,
} from "./sectionRules";

const terms = { laborRate: 2500, vatRate: 22, customerInKalvor: true, signLimit: 50_000 } as AdditionTerms;
/**
 * The base of the other fixtures: `priced` adds a total to it and `sent` adds a time of sending to
 * that. It has no id, so tests that match signatures to additions must give one.
 */
const pending = {
  seq: 1,
  reason: "Течёт рукав",
  lines: [{ kind: "WORK", name: "Замена", hours: 2, rate: null, total: null }],
  status: "PENDING",
  total: null,
  priced: false,
  sentAt: null,
  sendRequested: false,
} as unknown as Addition;
const priced = { ...pending, priced: true, total: 6100 };
const sent = { ...priced, sentAt: "2026-06-10T12:00:00Z" };

const engineer = { role: "ENGINEER", companyMode: "SERVICE_CENTER" } as const;
const dispatcher = { role: "DISPATCHER", companyMode: "SERVICE_CENTER" } as const;
const fleet = { role: "MANAGER", companyMode: "FLEET_OWNER" } as const;

/**
 * `change` overrides the defaults of a request being worked on. The view holds `pending` whatever
 * addition a test passes to additionActions; the list matters to the view only for being
 * non-empty, without which nobody may decide.
 */
const view = (user: Parameters<typeof additionsView>[1], change: object = {}, steps: QueuedAction[] = []) =>
  additionsView(
    { status: "ON_OBJECT", source: null, additions: [pending], additionTerms: terms, ...change },
    user,
    steps,
  );
/**
 * Terms mark the company that does the works, so null terms make the viewer the customer.
 */
const customer = { additionTerms: null };

// An engineer may send an unpriced addition because he cannot price it; a dispatcher has to price
// it first. Signing needs no total, but 50 000.01 is over the limit of 50 000 and loses "sign". An
// approved addition without prices can still be priced until the request is closed.
test.each([
  ["an engineer, unpriced", pending, view(engineer), ["send", "sign", "withdraw"]],
  ["a dispatcher, unpriced", pending, view(dispatcher), ["price", "sign", "withdraw"]],
  ["a dispatcher, priced", priced, view(dispatcher), ["price", "send", "sign", "withdraw"]],
  [
    "a dispatcher, above the limit",
    { ...priced, total: 50_000.01 },
    view(dispatcher),
    ["price", "send", "withdraw"],
  ],
  [
    "an engineer, asked to be sent",
    { ...pending, sendRequested: true },
    view(engineer),
    ["sign", "withdraw"],
  ],
  ["a dispatcher, sent", sent, view(dispatcher), ["sign", "withdraw"]],
  ["a dispatcher, signed unpriced", { ...pending, status: "APPROVED" as const }, view(dispatcher), ["price"]],
  [
    "a dispatcher, signed unpriced and closed",
    { ...pending, status: "APPROVED" as const },
    view(dispatcher, { status: "CLOSED" }),
    [],
  ],
  [
    "a dispatcher, approved to be installed",
    { ...priced, status: "APPROVED" as const, requiresInstallationApproval: true },
    view(dispatcher),
    ["permitInstallation"],
  ],
  ["the customer, not sent yet", priced, view(fleet, customer), []],
  ["the customer, sent", sent, view(fleet, customer), ["decide"]],
  ["the customer's engineer", sent, view({ ...fleet, role: "ENGINEER" }, customer), []],
])("%s: what may be done", (_who, addition, seen, expected) => {
  const actions = Object.entries(additionActions(addition, seen));
  // Keeps the names whose flag is true and sorts them, so the expected lists must be in
  // alphabetical order.
  expect(actions.flatMap(([name, may]) => (may ? [name] : [])).sort()).toEqual(expected);
});

test("nothing is composed behind the report, which waits on the phone; a refused one does not count", () => {
  const composes = (status: QueuedAction["status"]) =>
    view(engineer, {}, [{ code: "COMPLETE", status } as QueuedAction]).mayCompose;
  // A queued COMPLETE that is pending or being sent already ends the work for this view, and with
  // a null source nothing can be agreed afterwards either. A failed one leaves the request
  // ON_OBJECT.
  expect([composes("pending"), composes("sending"), composes("failed")]).toEqual([false, false, true]);
});

test("the prices go out as plain numbers", () => {
  // The space is dropped and the comma becomes a point, but the value stays a string: the server
  // does the parsing. A field of spaces alone counts as missing and holds back the whole body.
  expect(pricesBody(pending, { 0: "1 200,50" })).toEqual({ lines: [{ rate: "1200.50" }] });
  expect(pricesBody(pending, { 0: " " })).toBeNull();
  expect(pricesLack(pending, { 0: " " })).toEqual(["ставка"]);
});

// Only a current total can make the answer true; then a different status, time of sending or total
// is enough. The addition signed without prices has changed its status, yet its total is null, so
// there is no sum to overlook.
test.each<[name: string, shown: Addition, now: Addition | undefined, expected: boolean]>([
  ["as it was", priced, priced, false],
  ["signed for its sum", priced, { ...priced, status: "APPROVED" }, true],
  ["sent to the customer", priced, sent, true],
  ["priced by a colleague", pending, priced, true],
  ["priced anew by a colleague", priced, { ...priced, total: 7320 }, true],
  ["signed without prices", pending, { ...pending, status: "APPROVED" }, false],
  ["gone", priced, undefined, false],
])(
  "prices typed over an addition would change a sum that nobody here has seen: %s",
  (_, shown, now, expected) => {
    expect(isPricedAnew(shown, now)).toBe(expected);
  },
);

test("an addition tells who agreed, and the phone what it still holds", () => {
  // Picks the text of the first secondary line, the one that carries the status and the decision;
  // the heading and the captions have other kinds.
  const said = (change: Partial<Addition>) =>
    additionTexts({ ...priced, ...change }, view(engineer)).flatMap((line) =>
      typeof line === "object" && line?.kind === "secondary" ? [line.text] : [],
    )[0];
  expect(said({ status: "APPROVED", approvedVia: "APP", decidedBy: "Соколова" })).toBe(
    "Согласовано — Соколова в КАЛВОР",
  );
  expect(said({ status: "REJECTED", rejectReason: "Дорого" })).toBe("Заказчик отказался: Дорого");
  const steps = [
    { code: "ADDITION", status: "waiting" },
    { code: "ADDITION_SIGN", status: "failed", error: "Уже решено", body: { additionId: "a1" } },
    { code: "ADDITION_SIGN", status: "waiting", body: { additionId: "a2" } },
    { code: "ARRIVE", status: "waiting" },
  ] as unknown as QueuedAction[];
  const own = steps.map((step): OwnStep => ({ ...step, waitsFor: "network" }));
  const [refused, waiting] = [
    { ...priced, id: "a1" },
    { ...priced, id: "a2" },
  ];
  // Of four steps two lines are left. The signature for a2 is told by its own addition, and ARRIVE
  // has no text here and gives null, which the filter drops. The refused signature for a1 stays,
  // since waitingSignature passes over failed steps.
  expect(queuedAdditions(own, [refused, waiting]).filter(Boolean)).toMatchObject([
    { text: "Дополнение — ждёт связи, уйдёт само" },
    { text: "Подпись к дополнению не принята: Уже решено" },
  ]);
  expect(waitingSignature(own, refused)).toBeUndefined();
  // A waiting signature takes the place of the status line, so the addition does not read as
  // merely pending.
  expect(additionTexts(waiting, view(engineer), waitingSignature(own, waiting))).toContainEqual(
    expect.objectContaining({ text: "Подпись к дополнению — ждёт связи, уйдёт само" }),
  );
});
