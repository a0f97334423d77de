/*
 * Plays submissions, links and warnings through against a made-up server. server() sets the
 * answers by method and path, and the list it returns shows which calls were made and in what
 * order, so the tests can check the result and the traffic behind it. Several cases turn on one
 * question: a call has failed, but was its work done all the same? What a later read of the
 * request or the message returns gives the answer.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { type ApiOptions, api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { tell } from "@/device/dialogs";
import type { PreviousPerformer } from "../intakes/repeatActions";
import { handledWarning } from "./handledMessage";
import { type NewRequestBody, newDraft } from "./newRequestRules";
import { loadPrefill } from "./prefill";
import { submitRequest } from "./submitRequest";

// vitest lifts these mocks above the imports, so the modules under test get the mocked api and
// tell although the calls stand lower.
vi.mock("@/core/api", () => ({ api: vi.fn() }));
vi.mock("@/device/dialogs", () => ({ tell: vi.fn() }));

/** Answers by method and path; what isn't named fails. */
function server(answers: Record<string, unknown>) {
  const calls: string[] = [];
  // A new server() within a test replaces the answers and starts a new list; the earlier list no
  // longer grows.
  vi.mocked(api).mockImplementation(async (path: string, { method = "GET", body }: ApiOptions = {}) => {
    const call = `${method} ${path}`;
    calls.push(method === "GET" || call === "POST /requests" ? call : `${call} ${JSON.stringify(body)}`);
    // Asked with `in`, so that an answer of null counts as success. A rejected promise as an
    // answer makes the call itself fail with its error.
    if (call in answers) return answers[call];
    throw new ApiError(404, { code: "NOT_FOUND", message: "Нет такого" });
  });
  return calls;
}
const told = () => vi.mocked(tell).mock.calls.map(([, text]) => text);
beforeEach(() => vi.clearAllMocks());

const draft = newDraft({ withClients: false });
/**
 * One part is in the catalogue and one is not: just "p" has an id to be planned by, so the
 * expected calls hold it alone.
 */
const template = {
  parts: [
    { partId: "p", name: "Фильтр", article: null, unit: "шт", quantity: 2 },
    { partId: null, name: "Рукав", article: null, unit: "шт", quantity: 1 },
  ],
} as (typeof draft)["template"];
const submission = { draft, body: {} as NewRequestBody, photos: [], city: "", key: "key", stock: true };
const MACHINE = "8a5e1f7c-3b0d-4c8e-9f21-5d6b7a8c9d01";
const SITE = "8a5e1f7c-3b0d-4c8e-9f21-5d6b7a8c9d02";
const created = { id: "r", status: "DRAFT", listing: null };

test("a request that was not created ends the submission", async () => {
  const calls = server({});
  await expect(submitRequest({ ...submission, draft: { ...draft, template } })).rejects.toThrow("Нет такого");
  expect(calls).toEqual(["POST /requests"]);
});

test("a created request stands, whatever fails after it", async () => {
  const calls = server({ "POST /requests": created });
  const intake = { id: "i", name: "Пётр" };
  // Everything after the creation fails here, yet the promise resolves: the request exists, so
  // each lost step becomes a note instead of an error.
  expect(await submitRequest({ ...submission, draft: { ...draft, template, intake } })).toEqual({
    request: created,
    failedPhotos: [],
    isOutdated: false,
    notes: [
      "Запчасти шаблона не добавились — добавьте их в карточке заявки",
      "Обращение не отмечено разобранным — отметьте его в «Обращениях»",
    ],
  });
  // Each failed step is followed by a read that could show it was done after all. The reads fail
  // too, so both steps count as undone.
  expect(calls).toEqual([
    "POST /requests",
    'PUT /requests/r/planned-parts {"parts":[{"partId":"p","warehouseId":null,"quantity":2}]}',
    "GET /requests/r",
    'POST /intakes/i/convert {"requestId":"r"}',
    "GET /intakes/i",
  ]);
});

const first = {
  ...created,
  updatedAt: "1",
  equipment: { id: MACHINE },
  site: { id: SITE },
  title: "Стучит",
  description: "Стучит",
  contactPhone: "+7 900 000-00-01",
};
/**
 * Same as `first` but for a space at the end and the way the phone is written. Neither counts as a
 * change, so nothing is sent to correct them.
 */
const body = {
  title: "Стучит",
  description: "Стучит ",
  equipmentId: MACHINE,
  siteId: SITE,
  contactPhone: "89000000001",
} as NewRequestBody;

