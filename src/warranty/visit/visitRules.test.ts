/*
 * Checks the texts and rules of a visit, and the bodies built from typed input, against one sample
 * visit that each test varies by spreading changes over it. Nothing is rendered or sent, and the
 * clock is passed in as a date. The expected texts show local time three hours ahead of UTC, so
 * 07:00Z reads as 10:00.
 */
import { expect, test } from "vitest";
import type { WarrantyVisitMove } from "@/model/warranty/visitBodies";
import type { WarrantyVisit } from "../warrantyVisit";
import {
  approval,
  assessment,
  CREW,
  claimRefusal,
  crewGrant,
  moveRefusal,
  moveStep,
  proposalBody,
} from "./visitForms";
import {
  deadlineLine,
  fleetGroups,
  moveLines,
  reportLines,
  stepShows,
  type VisitView,
  visitLines,
} from "./visitRules";

/**
 * Holds a part of the fields, hence the cast. The others are undefined and act as "no": not
 * withdrawn, not decided, no claim sent, no crew requested.
 */
const visit = {
  requestNumber: "KV-7",
  progress: "Ждёт согласования",
  startsAt: "2027-03-04T07:00:00Z",
  fleet: "",
  service: "Ковш",
  machine: "Э-14",
  work: "Замена насоса",
  awaiting: ["FLEET", "FACTORY"],
  responseDueAt: "2027-03-02T07:00:00Z",
} as unknown as WarrantyVisit;
const before = new Date("2027-03-01T07:00:00Z");
/**
 * Exactly the start of the visit, which pins down that the fleet's time is over at that very
 * moment and not just after it.
 */
const after = new Date("2027-03-04T07:00:00Z");

/**
 * Reduces lines to what can be read: null, false and empty texts drop out, and styled lines give
 * their text.
 */
const texts = (lines: ReturnType<typeof visitLines>) =>
  lines.flatMap((line) => (!line ? [] : typeof line === "string" ? line : line.text || []));

// Each row gives the changes, the viewer, the clock and one line that must be among the results.
// Several rows fix which fact wins: a decision over an elapsed time, a withdrawal over an
// approval, and an unsent claim over the factory's decision.
test.each<[Partial<WarrantyVisit>, VisitView, Date, string]>([
  [{}, "fleet", before, "Парк — ожидает ответа"],
  [{}, "service", before, "Парк — подтверждение не получено"],
  [{}, "service", after, "Парк — срок ответа истёк"],
  [{ fleetDecision: "DECLINE", fleetNote: "Смена" }, "fleet", after, "Парк — отклонено · Смена"],
  [{ withdrawnAt: "x", fleetDecision: "APPROVE" }, "fleet", after, "Парк — предложение отозвано"],
  [{ factoryDecision: "APPROVE" }, "factory", before, "Завод — рекламация ещё не направлена"],
  [{ factoryDecision: "APPROVE", claimStatus: "ACCEPTED" }, "factory", before, "Завод — согласовано"],
  [
    { crewRequested: true, fleetCrewAllowed: true },
    "fleet",
    before,
    "Внешняя бригада · парк: разрешил · завод: разрешения нет",
  ],
])("a visit with %j, to the %s", (change, view, now, line) => {
  expect(texts(visitLines({ ...visit, ...change }, view, now))).toContain(line);
});

test("a deadline names who is awaited, and is none without them", () => {
  // Being overdue is taken from the visit's own flag; no clock is passed in.
  expect(deadlineLine({ ...visit, overdue: true })).toMatchObject({
    text: "Просрочено 02.03.2027, 10:00 · ждём парк, завод",
    tone: "crit",
  });
  expect(deadlineLine({ ...visit, awaiting: [] })).toBeNull();
});

test("a move says what each party has answered", () => {
  const at = visit.startsAt;
  const lines = moveLines({
    startsAt: "2027-03-05T07:00:00Z",
    previousStartsAt: at,
    proposedAt: at,
    note: "Нет крана",
    status: "PENDING",
    crewCopyId: null,
    decisions: { FLEET: { decision: "APPROVE", at, note: "" } },
  });
  // The factory has not answered and gets no line, and the fleet's empty note leaves no trailing
  // separator.
  expect(texts(lines)).toEqual([
    "Перенос · Ждёт согласования",
    "Прежняя дата 04.03.2027, 10:00 · предложено 05.03.2027, 10:00",
    "Нет крана",
    "парк · согласовано",
  ]);
});

test("a returned report that is gone leaves the remark", () => {
  const returned = { ...visit, report: null, returnNote: "Нет фото" };
  // Without a report there is neither body nor hours, so the heading and the remark are all that
  // remains.
  expect(texts(reportLines(returned))).toEqual(["Отчёт бригады на проверке", "Замечание сервиса · Нет фото"]);
});

test("a fleet's groups stand only while they hold something", () => {
  expect(fleetGroups([visit]).map(({ title }) => title)).toEqual(["Ждут ответа парка"]);
});

test("what goes out for what is typed", () => {
  const typed = { startsAt: "04.03.2027", work: " Замена насоса ", crew: CREW.no };
  // A date typed without a time is taken as 18:00 local, which is 15:00Z.
  const evening = "2027-03-04T15:00:00.000Z";
  expect(proposalBody(typed)).toEqual({ startsAt: evening, work: "Замена насоса", crewRequested: false });
  expect(proposalBody({ ...typed, startsAt: "" })).toBeNull();
  expect(moveStep({ startsAt: "04.03.2027", note: "Кран" })).toBeNull();
  expect(moveStep({ startsAt: "04.03.2027", note: "Нет крана" })).toMatchObject({ startsAt: evening });
  expect(moveRefusal({ note: "рано " })).toBeNull();
  const answer = { crew: CREW.yes, note: "" };
  // The same ticked "Да" allows a crew in an approval, but a grant sends false, as its action says
  // it already.
  expect([approval(answer), crewGrant(answer)].map(({ allowCrew }) => allowCrew)).toEqual([true, false]);
  expect(assessment({ text: " " })?.text).toBe("Рекламация принята для оценки на выезде.");
  // Six letters are under the minimum of ten for accepting and rejecting alike.
  expect([assessment({ text: "осмотр" }), claimRefusal({ text: "осмотр" })]).toEqual([null, null]);
});

test("a step that repeats an earlier one shows only once it is taken", () => {
  const startsAt = "2027-03-05T07:00:00Z";
  // The two moves differ in status alone, so nothing but the status can tell a new proposal from
  // the withdrawn one with the same time and note.
  const moved = (status: WarrantyVisitMove["status"]): WarrantyVisit => ({
    ...visit,
    move: {
      startsAt,
      previousStartsAt: "",
      proposedAt: "",
      note: "Нет крана",
      status,
      crewCopyId: null,
      decisions: {},
    },
  });
  const move = { action: "MOVE", startsAt, note: "Нет крана" } as const;
  expect([moved("WITHDRAWN"), moved("PENDING")].map((now) => stepShows(now, move))).toEqual([false, true]);
  // The trailing space checks that the typed note is trimmed before it is compared with the stored
  // one.
  const giveBack = { action: "RETURN_REPORT", reportVersion: startsAt, note: "Нет фото " } as const;
  const returned = { ...visit, returnNote: "Нет фото" };
  // The remark matches in both cases. While the report can still be returned, that remark is from
  // an earlier return, so the first result is false.
  const shown = [true, false].map((canReturnReport) => stepShows({ ...returned, canReturnReport }, giveBack));
  expect(shown).toEqual([false, true]);
});
