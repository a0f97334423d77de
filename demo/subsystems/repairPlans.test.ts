/*
 * Runs the diagnosis and forecast routes of one demo through signed-in calls. Both tests follow
 * the same pattern: read the current `updatedAt`, write with it in `If-Match`, and check that a
 * write without the current value is refused.
 */
import { expect, test } from "vitest";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a diagnosis is written down and its cause confirmed; an older version is refused", async () => {
  const call = await demo.signIn("engineer@service.example.com");
  const [{ id }] = (await call("/requests?status=ON_OBJECT")).content.items;
  const { updatedAt } = (await call(`/requests/${id}`)).content;
  // The header value is captured once, so the second call repeats a version the first call has
  // already replaced.
  const save = () =>
    call(`/requests/${id}/diagnostics`, {
      method: "PATCH",
      body: { failedUnit: "Радиатор", symptom: "", code: "spn 110" },
      headers: { "If-Match": updatedAt },
    });
  const { diagnostics } = fits(requestDetailSchema, (await save()).content);
  // Input is normalised on the way in: an empty symptom becomes null and `spn 110` becomes
  // `SPN110`.
  expect(diagnostics).toMatchObject({ failedUnit: "Радиатор", symptom: null, code: "SPN110" });
  expect((await save()).code).toBe("STALE_VERSION");
});

test("a moved forecast keeps the day before it", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const [{ id }] = (await call("/requests?search=Не поднимает")).content.items;
  const path = `/requests/${id}/repair-forecast`;
  const { forecast } = (await call(path)).content;
  const body = { ...forecast, expectedOn: "2030-01-01", changeReason: "Дождь" };
  // Leaving the header out counts as stale once a forecast exists.
  expect((await call(path, { method: "PATCH", body })).code).toBe("STALE_VERSION");
  const headers = { "If-Match": forecast.updatedAt };
  // The sample already holds one move, so the new one makes two, newest first.
  expect((await call(path, { method: "PATCH", body, headers })).content).toMatchObject({
    forecast: { previousOn: forecast.expectedOn, changeReason: "Дождь" },
    history: [{ to: "2030-01-01" }, {}],
  });
});
