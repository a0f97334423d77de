/*
 * Checks the rules behind the warranty, journey and visit window forms without rendering anything:
 * typed texts against the bodies they give, and records against the lines, titles and starting
 * texts they lead to. The fixtures build on each other: nothing is a request without a visit,
 * agreed adds a confirmed one, and single cases spread a group, a waiting move or a refusal over
 * these.
 */
import { expect, it, test } from "vitest";
import type { PendingVisitReschedule } from "@/model/fleet/fieldVisits";
import { delayBody, journeyLines, warrantyBody } from "./fieldWorkRules";
import type { FleetFieldWork, VisitGroup } from "./queries";
import {
  agreedWindow,
  endError,
  firstProposal,
  holdsProposal,
  leftBy,
  offeredTexts,
  optionsQuery,
  proposalBody,
  proposeTitle,
  rejectionBody,
  visitLines,
} from "./visit/windowRules";

// Shown in Moscow's time, three hours ahead.
const window = (hour: number) => ({
  startsAt: `2026-10-20T${hour}:00:00.000Z`,
  endsAt: `2026-10-20T${hour + 2}:00:00.000Z`,
});
/**
 * One instant serves for versions, confirmation, proposal, refusal and departure alike.
 */
const version = "2026-10-19T08:00:00.000Z";
const visit = { ...window(10), confirmedAt: version, version };
const pending: PendingVisitReschedule = {
  ...window(14),
  reason: "Ждём колодки",
  delayCause: "PARTS",
  proposedAt: version,
};
/**
 * The alternative starts at 12:00 UTC, apart from the agreed 10:00 and the proposed 14:00, so that
 * a test can tell which window a text came from.
 */
const rejected = { proposal: pending, reason: "Занят", alternative: window(12), rejectedAt: version };
const group: VisitGroup = { id: "g", requests: [], blockReason: "Нет ключей от кабины" };

const nothing: FleetFieldWork = {
  warranty: null,
  journey: null,
  readiness: [],
  visit: null,
  pendingReschedule: null,
  siteReadiness: null,
  visitGroup: null,
  reports: [],
};
const agreed = { ...nothing, visit };

// Two empty fields are a valid body that removes both dates. One unreadable field voids the whole
// body, even if the other is fine: a day the calendar lacks, or a time of day after the date.
it.each([
  ["", "", { laborUntil: null, partsUntil: null }],
  ["1.3.2027", "", { laborUntil: "2027-03-01", partsUntil: null }],
  ["31.02.2027", "", null],
  ["", "01.03.2027 10:00", null],
])("the warranty until %j and %j", (labor, parts, body) => {
  expect(warrantyBody({ labor, parts })).toEqual(body);
});

test("a delay without a time of day is until the evening; who has arrived is expected no more", () => {
  // 15:00 UTC is 18:00 in Moscow, the hour that the bare date below is taken to mean.
  const expectedAt = "2026-10-20T15:00:00.000Z";
  const typed = { expected: "20.10.2026", reason: "Мост закрыт" };
  expect(delayBody(typed)).toEqual({ action: "DELAY", expectedAt, reason: "Мост закрыт" });
  // Four characters, but only two without the spaces, which is too short for a reason.
  expect(delayBody({ ...typed, reason: " да " })).toBeNull();
  // Both times are set here, and the arrival has to win over the expectation.
  const journey = { departedAt: version, arrivedAt: expectedAt, expectedAt, delayReason: null };
  expect(journeyLines(journey)[1]).toBe("Прибыл 20.10.2026, 18:00");
});

// The cases show which window a proposal starts from: the waiting move at 17:00 comes before the
// refusal's alternative at 15:00, that before the agreed 13:00, and without a visit the text is
// empty. Belonging to a group changes the title but not the window.
it.each<[string, FleetFieldWork, string, string]>([
  ["no visit", nothing, "Предложить окно", ""],
  ["an agreed one", agreed, "Предложить другое время", "20.10.2026 13:00"],
  ["one of a group", { ...agreed, visitGroup: group }, "Перенести эту заявку", "20.10.2026 13:00"],
  [
    "a refused move",
    { ...agreed, rescheduleRejections: [rejected] },
    "Предложить другое время",
    "20.10.2026 15:00",
  ],
  [
    "a move that waits",
    { ...agreed, pendingReschedule: pending, rescheduleRejections: [rejected] },
    "Предложить другое время",
    "20.10.2026 17:00",
  ],
])("a proposal for %s", (_, work, title, startsAt) => {
  expect([proposeTitle(work), firstProposal(work).startsAt]).toEqual([title, startsAt]);
});

