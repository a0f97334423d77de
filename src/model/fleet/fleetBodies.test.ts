/*
 * Checks the fleet request schemas from both sides. The first table sends bodies that must parse
 * and compares the whole result, so trimming, conversion and defaults are pinned too. The second
 * sends bodies with one fault each and compares the field and message of the refusal. Both tables
 * spread the shared samples below and change only what a row is about.
 */
import { expect, it } from "vitest";
import type { z } from "zod";
import { fleetFollowUpSchema, fleetHandoverInputSchema, fleetTaskHistoryQuerySchema } from "./dispatchBodies";
import {
  equipmentLocationSchema,
  equipmentOperatorSchema,
  fleetSubstitutionEventSchema,
  fleetSubstitutionSchema,
  operatorHoursSchema,
} from "./machineBodies";
import { fleetRepairWarrantySchema } from "./repairWarranty";
import { fleetReliabilityQuerySchema, repairQualityQuerySchema } from "./reportQueries";

const id = "6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3d";
const at = "2026-10-20T08:00:00Z";
const handover = { id, recipientId: id, branchName: null };
const substitution = { equipmentId: id, siteId: id, startsAt: at, endsAt: "2026-10-21T08:00:00Z" };
/**
 * Padded on purpose: the accepted row expects the number 1200 and the trimmed condition.
 */
const event = { phase: "RECEIVE", engineHours: " 1200 ", condition: " цел " };
/**
 * The longest period allowed: the dates lie 92 days apart, which makes 93 days with both ends
 * counted.
 */
const period = { from: "2025-01-01", to: "2025-04-03" };

it.each<[z.ZodType, unknown, unknown]>([
  [fleetFollowUpSchema, { done: true }, { done: true }],
  [fleetTaskHistoryQuerySchema, { requestId: id }, { requestId: id }],
  [fleetHandoverInputSchema, handover, { ...handover, note: "", ackMinutes: 30 }],
  [equipmentLocationSchema, { siteId: null }, { siteId: null }],
  [operatorHoursSchema, { engineHours: "" }, { engineHours: 0 }],
  [fleetSubstitutionEventSchema, event, { phase: "RECEIVE", engineHours: 1200, condition: "цел" }],
  [fleetReliabilityQuerySchema, period, period],
  [repairQualityQuerySchema, { ...period, to: period.from }, { ...period, to: period.from }],
  [
    repairQualityQuerySchema,
    { ...period, performer: `company:${id}` },
    { ...period, performer: `company:${id}` },
  ],
])("%# is read", (schema, sent, kept) => {
  expect(schema.parse(sent)).toEqual(kept);
});

/**
 * For refusals where only the field matters, not the wording.
 */
const anything = expect.any(String);

// An empty field name means that the issue belongs to the whole object, as with a key that a
// strict schema doesn't know. A blank meter reading has to be stopped as text, since Number("")
// would give 0, while "1 250" becomes NaN and fails the integer check.
it.each<[z.ZodType, object, string, string]>([
  [fleetFollowUpSchema, { assigneeId: id, dueAt: at, reason: " " }, "reason", anything],
  [fleetTaskHistoryQuerySchema, { requestId: id, equipmentId: id }, "", anything],
  [fleetHandoverInputSchema, { ...handover, ackMinutes: 241 }, "ackMinutes", anything],
  [fleetHandoverInputSchema, { ...handover, branchName: " " }, "branchName", anything],
  [equipmentOperatorSchema, {}, "userId", "Выберите оператора"],
  [equipmentLocationSchema, {}, "siteId", "Выберите объект"],
  [operatorHoursSchema, {}, "engineHours", "Введите число"],
  [operatorHoursSchema, { engineHours: "12,5" }, "engineHours", "Введите число"],
  [operatorHoursSchema, { engineHours: "12.5" }, "engineHours", "Целое число"],
  [operatorHoursSchema, { engineHours: 1_000_001 }, "engineHours", anything],
  [fleetSubstitutionSchema, { ...substitution, endsAt: at }, "endsAt", "Окончание должно быть позже начала"],
  [fleetSubstitutionEventSchema, { ...event, engineHours: " " }, "engineHours", anything],
  [fleetSubstitutionEventSchema, { ...event, engineHours: "1 250" }, "engineHours", anything],
  [fleetSubstitutionEventSchema, { ...event, condition: " да " }, "condition", anything],
  [fleetRepairWarrantySchema, { laborUntil: null, partsUntil: null, id }, "", anything],
  [fleetReliabilityQuerySchema, { ...period, to: "2025-04-04" }, "to", "Выберите период не длиннее 93 дней"],
  [repairQualityQuerySchema, { ...period, to: "2024-12-31" }, "to", "Выберите период не длиннее 93 дней"],
  [repairQualityQuerySchema, { ...period, performer: `CLIENT:${id}` }, "performer", anything],
])("%# is refused", (schema, sent, field, message) => {
  // A body that is wrongly accepted gives an empty list, so the comparison below fails.
  const issues = schema.safeParse(sent).error?.issues ?? [];
  // Compares the complete list: a second issue from the same body fails the row as well.
  expect(issues.map((issue) => [issue.path.join("."), issue.message])).toEqual([[field, message]]);
});
