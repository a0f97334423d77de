/*
 * Records what happens to parts sent back to a supplier: what was accepted, a dispute, the
 * settlement and, once that is escalated, a follow-up task. A handler finds the shipment, works
 * out the new part of it and hands that to change, which checks the version the client saw, writes
 * and stamps a new version. The three form routes store their file after that, so a refused change
 * leaves the papers alone. A settlement starts with PLAN, and the other actions build on it.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { z } from "zod";
import {
  stockReturnShipmentSchema,
  supplierFollowUpInputSchema,
  supplierReturnDisputeSchema,
  supplierReturnDocumentQuerySchema,
  supplierSettlementInputSchema,
} from "@/model/parts/supplierReturnBodies";
import type { SupplierReturnSettlement, SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { canManageSupplierFollowUp } from "@/model/parts/supplierSettlements";
import { AppError } from "@/model/server/errors";
import { bodyOf, checked, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { assertMay } from "./requestRules";
import { lotOf, shownShipment } from "./stockLots";
import type { Person } from "./users";

const PATH = "/stock/lots/:id/supplier-returns/:operationId";
const now = () => new Date().toISOString();
/**
 * No file gives an empty object, so spreading it keeps the document name that is already there.
 */
const named = (file: File | null) => (file ? { documentName: file.name, documentType: file.type } : {});

/** The papers by the ids of what they belong to. */
const sample = () => ({ papers: new Map<string, File>() });

type Settling = z.output<typeof supplierSettlementInputSchema>;

/**
 * Builds the next settlement without touching the shipment; if change then finds a stale version,
 * nothing has been altered.
 */
function settle(
  { settlement }: SupplierReturnShipment,
  body: Settling,
  user: Person,
  file: File | null,
): SupplierReturnSettlement {
  if (body.action === "PLAN") {
    const { outcome, dueOn = null, promised } = body;
    // The old settlement is spread over the defaults and under the new terms. Planning again thus
    // keeps installments, changes, note and owner, but replaces outcome and due date and reopens a
    // completed settlement. A promised sum that is not given stays as it was.
    return {
      installments: [],
      changes: [],
      note: null,
      ownerName: user.fullName,
      ...settlement,
      outcome,
      dueOn,
      completedOn: null,
      ...(promised !== undefined && { promised }),
    };
  }
  if (!settlement) throw new AppError("INVALID_TRANSITION", "Сначала запишите решение поставщика");
  const { dueOn, changes = [], installments = [], promised = 0 } = settlement;
  if (body.action === "ESCALATE") {
    const escalation = {
      at: now(),
      by: user.id,
      missedDueOn: dueOn ?? now().slice(0, 10),
      reason: body.reason,
    };
    return { ...settlement, escalation };
  }
  if (body.action === "RESCHEDULE") {
    // With no earlier due date, from equals to, so that an entry in the history has both ends.
    const change = { from: dueOn ?? body.dueOn, to: body.dueOn, reason: body.reason, at: now() };
    return { ...settlement, dueOn: body.dueOn, changes: [...changes, change] };
  }
  const { completedOn, note } = body;
  if (body.action === "COMPLETE") return { ...settlement, completedOn, note, ...named(file) };
  const received = [
    ...installments,
    { id: randomUUID(), completedOn, amount: body.amount, note, ...named(file) },
  ];
  // With 10000 promised, 6000 leaves the settlement open and a further 4000 completes it on that
  // payment's date. With nothing promised the target is 0, so the first payment is enough.
  const isWhole = received.reduce((sum, { amount }) => sum + amount, 0) >= promised;
  return { ...settlement, installments: received, ...(isWhole && { completedOn }) };
}

