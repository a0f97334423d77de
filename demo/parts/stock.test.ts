/*
 * Runs the parts and stock calls in a fresh demo world, checks the answers against the app's own
 * schemas and compares what three accounts get. The expected counts follow from the sample tables
 * in stock.ts, so a row added there changes them.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import { catalogPartDtoSchema, stockRowDtoSchema, vehicleStockDtoSchema } from "@/model/parts/stockRecords";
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
  // This engineer has no van in the sample, so he gets empty rows and not an error.
  expect((await zuev("/stock/vehicle")).content.rows).toEqual([]);
  expect((await zuev("/stock")).code).toBe("FORBIDDEN");
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  // Five parts give four rows, because one part's available is null and inStore leaves it out.
  expect(fits(z.array(stockRowDtoSchema), (await dispatcher("/stock")).content)).toHaveLength(4);
});
