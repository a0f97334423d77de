/*
 * Checks which bodies the schemas for a failed unit's shipment, its compensation and its
 * investigation accept, and when an examination's result may be shown. One table pairs schemas
 * with bodies and the expected verdict; two tests then look at a message and at a returned value.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { claimFulfilmentSchema, compensationShipmentInputSchema } from "./compensationBodies";
import { batchInvestigationKeySchema, claimServiceOrderPublishSchema } from "./factoryBodies";
import {
  claimFactoryReceiptSchema,
  claimShipmentSchema,
  publishedShipmentExpertise,
  shipmentFactoryReviewSchema,
  shipmentResponseSchema,
} from "./unitBodies";

const ID = "11111111-1111-4111-8111-111111111111";
const version = "2026-10-03T10:00:00.000Z";
const shipment = { shippedAt: "2026-10-03", carrier: "СДЭК" };
const assign = { action: "ASSIGN", version, assigneeId: ID };
const receive = { action: "RECEIVE", expectedReceived: 0.3, receivedOn: "2026-10-03" };

// The index "29" arrives as text and is the last one allowed; 0 is in range but lacks its version.
// CONFIRM_RETURN with a text fits no member of the union, as each is strict. 29 February exists in
// 2028 but not in 2026. A quantity may have two decimals, not three, and must be a number. A null
// dueOn is a value, a missing one is not.
test.each([
  [claimShipmentSchema, { ...shipment, unitIndex: "29", unitVersion: version }, true],
  [claimShipmentSchema, { ...shipment, unitIndex: 0 }, false],
  [claimShipmentSchema, { ...shipment, unitIndex: 30, unitVersion: version }, false],
  [claimFactoryReceiptSchema, { note: "" }, true],
  [claimFactoryReceiptSchema, { photos: [] }, false],
  [shipmentResponseSchema, { version, text: "Номер перебит" }, true],
  [shipmentResponseSchema, { version, text: "Сбой" }, false],
  [shipmentResponseSchema, { version, action: "CONFIRM_RETURN" }, true],
  [shipmentResponseSchema, { version, action: "CONFIRM_RETURN", text: "Получили" }, false],
  [shipmentFactoryReviewSchema, { ...assign, dueOn: "2026-02-29" }, false],
  [shipmentFactoryReviewSchema, { ...assign, dueOn: "2028-02-29" }, true],
  [claimFulfilmentSchema, { ...receive, quantity: 1.25 }, true],
  [claimFulfilmentSchema, { ...receive, quantity: 1.005 }, false],
  [claimFulfilmentSchema, { ...receive, quantity: "1" }, false],
  [claimFulfilmentSchema, { action: "SET_DUE", dueOn: null }, true],
  [claimFulfilmentSchema, { action: "SET_DUE" }, false],
  [compensationShipmentInputSchema, { quantity: 1, reference: "ПП" }, true],
  [compensationShipmentInputSchema, { quantity: 1, reference: "А" }, false],
  [compensationShipmentInputSchema, { quantity: 1, reference: "ПП", note: "" }, false],
  [batchInvestigationKeySchema, "a0".repeat(32), true],
  [batchInvestigationKeySchema, "A0".repeat(32), false],
  [claimServiceOrderPublishSchema, { dealerId: null, city: "Томск", offersHours: 337 }, false],
])("%# %j", (format, body, expected) => {
  expect(format.safeParse(body).success).toBe(expected);
});

test("a replaced unit is named with its version", () => {
  // Index 0 counts as given because the rule compares with undefined; a truthiness check would let
  // this body through.
  expect(outcome(claimShipmentSchema, { ...shipment, unitIndex: 0 })).toEqual([
    ": Обновите карточку заменённого узла",
  ]);
});

test("an examination counts once its conclusion is published", () => {
  const expertise = { assigneeId: ID, assigneeName: "Ким", dueOn: "2026-10-03", publishedAt: version };
  const inspection = { serial: null, condition: "Без повреждений", mismatch: false, expertise };
  // The publication date alone isn't enough: without a conclusion nothing is returned.
  expect(publishedShipmentExpertise(inspection)).toBeUndefined();
  // The assignee and the due day stay behind; only the conclusion and its date come out.
  expect(
    publishedShipmentExpertise({
      ...inspection,
      expertise: { ...expertise, conclusion: "Раковина в литье" },
    }),
  ).toEqual({ conclusion: "Раковина в литье", publishedAt: version });
});
