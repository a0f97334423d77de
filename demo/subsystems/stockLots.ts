import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { can } from "@/model/account/rights";
import { round2 } from "@/model/money/rounding";
import { type StockLotBlockInput, stockLotBlockSchema, stockLotsQuerySchema } from "@/model/parts/lotBodies";
import { openStockLotCheckSchema } from "@/model/parts/lotCheckBodies";
import type { SharedLotInstallation } from "@/model/parts/sharedLots";
import { stockLotCodeSchema } from "@/model/parts/stockFields";
import type { StockLot } from "@/model/parts/stockLots";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { AppError } from "@/model/server/errors";
import { addDaysIso } from "@/model/time/days";
import { bodyOf, checked, type Env, notFound, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { assertMay } from "./requestRules";

export type LotRecord = StockLot & { company: CompanyKey; partId: string };

const now = () => new Date().toISOString();
export const today = () => now().slice(0, 10);

/** Parts that came back damaged wait in a lot of their own for a decision. */
export function quarantinedLot(
  lot: Pick<LotRecord, "company" | "partId" | "code" | "part" | "blockReason" | "balances"> & {
    id?: string;
    requestId: string | null;
  },
): LotRecord {
  const { requestId, ...known } = lot;
  const remaining = lot.balances.reduce((sum, { quantity }) => sum + quantity, 0);
  return {
    id: randomUUID(),
    ...known,
    blockedAt: now(),
    installations: [],
    quarantine: null,
    quarantineTask: { step: "DECIDE", dueOn: null, overdue: false, ownerId: null, requestId },
    quarantineProgress: { remaining, inRepair: 0, events: [] },
  };
}

function sample({ stock, requests }: World) {
  const partOf = (wanted: string) => {
    const { id, article, name, unit } = stock.catalog.find((known) => known.article === wanted)!;
    return { company: "service" as const, partId: id, part: { article, name, unit } };
  };
  const store = { warehouseId: sampleId("warehouse", 2), warehouseName: "Главный склад" };
  const [request] = requests;
  const overdueOn = addDaysIso(today(), -6);
  const late: SupplierReturnShipment = {
    operationId: "sample-return",
    shipmentNumber: "ТК-5180",
    sentAt: new Date(Date.now() - 30 * 86_400_000).toISOString(),
    sent: 4,
    accepted: 3,
    documentName: null,
    documentType: null,
    version: now(),
    dispute: {
      quantity: 1,
      reason: "Одна деталь потерялась в пути",
      dueOn: addDaysIso(today(), -15),
      resolvedAt: now(),
      resolution: "Поставщик пришлёт новую",
    },
    settlement: {
      outcome: "REPLACEMENT",
      dueOn: overdueOn,
      completedOn: null,
      note: null,
      ownerName: "Белова Анна Сергеевна",
      promised: 1,
      installments: [],
      changes: [],
    },
  };
  const van = { warehouseId: sampleId("warehouse", 1), warehouseName: "УАЗ А 417 ТК" };
  const inVan = (number: number, code: string, blockReason: string | null): LotRecord => ({
    id: sampleId("lot", number),
    ...partOf("ФМ-0750"),
    code,
    blockedAt: blockReason && now(),
    blockReason,
    balances: [{ ...van, quantity: 1 }],
    installations: [],
  });
  const lots: LotRecord[] = [
    quarantinedLot({
      id: sampleId("lot", 3),
      ...partOf("РВД-16-900"),
      code: "РВД-2604",
      blockReason: "Трещина на обжиме",
      balances: [{ ...store, quantity: 2 }],
      requestId: request?.id ?? null,
    }),
    {
      id: sampleId("lot", 4),
      ...partOf("ФТ-0412"),
      code: "ФТ-77",
      blockedAt: null,
      blockReason: null,
      balances: [{ ...store, quantity: 7 }],
      installations: request
        ? [
            {
              requestId: request.id,
              requestNumber: request.number,
              equipmentLabel: `${request.equipment.inventoryNumber} ${request.equipment.model}`,
              quantity: 1,
            },
          ]
        : [],
      supplierReturns: [late],
    },
    inVan(1, "П-101", null),
    inVan(2, "П-102", "Завод проверяет партию"),
  ];
  const shared: (SharedLotInstallation & { code: string })[] = [
    {
      code: "ГН-300",
      stockMoveId: sampleId("stockMove", 1),
      equipmentLabel: "БЛ-201 ЭГ-380",
      article: "ГН-112",
      name: "Гидронасос",
      unit: "шт",
      quantity: 1,
      issuedAt: now(),
    },
  ];
  return { lots, shared };
}

/** The company's lot that the call names. */
export function lotOf({ stockLots }: World, c: Context<Env>): LotRecord {
  const lot = stockLots.lots.find(({ id }) => id === c.req.param("id"));
  if (lot?.company !== c.var.user.company) throw notFound("Партия не найдена");
  return lot;
}

/** The shipment with what follows from its dates and quantities. */
export function shownShipment({ settlement, ...shipment }: SupplierReturnShipment): SupplierReturnShipment {
  if (!settlement) return shipment;
  const { dueOn, completedOn, outcome, promised, installments = [], escalation, followUp } = settlement;
  const received = round2(installments.reduce((sum, { amount }) => sum + amount, 0));
  const overdue = outcome !== "REFUSED" && !completedOn && dueOn !== null && dueOn < today();
  return {
    ...shipment,
    settlement: {
      ...settlement,
      overdue,
      canEscalate: overdue && !escalation,
      ...(promised !== undefined && { received, remaining: round2(promised - received) }),
      ...(followUp && {
        followUp: { ...followUp, overdue: !followUp.completedAt && followUp.dueOn < today() },
      }),
    },
  };
}

const shown = ({ company: _, partId: __, ...lot }: LotRecord): StockLot => ({
  ...lot,
  ...(lot.supplierReturns && { supplierReturns: lot.supplierReturns.map(shownShipment) }),
});

/** Which shipments a list of open obligations holds, if it is one. */
function taskFilter(query: ReturnType<typeof stockLotsQuerySchema.parse>, userId: string) {
  const { overdueSettlements, escalatedSettlements, supplierTasks } = query;
  if (!overdueSettlements && !escalatedSettlements && !supplierTasks) return null;
  return ({ settlement }: SupplierReturnShipment) => {
    const task = settlement?.followUp;
    if (overdueSettlements) return !!settlement?.overdue;
    if (escalatedSettlements) return !!settlement?.escalation && !settlement.completedOn;
    if (supplierTasks === "review") return !!task?.completedAt && !task.approvedAt;
    return !!task?.reworkComment && !task.completedAt && task.assigneeId === userId;
  };
}

type Decision = Extract<StockLotBlockInput, { quantity?: unknown }>;

function decide(lot: LotRecord, { action, reason, quantity: given, operationId }: Decision): void {
  const { quarantineProgress: progress } = lot;
  if (!progress || !lot.blockedAt) throw new AppError("INVALID_TRANSITION", "Партия не в карантине");
  if (operationId && progress.events.some((event) => event.operationId === operationId)) return;
  const { remaining, inRepair } = progress;
  const most = {
    RESTORE: inRepair,
    SEND_REPAIR: remaining - inRepair,
    RETURN_SUPPLIER: remaining,
    WRITE_OFF: remaining,
  };
  const quantity = given ?? most[action];
  if (quantity > most[action]) throw new AppError("INVALID_TRANSITION", "В карантине столько нет");
  const decision = { action, reason, at: now() };
  lot.quarantine = decision;
  progress.events.push({ ...decision, quantity, ...(operationId && { operationId }) });
  if (action === "SEND_REPAIR") {
    progress.inRepair = round2(inRepair + quantity);
    return;
  }
  progress.remaining = round2(remaining - quantity);
  progress.inRepair =
    action === "RESTORE" ? round2(inRepair - quantity) : Math.min(inRepair, progress.remaining);
  if (action !== "RESTORE") takeFrom(lot, quantity);
  if (action === "RETURN_SUPPLIER") {
    const shipment = { operationId: operationId ?? randomUUID(), shipmentNumber: null, sentAt: decision.at };
    lot.supplierReturns = [
      ...(lot.supplierReturns ?? []),
      { ...shipment, sent: quantity, accepted: 0, version: now() },
    ];
  }
  if (progress.remaining === 0) endQuarantine(lot);
}

function takeFrom(lot: LotRecord, quantity: number): void {
  let rest = quantity;
  for (const balance of lot.balances) {
    const taken = Math.min(rest, balance.quantity);
    balance.quantity = round2(balance.quantity - taken);
    rest = round2(rest - taken);
  }
  lot.balances = lot.balances.filter((balance) => balance.quantity > 0);
}

function endQuarantine(lot: LotRecord): void {
  delete lot.quarantineTask;
  if (lot.balances.length > 0) {
    delete lot.quarantine;
    lot.blockedAt = null;
    lot.blockReason = null;
  }
}

/** The lots of the company's parts, its quarantine, and where a factory's lots went. */
export const stockLots = subsystem(sample, (routes, world) => {
  routes.get("/stock/lots", (c) => {
    const { user } = c.var;
    assertMay(user, "stock:read");
    const query = queryOf(c, stockLotsQuerySchema);
    const lots = world.stockLots.lots
      .filter(({ company, code, partId }) => {
        const isNamed = (!query.code || code === query.code) && (!query.partId || partId === query.partId);
        return company === user.company && isNamed;
      })
      .map(shown);
    const filter = taskFilter(query, user.id);
    if (!filter)
      return c.json(query.supplierReturns ? lots.filter((lot) => lot.supplierReturns?.length) : lots);
    const open = lots.map((lot) => ({ ...lot, supplierReturns: lot.supplierReturns?.filter(filter) ?? [] }));
    return c.json(open.filter((lot) => lot.supplierReturns.length > 0));
  });

  routes.get("/stock/quarantine", (c) => {
    const { company } = c.var.user;
    assertMay(c.var.user, "stock:read");
    const lots = world.stockLots.lots.filter((lot) => lot.company === company && lot.quarantineTask);
    const owners = world.users.filter(
      (user) => user.company === company && can(user.role, "stock:write", COMPANIES[company].mode),
    );
    return c.json({ lots: lots.map(shown), owners: owners.map(({ id, fullName }) => ({ id, fullName })) });
  });

  routes.patch("/stock/lots/:id", async (c) => {
    assertMay(c.var.user, "stock:write");
    const body = await bodyOf(c, stockLotBlockSchema);
    const lot = lotOf(world, c);
    if (body.action === "BLOCK") Object.assign(lot, { blockedAt: now(), blockReason: body.reason });
    else if (body.action === "UNBLOCK") Object.assign(lot, { blockedAt: null, blockReason: null });
    else if (body.action !== "PLAN") decide(lot, body);
    else if (lot.quarantineTask) {
      const { ownerId, dueOn, step } = body;
      Object.assign(lot.quarantineTask, { ownerId, dueOn, step, overdue: dueOn < today() });
    }
    return c.json(shown(lot));
  });

  routes.get("/stock/lots/shared", (c) => {
    assertMay(c.var.user, "stock:read");
    const code = checked(stockLotCodeSchema, c.req.query("code"));
    const found =
      c.var.user.company === "factory" ? world.stockLots.shared.filter((row) => row.code === code) : [];
    return c.json(found.map(({ code: _, ...row }) => row));
  });

  routes.post("/stock/lots/shared/:moveId/check", async (c) => {
    assertMay(c.var.user, "claim:decide");
    await bodyOf(c, openStockLotCheckSchema);
    const row = world.stockLots.shared.find(({ stockMoveId }) => stockMoveId === c.req.param("moveId"));
    if (!row) throw notFound("Установка не найдена");
    row.checkStatus = "PENDING";
    return c.json({}, 201);
  });
});