test("a request made of an earlier try is brought up to what was typed since", async () => {
  const submit = (change: object) =>
    submitRequest({ ...submission, earlier: [{ ...body, title: "Стук" }], body: { ...body, ...change } });
  let calls = server({ "POST /requests": first });
  expect(await submit({})).toMatchObject({ isOutdated: false });
  expect(calls).toEqual(["POST /requests"]);

  server({ "POST /requests": first, "PATCH /requests/r": { ...first, equipment: { id: SITE } } });
  expect(await submit({ equipmentId: SITE })).toMatchObject({ isOutdated: false });
  // Taken, but without what was asked for.
  server({ "POST /requests": first, "PATCH /requests/r": first });
  expect(await submit({ equipmentId: SITE })).toMatchObject({ isOutdated: true });
  // The correction was refused, or only its answer was lost.
  calls = server({ "POST /requests": first, "GET /requests/r": first });
  // No PATCH is answered, so the request is read again. It still has the old machine, hence
  // outdated; in the last case the read shows the new one and the correction counts as made.
  expect(await submit({ equipmentId: SITE })).toMatchObject({ isOutdated: true });
  expect(calls.at(-1)).toBe("GET /requests/r");
  server({ "POST /requests": first, "GET /requests/r": { ...first, equipment: { id: SITE } } });
  expect(await submit({ equipmentId: SITE })).toMatchObject({ isOutdated: false });
});

const withTemplate = (id: string) => ({ workTypes: [{ id }] });

// Columns: the name, what the earlier try sent, what is sent now, how the server describes the
// created request, how it describes it after the correction, and the notes. Another template that
// shows up in that last answer needs no note; one that does not is told.
test.each<[string, object, object, object, object, string[]]>([
  [
    "work has begun",
    { start: true },
    { start: false },
    { status: "IN_PROGRESS" },
    { status: "IN_PROGRESS" },
    ["Она уже в работе: черновиком не сохранилась"],
  ],
  [
    "it is a draft",
    { start: false },
    { start: true },
    {},
    {},
    ["Она осталась черновиком — начните работу в её карточке"],
  ],
  ["another template is taken", {}, { workTypeIds: [SITE] }, {}, withTemplate(SITE), []],
  [
    "another template is not",
    { workTypeIds: [MACHINE] },
    { workTypeIds: [SITE] },
    withTemplate(MACHINE),
    withTemplate(MACHINE),
    ["Выбранный шаблон в неё не попал"],
  ],
  ["the template is put away", { workTypeIds: [SITE] }, {}, withTemplate(SITE), {}, []],
])("an earlier try tells what can't be corrected: %s", async (_case, before, last, made, now, notes) => {
  const calls = server({
    "POST /requests": { ...first, ...made },
    "PATCH /requests/r": { ...first, ...now },
  });
  const earlier = [{ ...body, ...before }];
  const result = await submitRequest({ ...submission, earlier, body: { ...body, ...last } });
  expect(result).toMatchObject({ notes, isOutdated: false });
  expect(calls).toHaveLength(2);
});

const PLAN = 'PUT /requests/r/planned-parts {"parts":[{"partId":"p","warehouseId":null,"quantity":2}]}';
const READ = "GET /requests/r";

// `taken` means the server accepts the parts, and `now` lists those the request has when read. A
// first try sends the parts at once and reads only after a failure. A repeated one reads first,
// since sending would replace what a colleague has reserved: it sends for an empty list, is
// content when "p" is there, and leaves anything else alone.
test.each<[string, { repeated?: true; taken?: true; now?: string[] }, string[], boolean]>([
  ["the first try", { taken: true }, [PLAN], true],
  ["only the answer to the parts is lost", { now: ["p"] }, [PLAN, READ], true],
  ["the parts are refused", { now: [] }, [PLAN, READ], false],
  ["a repeated try", { repeated: true, taken: true, now: [] }, [READ, PLAN], true],
  ["a colleague has reserved another part", { repeated: true, taken: true, now: ["q"] }, [READ], false],
  ["a colleague has reserved the same part", { repeated: true, taken: true, now: ["q", "p"] }, [READ], true],
  ["a repeated try whose request can't be read", { repeated: true, taken: true }, [READ], false],
])("a template's parts replace no others: %s", async (_case, { repeated, taken, now }, sent, isPlanned) => {
  // An empty `now` is still truthy and gives a request with no parts; leaving `now` out makes the
  // read fail.
  const calls = server({
    "POST /requests": created,
    ...(now && { [READ]: { ...created, parts: now.map((partId) => ({ partId })) } }),
    ...(taken && { "PUT /requests/r/planned-parts": null }),
  });
  const earlier = repeated && [submission.body];
  const { notes } = await submitRequest({ ...submission, draft: { ...draft, template }, earlier });
  expect(calls.slice(1)).toEqual(sent);
  expect(notes).toHaveLength(isPlanned ? 0 : 1);
});

