/*
 * Serves the parts catalog, one central warehouse and one engineer's van. Only the catalog lives
 * in the world: the warehouse rows and the van's rows are worked out from it on each call, so they
 * share its ids, names and units. Both stock calls check the user's permission before they build
 * an answer.
 */
import type { CatalogPart, StockRow, VehicleStock } from "@/model/parts/stockRecords";
import { searchParts } from "@/stock/searchRules";
import { part } from "../part";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import { assertMay } from "./requestRules";

/**
 * A null in the last place keeps the part in the catalog but gives it no warehouse row.
 */
const PARTS: [name: string, article: string, unit: string, available: number | null][] = [
  ["Фильтр масляный", "ФМ-0750", "шт", 12],
  ["Фильтр топливный", "ФТ-0412", "шт", 7],
  ["Масло гидравлическое", "МГ-46", "л", 180.5],
  ["Рукав высокого давления", "РВД-16-900", "шт", 3],
  ["Ремкомплект гидроцилиндра", "РК-380", "компл", null],
];

/** An engineer's van: what is left of some parts, one of them in lots. */
const VAN = { id: sampleId("warehouse", 1), name: "УАЗ А 417 ТК" };
/**
 * Each article must also stand in PARTS, since vanOf looks it up and takes a match for granted. A
 * zero still gives a row in the van.
 */
const IN_VAN: [article: string, available: number][] = [
  ["ФМ-0750", 2],
  ["МГ-46", 7.5],
  ["ФТ-0412", 0],
];
const VAN_OWNER = "engineer@service.example.com";

const sample = () => ({
  catalog: PARTS.map(
    ([name, article, unit, available], index): CatalogPart => ({
      id: sampleId("part", index + 1),
      article,
      name,
      maker: null,
      unit,
      analogs: [],
      minQuantity: null,
      isActive: true,
      available,
    }),
  ),
});

const STORE = { id: sampleId("warehouse", 2), name: "Главный склад", kind: "CENTRAL" as const };

/**
 * Gives a list of one row or none, so that flatMap drops parts with null stock. Zero would still
 * make a row, as the test is for null alone.
 */
const inStore = ({ id, name, article, unit, minQuantity, available }: CatalogPart): StockRow[] =>
  available === null
    ? []
    : [
        {
          part: { id, name, article, unit, minQuantity },
          warehouse: STORE,
          quantity: available,
          available,
          negative: false,
        },
      ];

function vanOf({ stock }: World, email: string): VehicleStock {
  if (email !== VAN_OWNER) return { warehouses: [], rows: [], refills: [] };
  const rows = IN_VAN.map(([wanted, available]) => {
    const { id, name, article, unit } = stock.catalog.find((known) => known.article === wanted)!;
    // Two lots of one piece each add up to the 2 pieces of ФМ-0750. The second one is blocked.
    const lots = ["П-101", "П-102"].map((code, index) => ({
      id: sampleId("lot", index + 1),
      code,
      quantity: 1,
      blocked: index > 0,
    }));
    // Lots go only to parts counted in pieces that haven't run out: ФМ-0750 has them, while МГ-46
    // in litres and the empty ФТ-0412 don't. Spreading false adds no key, so lots is then absent.
    return {
      warehouse: VAN,
      part: { id, name, article, unit },
      available,
      reserved: 0,
      ...(unit === "шт" && available > 0 && { lots }),
    };
  });
  return { warehouses: [VAN], rows, refills: [] };
}

/** The company's parts and what engineers carry. */
export const stock = part(sample, (routes, world) => {
  routes.get("/parts/lookup", (c) => {
    const { catalog } = world.stock;
    return c.json(c.req.query("all") ? catalog : searchParts(catalog, c.req.query("q") ?? ""));
  });
  routes.get("/stock", (c) => {
    assertMay(c.var.user, "stock:read");
    return c.json(world.stock.catalog.flatMap(inStore));
  });
  routes.get("/stock/vehicle", (c) => {
    assertMay(c.var.user, "stock:vehicle");
    return c.json(vanOf(world, c.var.user.email));
  });
});
