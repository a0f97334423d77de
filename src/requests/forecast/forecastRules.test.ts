/*
 * Follows a forecast from form to request body in two settings: a first forecast prompted by a
 * late delivery, and an edit of a saved one. Both start from what forecastForm returns, change
 * single fields as a user would, and look at what forecastBody sends or refuses.
 */
import { expect, test } from "vitest";
import { type Forecast, forecastBody, forecastForm, movesDay } from "./forecastRules";

const forecast: Forecast = {
  expectedOn: "2026-03-01",
  blocker: "",
  nextParty: "SUPPLIER",
  nextStep: "Отгрузить насос",
  deliveryDecision: null,
  updatedAt: "1",
};
const typed = forecastForm(forecast, undefined);
const fresh = { ...forecastForm(null, "2026-03-10"), nextStep: "Найти замену" };

test("a late delivery suggests its day and a replacement, and waits for the decision's day", () => {
  expect(fresh).toMatchObject({ action: "ALTERNATIVE", expectedOn: "10.03.2026", dueOn: "" });
  expect(forecastBody(fresh, null, true)).toBeNull();
  expect(forecastBody({ ...fresh, dueOn: "5.3.2026" }, null, true)).toEqual({
    expectedOn: "2026-03-10",
    blocker: "Поставка позже ремонта",
    nextParty: "SERVICE",
    nextStep: "Найти замену",
    changeReason: null,
    deliveryDecision: { action: "ALTERNATIVE", dueOn: "2026-03-05" },
  });
  expect(forecastBody({ ...fresh, action: "" }, null, true)).toMatchObject({ deliveryDecision: null });
  expect(forecastBody(fresh, null, false)).not.toHaveProperty("deliveryDecision");
});

// 1.3.2026 parses to the saved 2026-03-01, so nothing moves. A real move needs a reason.
// 32.03.2026 can't be read, which counts as a move, yet no reason makes it sendable. " да " trims
// to two letters, below the minimum of three.
test.each([
  [{}, false, true],
  [{ expectedOn: "1.3.2026" }, false, true],
  [{ expectedOn: "02.03.2026" }, true, false],
  [{ expectedOn: "02.03.2026", changeReason: "Дождь" }, true, true],
  [{ expectedOn: "32.03.2026", changeReason: "Дождь" }, true, false],
  [{ nextStep: " да " }, false, false],
])("with %j typed the day moves: %s, it can be sent: %s", (change, moves, sendable) => {
  expect(movesDay({ ...typed, ...change }, forecast)).toBe(moves);
  expect(forecastBody({ ...typed, ...change }, forecast, false) !== null).toBe(sendable);
});
