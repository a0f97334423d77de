import { expect, test } from "vitest";
import { z } from "zod";
import {
  catalogPartDtoSchema,
  stockRefillDtoSchema,
  stockRowDtoSchema,
  vehicleStockDtoSchema,
  warehouseDtoSchema,
} from "@/model/parts/stockRecords";
import { workTypeDtoSchema } from "@/model/templates/templates";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("an engineer reads the catalogs and his own van, a dispatcher the warehouses", async () => {
  const orlov = await demo.signIn("engineer@service.example.com");
  const catalog = fits(z.array(catalogPartDtoSchema), (await orlov("/parts/lookup?all=1")).content);
  const found = await orlov(`/parts/lookup?q=${encodeURIComponent("фильтр")}`);
  expect([catalog.length, found.content.length]).toEqual([5, 2]);
  expect(fits(vehicleStockDtoSchema, (await orlov("/stock/vehicle")).content).rows).toHaveLength(3);
  fits(z.array(workTypeDtoSchema), (await orlov("/work-types")).content);

  const zuev = await demo.signIn("engineer2@service.example.com");
  expect((await zuev("/stock/vehicle")).content.rows).toEqual([]);
  expect((await zuev("/stock")).code).toBe("FORBIDDEN");
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const rows = fits(z.array(stockRowDtoSchema), (await dispatcher("/stock?low=1")).content);
  expect(rows.every(({ part, available }) => available < part.minQuantity!)).toBe(true);
  expect(fits(z.array(warehouseDtoSchema), (await dispatcher("/warehouses")).content)).toHaveLength(3);
});

test("a refill moves the parts once, also when its answer was lost", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const orlov = await demo.signIn("engineer@service.example.com");
  const [refill] = fits(z.array(stockRefillDtoSchema), (await dispatcher("/stock/refills")).content);
  const [central] = (await dispatcher("/warehouses")).content.filter(
    (w: { kind: string }) => w.kind === "CENTRAL",
  );
  const [wanted] = refill!.lines;
  const inVan = async () =>
    (await orlov("/stock/vehicle")).content.rows.find(
      (row: { part: { id: string } }) => row.part.id === wanted!.part.id,
    ).available;
  const before = await inVan();
  const body = { fromId: central.id, lines: [{ partId: wanted!.part.id, quantity: 2 }] };
  const call = { method: "POST", body, headers: { "Idempotency-Key": "0123456789abcdef" } };
  for (const _ of [1, 2])
    expect((await dispatcher(`/stock/refills/${refill!.id}/fulfil`, call)).status).toBe(200);
  expect(await inVan()).toBe(before + 2);
});
