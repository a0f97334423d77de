/*
 * Pins which of status, exchange, contractor and reader's role decides a pill's text, and how
 * scheme and exchange decide its colour.
 */
import { expect, test } from "vitest";
import { palettes } from "./palettes";
import { type PillStatus, statusPillColor, statusPillText } from "./statusPillRules";

const done = { status: "COMPLETED_BY_ENGINEER" } as const;

// The second row shows that the owner's wording beats the exchange, the third that a contractor
// switches that wording off, and the fourth that the exchange beats the contractor.
test.each<[PillStatus, string, string]>([
  // pill, read by the owner, read by others
  [done, "Работы выполнены", "Выполнено инженером"],
  [{ ...done, onExchange: true }, "Работы выполнены", "На бирже"],
  [{ ...done, viaContractor: true }, "Исполнитель сдал работы", "Исполнитель сдал работы"],
  [{ status: "ASSIGNED", onExchange: true, viaContractor: true }, "На бирже", "На бирже"],
  [{ status: "CLOSED", viaContractor: true }, "Закрыта", "Закрыта"],
])("the text of %j", (pill, owner, others) => {
  expect([statusPillText(pill, "OWNER"), statusPillText(pill, "ENGINEER")]).toEqual([owner, others]);
});

test("colours follow the scheme, and the exchange hides the status", () => {
  expect(statusPillColor(done, "dark")).toBe("#5BAAEE");
  expect(statusPillColor(done, "light")).toBe(palettes.light.circuit);
  expect(statusPillColor({ status: "CANCELLED", onExchange: true }, "dark")).toBe(palettes.dark.circuit);
});