test("what a proposal sends", () => {
  const typed = { ...firstProposal(nothing), ...offeredTexts(window(10)) };
  expect(proposalBody(typed, nothing)).toEqual({ ...window(10), checkAvailability: true });
  // The end moves from 15:00 to 15:30. The window is no longer the offered one and
  // checkAvailability turns false; the query for options asks for the 150 minutes from 13:00 to
  // 15:30.
  const later = { ...typed, endsAt: "20.10.2026 15:30" };
  expect(proposalBody(later, nothing)).toMatchObject({ checkAvailability: false });
  expect(optionsQuery(later)).toEqual({ from: window(10).startsAt, minutes: 150 });

  // An end equal to the start is refused as well, not just an earlier one.
  const early = { ...typed, endsAt: typed.startsAt };
  expect([proposalBody(early, nothing), endError(early)]).toEqual([
    null,
    "Окончание должно быть позже начала",
  ]);
  // Without a readable start the query has no parameters at all, not even a length.
  expect(optionsQuery({ ...early, startsAt: "завтра" })).toEqual({});

  const inGroup = { ...agreed, visitGroup: group };
  // A cause is chosen, but the reason is too short once trimmed.
  expect(proposalBody({ ...typed, delayCause: "PARTS", reason: " да " }, agreed)).toBeNull();
  // The reason is long enough now, but no cause is chosen: moving an agreed visit takes both.
  expect(proposalBody({ ...typed, reason: "Дождь" }, agreed)).toBeNull();
  const move = proposalBody({ ...typed, reason: "Дождь ", delayCause: "ACCESS" }, inGroup)!;
  expect(move).toMatchObject({ reason: "Дождь ", delayCause: "ACCESS", fromGroupId: "g" });

  // The move as a record would show it, with the reason trimmed. It has to match the sent text
  // with its trailing space, while a different reason must not.
  const moved = { ...pending, ...window(10), reason: "Дождь", delayCause: "ACCESS" as const };
  expect(holdsProposal({ ...agreed, pendingReschedule: moved }, move)).toBe(true);
  // leftBy works out from the move and the work before it the same value that agreedWindow reads
  // from the work with the move in it.
  expect(agreedWindow({ ...agreed, pendingReschedule: moved })).toEqual(leftBy(move, agreed));
  expect(holdsProposal({ ...agreed, pendingReschedule: { ...moved, reason: "Снег" } }, move)).toBe(false);
});

// An alternative needs both ends or neither: a start without an end voids the whole refusal
// instead of being dropped.
it.each([
  ["Занят", "", "", { reason: "Занят" }],
  ["Занят", "20.10.2026 15:00", "20.10.2026 17:00", { reason: "Занят", alternative: window(12) }],
  ["Занят", "20.10.2026 15:00", "", null],
  [" да ", "", "", null],
])("a refusal %j with %j to %j", (reason, startsAt, endsAt, body) => {
  expect(rejectionBody({ reason, startsAt, endsAt })).toEqual(body);
});

// The agreed window stays on the first line while the move waits. The answer is due at 11:00 on
// the 20th, 24 hours after the proposal of the 19th at 08:00 UTC.
test("a move that waits for its answer", () => {
  expect(visitLines({ ...agreed, pendingReschedule: pending })).toMatchObject([
    { text: "20.10.2026, 13:00 — 20.10.2026, 15:00 · Согласовано" },
    {
      text: "Предложен перенос на 20.10.2026, 17:00 — 20.10.2026, 19:00 · Запчасти · Ждём колодки · Ответ до 20.10.2026, 11:00",
    },
  ]);
});
