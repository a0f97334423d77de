/*
 * Checks the way from a request to the form's texts and back to the body that is sent. The
 * expected times hold only in a zone three hours ahead of UTC: 07:00Z is shown as 10:00.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dateError, editBody, editTexts } from "./editRules";

/**
 * Holds just the fields that editTexts and editBody read, hence the cast.
 */
const request = {
  title: "Стук",
  description: "Справа",
  type: "REPAIR",
  priority: "HIGH",
  status: "ASSIGNED",
  plannedAt: "2027-04-15T07:00:00Z",
  plannedHours: 2.5,
  equipment: { id: "m", manufacturer: "Горан", model: "ЭГ-380" },
  site: { id: "s", name: "Карьер" },
  reportedEngineHours: null,
  contactName: null,
  contactPhone: "8 900",
} as RequestDetail;
const opened = editTexts(request);

test("an untouched form sends what the server has", () => {
  expect(opened).toMatchObject({ plannedAt: "15.04.2027 10:00", plannedHours: "2,5" });
  expect(editBody(opened, request)).toEqual({
    title: "Стук",
    description: "Справа",
    type: "REPAIR",
    priority: "HIGH",
    plannedAt: "2027-04-15T07:00:00.000Z",
    plannedHours: 2.5,
    equipmentId: "m",
    siteId: "s",
    reportedEngineHours: null,
    contactName: null,
    contactPhone: "8 900",
  });
});

// Each case replaces some texts of the untouched form; null means that the whole body is refused.
// " Ст " has two letters once trimmed, one short of TITLE_MIN, and 31 February doesn't exist. A
// date without a time counts as 18:00 local, so it is sent as 15:00Z. Reported hours must be
// whole.
test.each([
  [{ title: " Ст " }, null],
  [{ description: " " }, null],
  [{ plannedHours: "два" }, null],
  [{ plannedAt: "31.02.2027" }, null],
  [
    { plannedAt: " ", plannedHours: "" },
    { plannedAt: null, plannedHours: null },
  ],
  [{ plannedAt: "31.12.2027" }, { plannedAt: "2027-12-31T15:00:00.000Z" }],
  [{ reportedEngineHours: "12 340" }, { reportedEngineHours: 12340 }],
  [{ reportedEngineHours: "12 340,5" }, null],
])("typed %j", (texts, expected) => {
  const body = editBody({ ...opened, ...texts }, request);
  if (expected) expect(body).toMatchObject(expected);
  else expect(body).toBeNull();
});

// The key has to be absent, not merely empty.
test("handed-in work keeps its machine", () => {
  expect(editBody(opened, { status: "COMPLETED_BY_ENGINEER" })).not.toHaveProperty("equipmentId");
  expect(dateError({ plannedAt: "завтра" })).toMatch(/^Формат/);
});