/** Parts on their way back to suppliers, until those have made good for them. */
export const supplierReturns = subsystem(sample, (routes, world) => {
  const shipmentOf = (c: Context<Env>): SupplierReturnShipment => {
    const lot = lotOf(world, c);
    const shipment = lot.supplierReturns?.find(
      ({ operationId }) => operationId === c.req.param("operationId"),
    );
    if (!shipment) throw notFound("Отправка не найдена");
    return shipment;
  };
  const change = (
    shipment: SupplierReturnShipment,
    previousVersion: string | undefined,
    changed: Partial<SupplierReturnShipment>,
  ) => {
    if (previousVersion !== shipment.version)
      throw new AppError("STALE_VERSION", "Возврат изменили, пока вы его смотрели. Откройте форму заново");
    // At least one millisecond past the last version, so two changes within the same millisecond
    // still get different versions. A missing version counts as 1970, the zero of the clock.
    const next = Math.max(Date.now(), Date.parse(shipment.version ?? "1970") + 1);
    Object.assign(shipment, changed, { version: new Date(next).toISOString() });
    return shownShipment(shipment);
  };
  const formOf = async <S extends z.ZodType>(c: Context<Env>, schema: S) => {
    assertMay(c.var.user, "stock:write");
    // The file is taken out before the schema sees the fields; plain text in its place counts as
    // no file.
    const { file, ...fields } = await c.req.parseBody();
    return { fields: checked(schema, fields), file: file instanceof File ? file : null };
  };
  // One paper per operation and kind: a new waybill replaces the old one.
  const keep = (c: Context<Env>, kind: string, file: File | null) =>
    file && world.supplierReturns.papers.set(`${c.req.param("operationId")} ${kind}`, file);

  routes.post(PATH, async (c) => {
    const { fields, file } = await formOf(c, stockReturnShipmentSchema);
    const { shipmentNumber, accepted, previousVersion } = fields;
    const shipment = shipmentOf(c);
    if (accepted > shipment.sent) throw new AppError("INVALID_TRANSITION", "Принято больше, чем отправлено");
    const answer = change(shipment, previousVersion, { shipmentNumber, accepted, ...named(file) });
    keep(c, "waybill", file);
    return c.json(answer);
  });

  routes.post(`${PATH}/dispute`, async (c) => {
    const { fields, file } = await formOf(c, supplierReturnDisputeSchema);
    const shipment = shipmentOf(c);
    const { dispute } = shipment;
    const { previousVersion, reason } = fields;
    if (fields.action === "RESOLVE" && !dispute) throw new AppError("INVALID_TRANSITION", "Спора нет");
    // OPEN starts afresh and drops an earlier resolution, while RESOLVE keeps the dispute's fields
    // and adds the outcome.
    const changed =
      fields.action === "OPEN"
        ? { quantity: fields.quantity, reason, dueOn: fields.dueOn }
        : { ...dispute!, resolvedAt: now(), resolution: reason };
    const answer = change(shipment, previousVersion, { dispute: { ...changed, ...named(file) } });
    keep(c, "dispute", file);
    return c.json(answer);
  });

  routes.post(`${PATH}/settlement`, async (c) => {
    const { fields, file } = await formOf(c, supplierSettlementInputSchema);
    const shipment = shipmentOf(c);
    const settlement = settle(shipment, fields, c.var.user, file);
    const answer = change(shipment, fields.previousVersion, { settlement });
    // settle puts the new installment last. Its paper goes under its own id, so that payments do
    // not overwrite each other's; other actions share the settlement key.
    const installment = fields.action === "INSTALLMENT" && settlement.installments?.at(-1)?.id;
    keep(c, installment || "settlement", file);
    return c.json(answer);
  });

  routes.put(`${PATH}/follow-up`, async (c) => {
    const { user } = c.var;
    const { previousVersion, ...body } = await bodyOf(c, supplierFollowUpInputSchema);
    const shipment = shipmentOf(c);
    const { settlement } = shipment;
    if (!settlement?.escalation)
      throw new AppError("INVALID_TRANSITION", "Обязательство не передано руководителю");
    const { followUp: task } = settlement;
    // The assignee may report their task done without a managing role, which every other case
    // needs.
    const isOwn = body.action === "DONE" && task?.assigneeId === user.id;
    if (!isOwn && !canManageSupplierFollowUp(user.role)) throw new AppError("FORBIDDEN", "Недостаточно прав");
    const follow = (followUp: SupplierReturnSettlement["followUp"]) =>
      c.json(change(shipment, previousVersion, { settlement: { ...settlement, followUp } }));
    if (body.action === "ASSIGN") {
      const { assigneeId, dueOn, decision } = body;
      const assigneeName = world.users.find(({ id }) => id === assigneeId)?.fullName;
      return follow({ assigneeId, assigneeName, dueOn, decision, assignedAt: now(), overdue: false });
    }
    if (!task) throw new AppError("INVALID_TRANSITION", "Поручения нет");
    if (body.action === "DONE") return follow({ ...task, result: body.result, completedAt: now() });
    if (body.action === "APPROVE") return follow({ ...task, approvedAt: now() });
    // Sending back removes completedAt, which makes the task open again, but keeps the earlier
    // result.
    const { completedAt: _, ...open } = task;
    return follow({ ...open, dueOn: body.dueOn, reworkComment: body.comment });
  });

  routes.get(`${PATH}/document`, (c) => {
    assertMay(c.var.user, "stock:read");
    const { kind = "waybill", installmentId } = queryOf(c, supplierReturnDocumentQuerySchema);
    const { operationId } = shipmentOf(c);
    // The same key as in keep: an installment's id wins over the kind.
    const paper = world.supplierReturns.papers.get(`${operationId} ${installmentId ?? kind}`);
    if (!paper) throw notFound("Документ не найден");
    return new Response(paper);
  });

  routes.get("/stock/supplier-follow-up-staff", (c) => {
    const staff = world.users.filter(
      ({ company, role }) => company === c.var.user.company && role !== "ENGINEER",
    );
    return c.json(staff.map(({ id, fullName }) => ({ id, fullName })));
  });
});