test("what followed the request is not called undone when only its answer was lost", async () => {
  const intake = { id: "i", name: "Пётр" };
  for (const [status, count] of [
    ["CONVERTED", 0],
    ["DISMISSED", 0],
    ["NEW", 1],
  ] as const) {
    // The conversion has no answer here and fails, so the status that is read decides. CONVERTED
    // and DISMISSED both pass as handled, even when the request named is a colleague's.
    server({ "POST /requests": created, "GET /intakes/i": { status, request: { id: "a colleague's" } } });
    const { notes } = await submitRequest({ ...submission, draft: { ...draft, intake } });
    expect(notes).toHaveLength(count);
  }

  const company = { id: "c", name: "Ковш" } as PreviousPerformer;
  const engineer = { kind: "ENGINEER", id: "e", name: "Орлов" } as const;
  // Each kind leaves its own trace on the request that is read: an engineer in assignedTo,
  // EXTERNAL in agreement, COMPANY in the listing's target. For AGREEMENT a listing with another
  // target is enough, and without a listing the transfer counts as undone.
  for (const [performer, now, isDone] of [
    [engineer, { assignedTo: { id: "e" } }, true],
    [engineer, { assignedTo: { id: "other" } }, false],
    [{ ...company, kind: "EXTERNAL" }, { agreement: { id: "c" } }, true],
    [{ ...company, kind: "COMPANY" }, { listing: { target: { id: "c" } } }, true],
    [{ ...company, kind: "AGREEMENT" }, { listing: { target: { id: "other" } } }, true],
    [{ ...company, kind: "AGREEMENT" }, { listing: null }, false],
  ] as [PreviousPerformer, object, boolean][]) {
    server({ "POST /requests": created, "GET /requests/r": { ...created, ...now } });
    const returned = { ...draft, intake, repeatAction: "RETURN", performer } as const;
    const { notes } = await submitRequest({ ...submission, draft: returned });
    expect(notes).toHaveLength(isDone ? 0 : 1);
  }
});

test.each([
  ["nobody has handled it", { status: "NEW", request: null }, null],
  [
    "it is a request",
    { status: "CONVERTED", request: { id: "r", number: "KV-950" } },
    "По обращению уже создана заявка KV-950. Нажмите ещё раз, если нужна ещё одна",
  ],
  [
    "it was put away",
    { status: "DISMISSED", request: null },
    "Обращение уже разобрано. Нажмите ещё раз, если заявка всё же нужна",
  ],
])("before a request is made of a message: %s", async (_case, intake, warning) => {
  server({ "GET /intakes/i": intake });
  // The status alone decides whether there is a warning; a linked request just picks its wording.
  expect(await handledWarning("i")).toBe(warning);
});

test("a message that can't be read holds up its request only while there is no answer", async () => {
  server({});
  expect(await handledWarning("i")).toBeNull();
  server({ "GET /intakes/i": Promise.reject(new OfflineError()) });
  // Not as a lost answer: it would read as if a request had been sent.
  await expect(handledWarning("i")).rejects.toMatchObject({ status: 409 });
});

test("a repeated repair goes back to its performer while nobody else has the request", async () => {
  const returned = {
    ...draft,
    intake: { id: "i", name: "Пётр" },
    repeatAction: "RETURN",
    performer: { kind: "ENGINEER", id: "e", name: "Орлов" },
  } as const;
  let calls = server({ "POST /requests": created });
  const { notes } = await submitRequest({ ...submission, draft: returned });
  // The message is not converted by a call of its own: with a repeatAction, newRequestBody puts
  // its id into the body of the creation.
  expect(calls.slice(1)).toEqual(['POST /requests/r/assign {"engineerId":"e"}', "GET /requests/r"]);
  expect(notes).toEqual(["Передача прежнему исполнителю не выполнена. Нет такого"]);

  // An assigned or listed request already has somebody, so no transfer is tried and the creation
  // stays the only call.
  for (const taken of [{ status: "ASSIGNED" }, { listing: { id: "l" } }]) {
    calls = server({ "POST /requests": { ...created, ...taken } });
    await submitRequest({ ...submission, draft: returned });
    expect(calls).toEqual(["POST /requests"]);
  }
});

