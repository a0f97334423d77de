/*
 * Exercises the schemas of field visits: proposals, confirmations, refusals, journeys, site
 * readiness, grouped visits and queries. One table holds input that must parse to a given value,
 * the other holds input that must fail with a single issue at a given field. Both start from the
 * same sample bodies, and the refusals change them just enough to break one rule.
 */
import { expect, it } from "vitest";
import type { z } from "zod";
import {
  groupedVisitSchema,
  journeyInputSchema,
  siteReadinessInputSchema,
  visitConfirmationSchema,
  visitDelayReportQuerySchema,
  visitMachineBlockSchema,
  visitOptionsQuerySchema,
  visitProposalSchema,
  visitRejectionSchema,
} from "./fieldVisits";

const ids = Array.from({ length: 8 }, (_, place) => `6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3${place}`);
const startsAt = "2026-10-20T08:00:00Z";
const window = { startsAt, endsAt: "2026-10-20T10:00:00Z" };
/**
 * Starts and ends at the same moment, so it is refused: the end must be strictly later.
 */
const empty = { startsAt, endsAt: startsAt };
const previousVersion = "2026-10-19T08:00:00.000Z";
const refusal = { previousVersion, reason: "Занят" };
/**
 * The reason has 300 characters, which is still accepted; the refusal table adds one more. The
 * +05:00 offset must survive parsing unchanged.
 */
const delay = { action: "DELAY", expectedAt: "2026-10-20T13:00+05:00", reason: "я".repeat(300) };
const site = { previousVersion, status: "BLOCKED", note: " да " };
/**
 * Seven requests of 240 minutes each pass, while all eight ids or 270 minutes are refused below.
 */
const group = { requestIds: ids.slice(1), startsAt, minutesPerRequest: 240 };

// The third column is the whole parsed value, so conversions and defaults show up in it: "90"
// becomes the number 90, and an empty report query gets 30 days, kept as text.
it.each<[z.ZodType, object, object]>([
  [visitProposalSchema, { ...window, previousVersion: null }, { ...window, previousVersion: null }],
  [visitRejectionSchema, refusal, refusal],
  [journeyInputSchema, delay, delay],
  [siteReadinessInputSchema, { ...site, status: "READY", note: "" }, { ...site, status: "READY", note: "" }],
  [groupedVisitSchema, group, group],
  [visitOptionsQuerySchema, { minutes: "90" }, { minutes: 90 }],
  [visitDelayReportQuerySchema, {}, { days: "30" }],
  [visitMachineBlockSchema, { previousVersion, reason: null }, { previousVersion, reason: null }],
])("%# is read", (schema, sent, kept) => {
  expect(schema.parse(sent)).toEqual(kept);
});

/**
 * Stands in where the wording of a message isn't pinned down and only its field matters.
 */
const anything = expect.any(String);
const tooEarly = "Окончание должно быть позже начала";

// An empty field name means that the issue belongs to the body as a whole, as when a refusal
// carries an extra action. A group's minutes must be a number, so "60" fails there, although the
// options query reads its minutes from text.
it.each<[z.ZodType, object, string, string]>([
  [visitProposalSchema, { ...empty, previousVersion: null }, "endsAt", tooEarly],
  [visitConfirmationSchema, { previousVersion: null }, "previousVersion", anything],
  [visitRejectionSchema, { ...refusal, alternative: empty }, "alternative", tooEarly],
  [visitRejectionSchema, { ...refusal, action: "REJECT" }, "", anything],
  [journeyInputSchema, { ...delay, reason: "да" }, "reason", anything],
  [journeyInputSchema, { ...delay, reason: `${delay.reason}я` }, "reason", anything],
  [journeyInputSchema, { ...delay, action: "DEPART" }, "", anything],
  [siteReadinessInputSchema, site, "note", "Укажите, что мешает выезду"],
  [groupedVisitSchema, { ...group, requestIds: ids }, "requestIds", anything],
  [groupedVisitSchema, { ...group, requestIds: [] }, "requestIds", anything],
  [
    groupedVisitSchema,
    { ...group, requestIds: [ids[0], ids[0]] },
    "requestIds",
    "Выберите каждую заявку один раз",
  ],
  [groupedVisitSchema, { ...group, minutesPerRequest: 45 }, "minutesPerRequest", anything],
  [groupedVisitSchema, { ...group, minutesPerRequest: 270 }, "minutesPerRequest", anything],
  [groupedVisitSchema, { ...group, minutesPerRequest: "60" }, "minutesPerRequest", anything],
  [visitOptionsQuerySchema, { minutes: "14" }, "minutes", anything],
  [visitOptionsQuerySchema, { minutes: 1441 }, "minutes", anything],
  [visitOptionsQuerySchema, { backup: "true" }, "backup", anything],
  [visitDelayReportQuerySchema, { days: "14" }, "days", anything],
])("%# is refused", (schema, sent, field, message) => {
  const issues = schema.safeParse(sent).error?.issues ?? [];
  // Comparing the full list also proves that there is no second issue. If the input were accepted,
  // the list would be empty and the case would fail.
  expect(issues.map((issue) => [issue.path.join("."), issue.message])).toEqual([[field, message]]);
});
