import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import {
  refillFulfilSchema,
  refillRejectSchema,
  refillSchema,
  refillsQuerySchema,
  transferSchema,
} from "@/model/parts/stockBodies";
import type { StockRefill } from "@/model/parts/stockRecords";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { once } from "../once";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { assertMay } from "./requestRules";
import { book, knownPart, knownWarehouse, vanOf } from "./stock";

type RefillRecord = StockRefill & { company: CompanyKey };

const HOUR = 3_600_000;

const partRef = (world: World, partId: string) => {
  const { id, name, article, unit } = knownPart(world, partId);
  return { id, name, article, unit };
};

function sample(world: World): RefillRecord[] {
  const orlov = world.users.find(({ email }) => email === "engineer@service.example.com")!;
  const van = vanOf(world, orlov).warehouses[0]!;
  const lineOf = (article: string, quantity: number, sent?: number) => ({
    part: partRef(world, world.stock.catalog.find((known) => known.article === article)!.id),
    quantity,
    ...(sent !== undefined && { sent }),
  });
  const refill = (
    number: number,
    hoursAgo: number,
    facts: Pick<StockRefill, "status" | "note" | "comment" | "lines">,
  ): RefillRecord => ({
    id: sampleId("refill", number),
    company: orlov.company,
    warehouse: van,
    requestedBy: { fullName: orlov.fullName },
    createdAt: new Date(Date.now() - hoursAgo * HOUR).toISOString(),
    ...facts,
  });
  return [
    refill(1, 3, {
      status: "PENDING",
      note: "На неделю ТО, к четвергу",
      comment: null,
      lines: [lineOf("ФМ-0750", 6), lineOf("РВД-16-900", 5)],
    }),
    refill(2, 170, { status: "DONE", note: null, comment: null, lines: [lineOf("МГ-46", 20, 10)] }),
    refill(3, 400, {
      status: "REJECTED",
      note: null,
      comment: "Нет на складе, привезут в пятницу",
      lines: [lineOf("РК-380", 1)],
    }),
  ];
}

/** What moves between the warehouses and into engineers' vans. */
export const stockMoves = subsystem(sample, (routes, world) => {
  /** A call whose answer was lost comes again and must not move the parts twice. */
  const onceIfKeyed = (c: Context<Env>, work: () => Promise<Response>) => {
    const key = c.req.header("Idempotency-Key");
    return key ? once(world, c, key, work) : work();
  };
  const move = (partId: string, fromId: string, toId: string, quantity: number) => {
    book(world, { warehouseId: fromId, partId }, { quantity: -quantity });
    book(world, { warehouseId: toId, partId }, { quantity });
  };

  routes.get("/stock/vehicle", (c) => {
    const { user } = c.var;
    assertMay(user, "stock:vehicle");
    const van = vanOf(world, user);
    const refills = world.stockMoves
      .filter(({ warehouse }) => van.warehouses.some(({ id }) => id === warehouse.id))
      .map(shown);
    return c.json({ ...van, refills });
  });

  routes.post("/stock/transfers", async (c) => {
    assertMay(c.var.user, "stock:write");
    const { fromId, toId, lines } = await bodyOf(c, transferSchema);
    return onceIfKeyed(c, async () => {
      for (const { partId, quantity } of lines) move(partId, fromId, toId, quantity);
      return c.json({ id: randomUUID() }, 201);
    });
  });

  routes.get("/stock/refills", (c) => {
    assertMay(c.var.user, "stock:read");
    const { status } = queryOf(c, refillsQuerySchema);
    return c.json(
      world.stockMoves
        .filter(
          (refill) =>
            refill.company === c.var.user.company && (status === "ALL" || refill.status === "PENDING"),
        )
        .map(shown),
    );
  });

  routes.post("/stock/refills", async (c) => {
    const { user } = c.var;
    assertMay(user, "stock:vehicle");
    const { warehouseId, note, lines } = await bodyOf(c, refillSchema);
    const van = vanOf(world, user).warehouses.find(({ id }) => id === warehouseId);
    if (!van) throw notFound("Склад не найден");
    return onceIfKeyed(c, async () => {
      const refill: RefillRecord = {
        id: randomUUID(),
        company: user.company,
        status: "PENDING",
        warehouse: van,
        requestedBy: { fullName: user.fullName },
        createdAt: new Date().toISOString(),
        note,
        comment: null,
        lines: lines.map(({ partId, quantity }) => ({ part: partRef(world, partId), quantity })),
      };
      world.stockMoves.unshift(refill);
      return c.json(shown(refill), 201);
    });
  });

  const pendingRefill = (c: Context<Env>) => {
    assertMay(c.var.user, "stock:write");
    const refill = world.stockMoves.find(
      ({ id, company }) => id === c.req.param("id") && company === c.var.user.company,
    );
    if (!refill) throw notFound("Запрос не найден");
    if (refill.status !== "PENDING") throw new AppError("INVALID_TRANSITION", "Запрос уже обработан");
    return refill;
  };

  routes.post("/stock/refills/:id/fulfil", async (c) => {
    const { fromId, lines } = await bodyOf(c, refillFulfilSchema);
    return onceIfKeyed(c, async () => {
      const refill = pendingRefill(c);
      knownWarehouse(world, fromId);
      const sent = new Map(lines.map(({ partId, quantity }) => [partId, quantity]));
      for (const [partId, quantity] of sent)
        if (quantity > 0) move(partId, fromId, refill.warehouse.id, quantity);
      refill.status = "DONE";
      refill.lines = refill.lines.map((line) => ({ ...line, sent: sent.get(line.part.id) ?? 0 }));
      return c.json(shown(refill));
    });
  });

  routes.post("/stock/refills/:id/reject", async (c) => {
    const { comment } = await bodyOf(c, refillRejectSchema);
    return onceIfKeyed(c, async () => {
      const refill = Object.assign(pendingRefill(c), { status: "REJECTED", comment });
      return c.json(shown(refill));
    });
  });
});

const shown = ({ company: _, ...refill }: RefillRecord): StockRefill => refill;