/**
 * The warranty ends far ahead because loadPrefill takes the real date in these tests.
 */
const machine = { id: "m", clientId: "c", engineHours: 10, warrantyUntil: "2100-01-01" };
const earlier = {
  id: "old",
  number: "KV-1",
  title: "Стук",
  description: "Справа",
  type: "BREAKDOWN",
  priority: "CRITICAL",
  equipment: { id: "m" },
  site: { id: "s" },
  contactName: "Панин",
  contactPhone: null,
  assignedTo: { id: "e", fullName: "Орлов" },
};
const message = {
  id: "i",
  status: "NEW",
  name: "Пётр",
  phone: "8 900",
  location: "Карьер",
  description: "Опять стучит",
  equipment: { id: "m" },
  previousRepair: { id: "old", number: "KV-1" },
  machineDown: true,
};
const known = {
  "GET /equipment/m": machine,
  "GET /clients/c": { id: "c" },
  "GET /requests/old": earlier,
  "GET /intakes/i": message,
};

test("a link fills the wizard in", async () => {
  server(known);
  const service = { withClients: true };
  expect(await loadPrefill({ maintenance: "m", repeat: "old" }, service)).toMatchObject({
    draft: {
      step: "equipment",
      client: { id: "c" },
      machine: { id: "m" },
      type: "MAINTENANCE",
      repeatOf: null,
    },
    typed: { problem: "Плановое ТО\nТО по регламенту." },
  });
  expect(await loadPrefill({ repeat: "old" }, service)).toMatchObject({
    draft: {
      type: "BREAKDOWN",
      priority: "HIGH",
      repeatOf: { number: "KV-1", siteId: "s" },
      defectSource: null,
    },
    typed: { problem: "Стук\nСправа", contactName: "Панин", contactPhone: "" },
  });
  expect(await loadPrefill({ repeat: "old", defect: "1" }, service)).toMatchObject({
    draft: { type: "REPAIR", defectSource: { id: "old", equipmentId: "m" }, warrantySource: null },
    typed: { problem: "" },
  });
  // Without a repeatAction the previous repair is left out of the draft and the text, and the
  // warranty alone makes the type WARRANTY.
  expect(await loadPrefill({ intake: "i" }, service)).toMatchObject({
    draft: {
      type: "WARRANTY",
      typeIsSet: false,
      machineDown: true,
      intake: { id: "i" },
      repeatAction: null,
      repeatOf: null,
    },
    typed: { problem: "Опять стучит\nГде: Карьер\nОбращение заказчика: Пётр, 8 900", contactName: "Пётр" },
  });
  expect(await loadPrefill({ intake: "i", repeatAction: "RETURN" }, service)).toMatchObject({
    draft: { type: "REPAIR", performer: { kind: "ENGINEER", id: "e" }, repeatOf: { siteId: "s" } },
    typed: { problem: expect.stringContaining("\nПредыдущий ремонт KV-1\n") },
  });
});

test("a machine whose client can't be read leads to the choice of the client", async () => {
  server({ ...known, "GET /equipment/m": { ...machine, clientId: null } });
  expect((await loadPrefill({ maintenance: "m" }, { withClients: true })).draft).toMatchObject({
    step: "client",
    machine: null,
    type: "MAINTENANCE",
  });
  expect((await loadPrefill({ maintenance: "m" }, { withClients: false })).draft.machine).toMatchObject({
    id: "m",
  });
});

test("what the server refuses leaves the wizard empty; what has had no answer is told", async () => {
  for (const link of [{ maintenance: "m" }, { intake: "i" }, { repeat: "old" }]) {
    server({});
    expect(await loadPrefill(link, { withClients: false })).toEqual({ draft, typed: {} });
    // Each of the three links needs both records, so either one without an answer must fail the
    // whole prefill.
    for (const path of ["GET /equipment/m", "GET /clients/c"]) {
      server({ ...known, [path]: Promise.reject(new OfflineError()) });
      await expect(loadPrefill(link, { withClients: true })).rejects.toThrow("Нет связи");
    }
  }
  // Of the nine loads above one is told: the refused repeat. Refused maintenance and intake stay
  // silent, and failures without an answer reach the caller as errors instead.
  expect(told()).toEqual(["Заявку для повтора открыть не удалось — заполните форму"]);
  server({ ...known, "GET /intakes/i": { ...message, status: "CONVERTED" } });
  expect(await loadPrefill({ intake: "i" }, { withClients: false })).toEqual({ draft, typed: {} });
});
