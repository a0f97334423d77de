import { expect, test } from "vitest";
import { z } from "zod";
import { quarantineQueueSchema, stockLotDtoSchema } from "@/model/parts/stockLots";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("lots come as the app reads them, before and after a decision that is sent twice", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const { lots } = fits(quarantineQueueSchema, (await call("/stock/quarantine")).content);
  const [lot] = lots;
  const body = { action: "RETURN_SUPPLIER", reason: "Брак", quantity: 1, operationId: "decision-1" };
  await call(`/stock/lots/${lot?.id}`, { method: "PATCH", body });
  await call(`/stock/lots/${lot?.id}`, { method: "PATCH", body });
  const all = fits(z.array(stockLotDtoSchema), (await call("/stock/lots")).content);
  const returned = all.find(({ id }) => id === lot?.id);
  expect(returned?.supplierReturns).toHaveLength(1);
  expect(returned?.quarantineProgress).toMatchObject({ remaining: 1 });
  const late = (await call("/stock/lots?overdueSettlements=1")).content;
  expect(late).toMatchObject([{ supplierReturns: [{ settlement: { canEscalate: true } }] }]);
});
