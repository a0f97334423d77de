/*
 * Drives the demo's warehouse through its routes, signed in as dispatcher, engineer or manager.
 * The cases follow a part from the plan to its return, the queue of repairs that wait for stock,
 * the parts that leave when works are closed, and an approved count. They rely on the sample
 * requests and balances, and check the figures after each stage, since each stage builds on the
 * one before it.
 */
import { expect, test } from "vitest";
import { stockCustodyDtoSchema, stockReconciliationDtoSchema } from "@/model/parts/requestStockBodies";
import { stockForecastDtoSchema } from "@/model/parts/stockForecast";
import type { StockRow } from "@/model/parts/stockRecords";
import type { RequestPart } from "@/model/requests/requestDetail";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { keptPlan } from "@/stock/reserve/reserveRules";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a part is reserved, issued, received and comes back", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const orlov = await demo.signIn("engineer@service.example.com");
  const { items } = (await orlov("/requests?status=ASSIGNED")).content;
  const path = `/requests/${items[0].id}`;
  const [row] = (await dispatcher("/stock?search=0750")).content;
  // These two pieces are followed to the end of the test; the figures below add up from them.
  const planned = { partId: row.part.id, warehouseId: row.warehouse.id, quantity: 2 };
  const plan = (headers = {}) =>
    dispatcher(`${path}/planned-parts`, { method: "PUT", body: { parts: [planned] }, headers });
  expect((await plan({ "If-Match": "2020-01-01T00:00:00.000Z" })).code).toBe("STALE_VERSION");
  // The plan replaces the former one and does not add to it. The second call sets -2 against +2,
  // so the rows below show 2 reserved and not 4.
  for (const _ of [1, 2]) expect((await plan()).status).toBe(200);

  const custody = async () =>
    fits(stockCustodyDtoSchema, (await dispatcher(`${path}/stock-custody`)).content);
  // Each action raises the custody version, so it is read anew before each call. Without a
  // quantity in the body, the server takes the whole limit of the action.
  const act = async (who: typeof orlov, action: string, more = {}) => {
    const { version } = await custody();
    const { partId, warehouseId } = planned;
    const body = { partId, warehouseId, lotId: null, action, ...more };
    return (await who(`${path}/stock-custody`, { method: "POST", body, headers: { "If-Match": version } }))
      .status;
  };
  expect((await custody()).rows).toMatchObject([{ reserved: 2, issued: 0, canIssue: true }]);
  expect(await act(dispatcher, "ISSUE")).toBe(200);
  // Two were issued, so receiving three goes beyond the limit.
  expect(await act(orlov, "RECEIVE", { quantity: 3 })).toBe(400);
  expect(await act(orlov, "RECEIVE")).toBe(200);
  expect(await act(orlov, "REQUEST_RETURN", { quantity: 1 })).toBe(200);
  // Any well-formed id serves here; no photo is uploaded in this test.
  const photoId = "11111111-1111-4111-8111-111111111111";
  const inspection = { damaged: 1, reason: "Трещина", photoId };
  // One piece comes back and is damaged. It counts as returned, and the reserved figure falls from
  // 2 to 1 with it.
  expect(await act(dispatcher, "ACCEPT_RETURN", { inspection })).toBe(200);
  expect((await custody()).rows).toMatchObject([{ reserved: 1, issued: 2, received: 2, returned: 1 }]);
  expect(await act(orlov, "REQUEST_RETURN", { quantity: 1 })).toBe(200);
  expect(await act(dispatcher, "ACCEPT_RETURN")).toBe(200);
  // With both back, nothing is reserved for the request any more, so there is nothing left to
  // issue again.
  expect((await custody()).rows).toMatchObject([{ returned: 2, canIssue: false }]);
  fits(stockReconciliationDtoSchema, (await dispatcher(`${path}/stock-reconciliation`)).content);
});

test("the forecast's queue gets free stock", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const forecast = async () =>
    fits(stockForecastDtoSchema, (await dispatcher("/stock/forecast?days=30")).content).items[0];
  const { rows, sources } = (await forecast())!.queue!;
  // The first line of the queue belongs to the request that gets stock; expectedQuantity tells the
  // server which amount the dispatcher saw.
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
  const [row, other] = (await forecast())!.queue!.rows;
  expect(row!.quantity).toBe(expectedQuantity - 1);

  // Taken after one piece was reserved. The cancelled request leaves the queue, so the shortage
  // must fall by the rest it waited for, and only the other line remains.
  const before = (await forecast())!.shortage;
  await dispatcher(`/requests/${requestId}/cancel`, { body: { cancelReason: "Машину списали" } });
  const late = { ...body, expectedQuantity: row!.quantity };
  // The request itself still exists, but its line no longer counts as open once it is cancelled.
  expect((await dispatcher(`/requests/${requestId}/planned-parts/reserve`, { body: late })).code).toBe(
    "NOT_FOUND",
  );
  expect(await forecast()).toMatchObject({ shortage: before - row!.quantity, queue: { rows: [other] } });
});

