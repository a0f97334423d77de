/*
 * Pins the rules behind the operator's screens: what a machine's card says, when a shift or an
 * inspection can be handed in, and what a downtime, a repair check or a substitute allows next.
 * Each test passes hand-made records to plain functions and compares what they return, so nothing
 * is rendered or sent. Many records are cast from a few fields, so a rule that begins to read
 * another field needs it added here. Instants are written in UTC and their texts are expected
 * three hours later: 05:00Z reads 08:00.
 */
import { expect, test } from "vitest";
import type { CurrentShift } from "./currentShift";
import { documentsLine, inspectionLine, machineState } from "./home/machineRules";
import { inspectionOf, newInspection } from "./inspection/inspectionForm";
import { inspectionReportText } from "./inspection/inspectionRules";
import type { OperatorMachine, PendingRepairCheck, SubstitutionRow } from "./operatorRecords";
import { endReading, shiftSummary, signedEnd, unsignedEnd } from "./shift/shiftEndRules";
import { resumeMarks } from "./shiftMarks";
import { checkOutcome, scheduledText } from "./substitutions/repairCheckRules";
import { showsEvent } from "./substitutions/substitutionRules";

const repair = { requestId: "r", number: "1", status: "ASSIGNED", who: null, plannedAt: null } as const;
const pendingReport = { createdAt: "2026-10-20T05:00:00Z" };

// The rows fix the precedence. A downtime wins over a repair, a repair over a pending report, and
// a machine with none of them works. The pending report still shows in the first row, where a
// downtime runs and no repair exists yet.
test.each<[string, Partial<OperatorMachine>]>([
  ["Стоит 21 сутки · ждёт диспетчера парка", { downtime: { id: "d", days: 21 }, pendingReport }],
  ["Стоит 2 суток · назначен · Ли", { downtime: { id: "d", days: 2 }, repair: { ...repair, who: "Ли" } }],
  ["В ремонте: назначен · исполнителя ещё выбирают", { repair, pendingReport }],
  ["Сообщили о поломке 20.10.2026, 08:00 — ждёт диспетчера парка", { pendingReport }],
  ["Работает", {}],
])("%s", (text, machine) => {
  // Spread first, so that a row overrides only the fields it names and the rest stay null.
  const still = { downtime: null, repair: null, pendingReport: null };
  expect(machineState({ ...still, ...machine } as OperatorMachine).text).toBe(text);
});

test("an inspection counts on its own day, in the company's time zone", () => {
  const line = (now: string) =>
    inspectionLine({ inspectedAt: "2026-10-20T05:00:00Z" } as OperatorMachine, new Date(now));
  // 20:59Z is 23:59 on the 20th for the company; one minute later its calendar day is the 21st and
  // the line goes.
  expect(line("2026-10-20T20:59:00Z")?.text).toBe("Осмотр сегодня в 08:00 — отмечен");
  expect(line("2026-10-20T21:00:00Z")).toBeNull();
});

test("expired documents go before those that expire soon", () => {
  const line = (expired: number, soon: number) =>
    documentsLine({ id: "m", documents: { expired, soon } } as OperatorMachine);
  expect(line(1, 2)).toMatchObject({ text: "Документы: истёк срок — 1 · открыть", tone: "crit" });
  expect(line(0, 2)).toMatchObject({ text: "Документы: срок выходит — 2 · открыть", tone: "warn" });
  // Exactly false, which a list of lines can leave out, and not an empty text.
  expect(line(0, 0)).toBe(false);
});

/**
 * One start and seven segments make eight points. The two-point "M1 1 L1 1" below is refused as a
 * signature.
 */
const stroke = `M1 1${" L2 2".repeat(7)}`;
/**
 * Typed as people do: a space within the thousands, spaces around the words, and a volume of
 * nothing but a space, which has to come out as null.
 */
const typed = {
  hours: "1 010",
  workKind: " Отвал ",
  volume: " ",
  note: "",
  name: " Яшин ",
  position: "прораб",
};

test("a shift ends signed only with a whole signature", () => {
  const unsigned = { hoursEnd: 1010, workKind: "Отвал", volume: null, note: null, signature: null };
  expect(unsignedEnd(typed, 1000)).toEqual(unsigned);
  expect(signedEnd(typed, 1000, stroke)).toEqual({
    ...unsigned,
    signature: { signerName: "Яшин", signerPosition: "прораб", path: stroke },
  });
  // In turn: no signature, one too short, a name of two letters once trimmed, a reading 37 hours
  // above the start (1010 − 973), and no reading. The last two show that going unsigned does not
  // excuse the hours.
  const missing = [
    signedEnd(typed, 1000, null),
    signedEnd(typed, 1000, "M1 1 L1 1"),
    signedEnd({ ...typed, name: " Ли " }, 1000, stroke),
    unsignedEnd(typed, 973),
    unsignedEnd({ ...typed, hours: " " }, 1000),
  ];
  expect(missing).toEqual([null, null, null, null, null]);
});

