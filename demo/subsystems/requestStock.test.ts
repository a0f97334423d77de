import { expect, test } from "vitest";
import { stockCustodyDtoSchema, stockReconciliationDtoSchema } from "@/model/parts/requestStockBodies";
import { stockForecastDtoSchema } from "@/model/parts/stockForecast";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a part is reserved, issued, received and comes back", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const orlov = await demo.signIn("engineer@service.example.com");
  const { items } = (await orlov("/requests?status=ASSIGNED")).content;
  const path = `/requests/${items[0].id}`;
  const [row] = (await dispatcher("/stock?search=0750")).content;
  const planned = { partId: row.part.id, warehouseId: row.warehouse.id, quantity: 2 };
  const plan = (headers = {}) =>
    dispatcher(`${path}/planned-parts`, { method: "PUT", body: { parts: [planned] }, headers });
  expect((await plan({ "If-Match": "2020-01-01T00:00:00.000Z" })).code).toBe("STALE_VERSION");
  for (const _ of [1, 2]) expect((await plan()).status).toBe(200);

  const custody = async () =>
    fits(stockCustodyDtoSchema, (await dispatcher(`${path}/stock-custody`)).content);
  const act = async (who: typeof orlov, action: string, more = {}) => {
    const { version } = await custody();
    const { partId, warehouseId } = planned;
    const body = { partId, warehouseId, lotId: null, action, ...more };
    return (await who(`${path}/stock-custody`, { method: "POST", body, headers: { "If-Match": version } }))
      .status;
  };
  expect((await custody()).rows).toMatchObject([{ reserved: 2, issued: 0, canIssue: true }]);
  expect(await act(dispatcher, "ISSUE")).toBe(200);
  expect(await act(orlov, "RECEIVE", { quantity: 3 })).toBe(400);
  expect(await act(orlov, "RECEIVE")).toBe(200);
  expect(await act(orlov, "REQUEST_RETURN", { quantity: 1 })).toBe(200);
  const photoId = "11111111-1111-4111-8111-111111111111";
  const inspection = { damaged: 1, reason: "Трещина", photoId };
  expect(await act(dispatcher, "ACCEPT_RETURN", { inspection })).toBe(200);
  expect((await custody()).rows).toMatchObject([{ reserved: 1, issued: 2, received: 2, returned: 1 }]);
  expect(await act(orlov, "REQUEST_RETURN", { quantity: 1 })).toBe(200);
  expect(await act(dispatcher, "ACCEPT_RETURN")).toBe(200);
  expect((await custody()).rows).toMatchObject([{ returned: 2, canIssue: false }]);
  fits(stockReconciliationDtoSchema, (await dispatcher(`${path}/stock-reconciliation`)).content);
});

test("the forecast's queue gets free stock", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const forecast = async () =>
    fits(stockForecastDtoSchema, (await dispatcher("/stock/forecast?days=30")).content).items[0];
  const { rows, sources } = (await forecast())!.queue!;
  const [{ id: lineId, requestId, quantity: expectedQuantity }, source] = [rows[0]!, sources[0]!];
  const body = {
    lineId,
    partId: (await forecast())!.partId,
    warehouseId: source.warehouseId,
    lotId: null,
    quantity: 1,
    expectedQuantity,
  };
  expect((await dispatcher(`/requests/${requestId}/planned-parts/reserve`, { body })).status).toBe(204);
  expect((await forecast())!.queue!.rows[0]!.quantity).toBe(expectedQuantity - 1);
});