test.each([false, true])(
  "closed works take their parts from the warehouses (reconciled before: %s)",
  async (isReconciled) => {
    const dispatcher = await demo.signIn("dispatcher@service.example.com");
    const orlov = await demo.signIn("engineer@service.example.com");
    const [{ id }] = (await orlov("/requests?status=ON_OBJECT")).content.items;
    const path = `/requests/${id}`;
    const rows = async (): Promise<StockRow[]> => (await dispatcher("/stock")).content;
    const rowOf = async (article: string, warehouse: string) =>
      (await rows()).find((row) => row.part.article === article && row.warehouse.name === warehouse)!;
    // One part lies in the main warehouse and is planned; the other lies in a van and is never
    // reserved.
    const [filter, oil] = [await rowOf("ФМ-0750", "Главный склад"), await rowOf("МГ-46", "УАЗ А 417 ТК")];
    const planned = { partId: filter.part.id, warehouseId: filter.warehouse.id, quantity: 3 };
    await dispatcher(`${path}/planned-parts`, { method: "PUT", body: { parts: [planned] } });

    // The complete step is judged by the photos that are missing, so one of each side is uploaded
    // first.
    for (const side of ARRIVAL_SIDES) {
      const photo = new FormData();
      photo.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
      photo.append("takenAt", new Date().toISOString());
      photo.append("kind", side);
      await orlov(`${path}/photos`, { body: photo });
    }
    const [{ id: plannedPartId }] = (await orlov(path)).content.parts;
    const fromVan = { partId: oil.part.id, warehouseId: oil.warehouse.id };
    // Two of the three planned filters are used. The oil was not planned, and the report takes 8
    // litres where the van has 7.5.
    const parts = [
      { name: "Фильтр масляный", quantity: 2, plannedPartId },
      { name: "Масло гидравлическое", quantity: 8, unit: "л", ...fromVan },
    ];
    const report = { engineerReport: "Заменил фильтры, долил масло.", engineerHours: 2, parts };
    await orlov(`${path}/complete`, { body: report });

    await dispatcher(`${path}/return`, { body: { returnReason: "Нет замера давления" } });
    const returned: RequestPart[] = (await orlov(path)).content.parts;
    await dispatcher(`${path}/planned-parts`, { method: "PUT", body: { parts: keptPlan(returned) } });
    // Neither the report nor the new plan has touched the van: its oil is booked when the request
    // is closed.
    expect(await rowOf("МГ-46", "УАЗ А 417 ТК")).toMatchObject({ quantity: 7.5, available: 7.5 });
    // The second report names its lines by the ids they have now. Part and warehouse need not be
    // sent again, as the known line brings them.
    const again = ((await orlov(path)).content.parts as RequestPart[]).map(({ id, name, quantity, unit }) => {
      return { plannedPartId: id, name, quantity, unit };
    });
    await orlov(`${path}/complete`, { body: { ...report, parts: again } });

    const reconcile = () => dispatcher(`${path}/stock-reconciliation/confirm`, { method: "POST" });
    if (isReconciled) await reconcile();
    // Of three, one is free again.
    const available = isReconciled ? 10 : 9;
    // All twelve filters are still on the shelf. Reconciled, two stay reserved and ten are free;
    // otherwise three are reserved and nine are free.
    expect(await rowOf("ФМ-0750", "Главный склад")).toMatchObject({ quantity: 12, available });
    await dispatcher(`${path}/close`, { method: "POST" });
    const custody = (await dispatcher(`${path}/stock-custody`)).content;
    // The reserved figure stays at 3 in both runs, because a release is noted apart from it. The
    // oil has no row, as it was never reserved.
    expect(fits(stockCustodyDtoSchema, custody).rows).toMatchObject([
      { reserved: 3, issued: 2, received: 2 },
    ]);
    // Confirming after the closing has to lead to the same balances as confirming before it.
    if (!isReconciled) await reconcile();
    // He had 7.5 litres with him.
    expect(await rowOf("МГ-46", "УАЗ А 417 ТК")).toMatchObject({ quantity: -0.5, negative: true });
    // Two of twelve were used and the third is free again, whichever came first.
    expect(await rowOf("ФМ-0750", "Главный склад")).toMatchObject({ quantity: 10, available: 10 });
  },
);

test("an approved count corrects the balance by what was missing", async () => {
  const manager = await demo.signIn("admin@service.example.com");
  // The version of the count goes back in the body here, not in a header.
  const [{ id, version, part }] = (await manager("/stock/cell-counts")).content;
  await manager(`/stock/cell-counts/${id}`, { method: "PUT", body: { action: "APPROVE", version } });
  const [balance] = (await manager(`/stock?search=${encodeURIComponent(part.article)}`)).content;
  expect(balance).toMatchObject({ warehouse: { name: "Главный склад" }, quantity: 178.5 });
});