test("the shift so far, with the downtime that runs", () => {
  const shift = {
    startedAt: "2026-10-20T05:00:00Z",
    hoursStart: 1000,
    downtime: { startedAt: "2026-10-20T07:00:00Z" },
    downtimeMinutes: 30,
  } as CurrentShift;
  const now = new Date("2026-10-20T07:10:00Z");
  // 05:00Z to 07:10Z is 2 h 10 min. The 30 minutes are downtimes already over, and the running one
  // adds 10, which gives 40.
  expect(shiftSummary(shift, now)).toBe("С 08:00 · 2 ч 10 мин · простои 40 мин · на начало 1000 мото·ч");
  expect(endReading(shift, " ", now)).toEqual({});
  // Five engine hours in a shift of 2 h 10 min, rounded up to 3, bring only a warning, whereas 37
  // are an error, and the error stands without the warning.
  expect(endReading(shift, "1005", now).warning).toMatch("Больше, чем идёт смена (3 ч)");
  expect(endReading(shift, "1037", now)).toMatchObject({ warning: undefined, error: expect.any(String) });
});

test("a second tap on the reason of a downtime does not end it", () => {
  const startedAt = "2026-10-20T07:00:00.000Z";
  const shift = { id: "shift", downtime: { startedAt } } as CurrentShift;
  const marks = (time: string) => resumeMarks(shift, new Date(`2026-10-20T${time}Z`));
  // 300 ms after the start counts as the same tap and yields no mark; two seconds after it the
  // downtime is resumed.
  expect(marks("07:00:00.300")).toEqual([]);
  expect(marks("07:00:02")).toMatchObject([{ kind: "resume", shiftId: "shift" }]);
});

test("an inspection goes once each remark says what is wrong", () => {
  const clean = newInspection();
  // Without a remark the answer that the machine stands is dropped, so machineDown stays false.
  expect(inspectionOf({ ...clean, down: "yes" })).toMatchObject({ hasRemarks: false, machineDown: false });
  // " ок " is only two letters once trimmed, too short for a remark, so the whole inspection is
  // held back although the other note is fine.
  const failed = { ...clean, PANEL: "fail", "PANEL-note": " ок ", LIGHTS: "fail", "LIGHTS-note": " Темно " };
  expect(inspectionOf(failed)).toBeNull();
  const { items = [] } = inspectionOf({ ...failed, "PANEL-note": "Лампа масла" }) ?? {};
  expect(items).toHaveLength(7);
  // Lights come before the panel although the panel failed first here: the text keeps the order of
  // the items and leaves out those that passed.
  expect(inspectionReportText(items)).toBe(
    "Осмотр перед сменой: Свет, звуковой сигнал, маячок — Темно; Приборы — Лампа масла",
  );
});

test("the answers after a repair allow either to confirm it or to report the fault again", () => {
  const check = { checklist: [{ id: "a" }, { id: "b" }] } as PendingRepairCheck;
  const allowed = (...of: Parameters<typeof checkOutcome>) => {
    const { mayConfirm, mayRepeat } = checkOutcome(...of);
    return [mayConfirm, mayRepeat];
  };
  expect(allowed({ ...check, checklist: undefined }, {})).toEqual([true, true]);
  // One answer of two decides nothing, even a failed one; both ways open only when the checklist
  // is complete.
  expect(allowed(check, { a: "fail" })).toEqual([false, false]);
  expect(allowed(check, { a: "pass", b: "pass" })).toEqual([true, false]);
  expect(allowed(check, { a: "pass", b: "fail" })).toEqual([false, true]);
  expect(scheduledText({ ...check, target: { available: false, targetHours: 1250 } })).toBe(
    "Контроль после ремонта назначен на 1250 моточасов.",
  );
});

// An event counts as confirmed when the row has moved past its phase. After RETURN the row may be
// gone altogether; after RECEIVE it has to ask for RETURN.
test.each([
  ["RECEIVE", "RECEIVE", false],
  ["RECEIVE", "RETURN", true],
  ["RETURN", "RETURN", false],
  ["RETURN", undefined, true],
  // Cancelled while the operator filled in the form.
  ["RECEIVE", undefined, false],
] as const)("a substitute's %s with %s left to do is confirmed: %s", (phase, action, is) => {
  // No action means that the row is missing from the list, not that its action is null.
  const rows = action ? [{ id: "s", action } as SubstitutionRow] : [];
  expect(showsEvent(rows, "s", phase)).toBe(is);
});
