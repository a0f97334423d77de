import { randomUUID } from "node:crypto";
import { round2 } from "@/model/money/rounding";
import { stockQuerySchema } from "@/model/parts/stockBodies";
import type {
  CatalogPart,
  StockRow,
  VehicleStock,
  Warehouse,
  WarehouseKind,
} from "@/model/parts/stockRecords";
import { available } from "@/model/parts/stockRules";
import { AppError } from "@/model/server/errors";
import { normalizeArticle } from "@/parts/articles";
import { searchParts } from "@/stock/searchRules";
import { notFound, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { factoryStock } from "./factoryStock";
import { assertMay } from "./requestRules";
import type { Person } from "./users";

type Origin = Pick<CatalogPart, "maker" | "analogs">;

const PARTS: [name: string, article: string, unit: string, minQuantity: number | null, origin?: Origin][] = [
  ["Фильтр масляный", "ФМ-0750", "шт", 4, { maker: "Завод фильтров", analogs: ["ФМ-0751", "ФМ-750А"] }],
  ["Фильтр топливный", "ФТ-0412", "шт", null],
  ["Масло гидравлическое", "МГ-46", "л", 60],
  ["Рукав высокого давления", "РВД-16-900", "шт", 5],
  ["Ремкомплект гидроцилиндра", "РК-380", "компл", 2],
];

interface Store extends Omit<Warehouse, "positions"> {
  /** Whose van it is, by e-mail. */
  driver?: string;
}

const store = (number: number, name: string, kind: WarehouseKind, driver?: string): Store => ({
  id: sampleId("warehouse", number),
  name,
  kind,
  isActive: true,
  driver,
});

const [VAN, MAIN, QUARRY, OTHER_VAN] = [
  store(1, "УАЗ А 417 ТК", "VEHICLE", "engineer@service.example.com"),
  store(2, "Главный склад", "CENTRAL"),
  store(3, "Склад на карьере", "CENTRAL"),
  store(4, "Газель К 052 МН", "VEHICLE", "owner@solo.example.com"),
] as const;

interface Balance {
  warehouseId: string;
  partId: string;
  quantity: number;
  /** Held for requests. */
  reserved: number;
}

const BALANCES: [warehouse: Store, article: string, quantity: number, reserved?: number][] = [
  [MAIN, "ФМ-0750", 12],
  [MAIN, "ФТ-0412", 7],
  [MAIN, "МГ-46", 180.5],
  [MAIN, "РВД-16-900", 3],
  [QUARRY, "ФМ-0750", 4],
  [QUARRY, "МГ-46", 40],
  [QUARRY, "РВД-16-900", 1],
  [VAN, "ФМ-0750", 3, 1],
  [VAN, "МГ-46", 7.5],
  [VAN, "ФТ-0412", 0],
  [OTHER_VAN, "РВД-16-900", 2],
];

interface KnownPart extends Omit<CatalogPart, "available"> {
  /** Whose part it is alone; the others are in every company's catalog. */
  company?: CompanyKey;
}

const knownAs = (
  part: Pick<KnownPart, "id" | "article" | "name" | "unit" | "minQuantity" | "company"> & Partial<Origin>,
): KnownPart => ({ maker: null, analogs: [], isActive: true, ...part });

function sample() {
  const catalog = PARTS.map(([name, article, unit, minQuantity, origin], index) =>
    knownAs({ id: sampleId("part", index + 1), article, name, unit, minQuantity, ...origin }),
  );
  const balances = BALANCES.map(
    ([warehouse, wanted, quantity, reserved = 0]): Balance => ({
      warehouseId: warehouse.id,
      partId: catalog.find(({ article }) => article === wanted)!.id,
      quantity,
      reserved,
    }),
  );
  for (const { quantity, ...part } of factoryStock()) {
    catalog.push(knownAs({ ...part, company: "factory" }));
    balances.push({ warehouseId: MAIN.id, partId: part.id, quantity, reserved: 0 });
  }
  return { catalog, warehouses: [MAIN, QUARRY, VAN, OTHER_VAN] as Store[], balances };
}

const free = ({ quantity, reserved }: Balance) => available(quantity, reserved);

/** The company's warehouses are the same for all samples; a van belongs to its driver's company. */
export const warehousesFor = ({ stock, users }: World, { company }: Person): Store[] =>
  stock.warehouses.filter(
    ({ driver }) => !driver || users.find(({ email }) => email === driver)?.company === company,
  );

export function knownPart({ stock }: World, partId: string) {
  const known = stock.catalog.find(({ id }) => id === partId);
  if (!known) throw notFound("Позиция не найдена");
  return known;
}

/** The part with an article in the company's catalog, which a part that comes for the first time joins. */
export function cataloguedPart(
  { stock }: World,
  company: CompanyKey,
  { article, name, unit }: Pick<KnownPart, "article" | "name" | "unit">,
): string {
  const key = normalizeArticle(article);
  let part = stock.catalog.find(
    (known) => (known.company ?? company) === company && normalizeArticle(known.article) === key,
  );
  if (!part) {
    part = knownAs({ id: randomUUID(), article, name, unit, minQuantity: null, company });
    stock.catalog.push(part);
  }
  return part.id;
}

export function knownWarehouse({ stock }: World, warehouseId: string): Store {
  const known = stock.warehouses.find(({ id }) => id === warehouseId);
  if (!known) throw notFound("Склад не найден");
  return known;
}

type Place = Pick<Balance, "warehouseId" | "partId">;
type Booking = Partial<Pick<Balance, "quantity" | "reserved">>;

function balanceAfter({ stock }: World, { warehouseId, partId }: Place, change: Booking) {
  let balance = stock.balances.find((row) => row.warehouseId === warehouseId && row.partId === partId);
  if (!balance) {
    balance = { warehouseId, partId, quantity: 0, reserved: 0 };
    stock.balances.push(balance);
  }
  const quantity = round2(balance.quantity + (change.quantity ?? 0));
  const reserved = round2(balance.reserved + (change.reserved ?? 0));
  return { balance, after: { ...balance, quantity, reserved } };
}

/** Changes what a warehouse has of a part, and refuses to take more than is free there. */
export function book(world: World, place: Place, change: Booking): void {
  const { balance, after } = balanceAfter(world, place, change);
  if (free(after) < Math.min(0, free(balance)))
    throw new AppError("VALIDATION_ERROR", "На складе столько нет");
  Object.assign(balance, after);
}

/** What was counted or built in is a fact, also where the warehouse should have had less. */
export function correct(world: World, place: Place, change: Booking): void {
  const { balance, after } = balanceAfter(world, place, change);
  Object.assign(balance, after);
}

/** For steps that change more than the stock: they must not be half done when it refuses. */
export function assertFree({ stock }: World, { warehouseId, partId }: Place, quantity: number): void {
  const balance = stock.balances.find((row) => row.warehouseId === warehouseId && row.partId === partId);
  if (quantity > (balance ? free(balance) : 0))
    throw new AppError("VALIDATION_ERROR", "На складе столько нет");
}

const isFor = (user: Person, { company }: KnownPart) => !company || company === user.company;

function catalogOf({ stock }: World, user: Person): CatalogPart[] {
  const central = stock.warehouses.flatMap(({ kind, id }) => (kind === "CENTRAL" ? id : []));
  const sums = new Map<string, number>();
  for (const row of stock.balances)
    if (central.includes(row.warehouseId)) sums.set(row.partId, (sums.get(row.partId) ?? 0) + free(row));
  return stock.catalog
    .filter((known) => isFor(user, known))
    .map(({ company: _, ...known }) => {
      const sum = sums.get(known.id);
      return { ...known, available: sum === undefined ? null : round2(sum) };
    });
}

const LOTS = ["П-101", "П-102"].map((code, index) => ({
  id: sampleId("lot", index + 1),
  code,
  quantity: 1,
  blocked: index > 0,
}));

const lotsIn = ({ kind }: Store, unit: string, quantity: number) =>
  kind === "VEHICLE" && unit === "шт" && quantity > 0 ? { lots: LOTS } : {};

function stockRows(world: World, user: Person): StockRow[] {
  const parts = new Map(world.stock.catalog.map((known) => [known.id, known]));
  return warehousesFor(world, user).flatMap((warehouse) =>
    world.stock.balances
      .filter(({ warehouseId, partId }) => warehouseId === warehouse.id && isFor(user, parts.get(partId)!))
      .map((balance) => {
        const { id, article, name, unit, minQuantity } = parts.get(balance.partId)!;
        return {
          part: { id, article, name, unit, minQuantity },
          warehouse: { id: warehouse.id, name: warehouse.name, kind: warehouse.kind },
          quantity: balance.quantity,
          available: free(balance),
          negative: balance.quantity < 0,
          ...lotsIn(warehouse, unit, balance.quantity),
        };
      }),
  );
}

/** The vans of a user, and what is in them. */
export function vanOf(world: World, user: Person): Omit<VehicleStock, "refills"> {
  const vans = world.stock.warehouses.filter(({ driver }) => driver === user.email);
  const rows = vans.flatMap((van) =>
    world.stock.balances
      .filter(({ warehouseId }) => warehouseId === van.id)
      .map((balance) => {
        const { id, name, article, unit } = knownPart(world, balance.partId);
        return {
          warehouse: { id: van.id, name: van.name },
          part: { id, name, article, unit },
          available: free(balance),
          reserved: balance.reserved,
          ...lotsIn(van, unit, balance.quantity),
        };
      }),
  );
  return { warehouses: vans.map(({ id, name }) => ({ id, name })), rows };
}

/** The company's parts, its warehouses and engineers' vans. */
export const stock = subsystem(sample, (routes, world) => {
  routes.get("/parts/lookup", (c) => {
    const catalog = catalogOf(world, c.var.user);
    return c.json(c.req.query("all") ? catalog : searchParts(catalog, c.req.query("q") ?? ""));
  });

  routes.get("/parts", (c) => {
    assertMay(c.var.user, "stock:read");
    const wanted = (c.req.query("search") ?? "").toLowerCase();
    return c.json(
      catalogOf(world, c.var.user).filter(({ name, article }) =>
        `${article} ${name}`.toLowerCase().includes(wanted),
      ),
    );
  });

  routes.get("/warehouses", (c) => {
    assertMay(c.var.user, "stock:read");
    return c.json(
      warehousesFor(world, c.var.user).map(({ driver: _, ...warehouse }) => ({
        ...warehouse,
        positions: stockRows(world, c.var.user).filter((row) => row.warehouse.id === warehouse.id).length,
      })),
    );
  });

  routes.get("/stock", (c) => {
    assertMay(c.var.user, "stock:read");
    const { low, partIds, warehouseId, search = "" } = queryOf(c, stockQuerySchema);
    const text = search.toLowerCase();
    return c.json(
      stockRows(world, c.var.user).filter(
        ({ part, warehouse, available }) =>
          (!low || (part.minQuantity !== null && available < part.minQuantity)) &&
          (!partIds || partIds.includes(part.id)) &&
          (!warehouseId || warehouse.id === warehouseId) &&
          `${part.article} ${part.name}`.toLowerCase().includes(text),
      ),
    );
  });
});
