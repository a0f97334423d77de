/*
 * Keeps count sheets in memory and leads them from DRAFT through SUBMITTED to APPROVED, with
 * CANCELLED as the other end and a return to DRAFT for recounting. A sheet takes its expected
 * quantity from the stock balance or the lot when it is opened. An edit first passes assertStep,
 * then edited turns it into a patch, which is merged into the sheet together with a higher
 * version. Approving a sheet without a lot also hands the difference to the stock.
 */
import { randomUUID } from "node:crypto";
import {
  canReviewStockCellCount,
  type StockCellCount,
  type StockCellCountEdit,
  stockCellCountEdit,
  stockCellCountStart,
  stockCellTotal,
} from "@/model/parts/cellCounts";
import { AppError } from "@/model/server/errors";
import { bodyOf, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { assertMay } from "./requestRules";
import { correct, knownPart, knownWarehouse } from "./stock";
import type { Person } from "./users";

/**
 * The three added fields serve the server's lookups and the stock correction; shown takes them off
 * again before an answer.
 */
interface Sheet extends StockCellCount {
  company: CompanyKey;
  partId: string;
  warehouseId: string;
}

/**
 * Seeds one sheet that waits for review: its cells hold 120 + 58.5 = 178.5 against 180.5 expected,
 * so 2 are short. The stock must already hold this article and a CENTRAL warehouse, or the
 * destructuring throws at start.
 */
const sample = ({ stock }: World): { sheets: Sheet[] } => {
  const { id: partId, article, name, unit } = stock.catalog.find((known) => known.article === "МГ-46")!;
  const { id: warehouseId, name: warehouse } = stock.warehouses.find(({ kind }) => kind === "CENTRAL")!;
  const handedIn: Sheet = {
    company: "service",
    partId,
    warehouseId,
    id: randomUUID(),
    status: "SUBMITTED",
    version: 3,
    part: { article, name, unit },
    warehouse: { name: warehouse },
    lot: null,
    expected: 180.5,
    lines: [
      { code: "Бочка 1", quantity: 120 },
      { code: "Бочка 2", quantity: 58.5 },
    ],
    recounts: [],
  };
  return { sheets: [handedIn] };
};

/**
 * The one status from which each action may start. CANCEL is absent because it may start from two.
 */
const STATUS_FOR = {
  SAVE: "DRAFT",
  RECOUNT: "DRAFT",
  SUBMIT: "DRAFT",
  APPROVE: "SUBMITTED",
  RETURN: "SUBMITTED",
};

/**
 * Refuses an edit before anything is changed. The version is compared first, so someone who looks
 * at an old sheet hears that it changed, even where its status no longer fits either.
 */
function assertStep(sheet: Sheet, { action, version }: StockCellCountEdit, user: Person): void {
  if (version !== sheet.version)
    throw new AppError("STALE_VERSION", "Ведомость изменили, пока вы её смотрели");
  const expected = action === "CANCEL" ? ["DRAFT", "SUBMITTED"] : [STATUS_FOR[action]];
  if (!expected.includes(sheet.status))
    throw new AppError("INVALID_TRANSITION", "Ведомость уже на другом шаге");
  // The right depends on the sheet's status, not on the action: cancelling a draft takes
  // stock:write, cancelling a submitted sheet takes a reviewer's role.
  if (sheet.status === "DRAFT") assertMay(user, "stock:write");
  else if (!canReviewStockCellCount(user.role)) throw new AppError("FORBIDDEN", "Недостаточно прав");
}

/**
 * Builds only the fields that change and leaves the sheet itself alone; the caller merges them and
 * raises the version.
 */
function edited(sheet: Sheet, edit: StockCellCountEdit): Partial<Sheet> {
  const { lines, recounts = [] } = sheet;
  switch (edit.action) {
    case "SAVE":
      return { lines: edit.lines };
    case "SUBMIT":
      return { lines: edit.lines, status: "SUBMITTED" };
    case "APPROVE":
      return { status: "APPROVED" };
    case "CANCEL":
      return { status: "CANCELLED" };
    case "RETURN": {
      // Only the cells named in the edit go into the new round. Each keeps its first quantity
      // beside an empty corrected, while the sheet's own lines stay as they were.
      const cells = lines
        .filter(({ code }) => edit.codes.includes(code))
        .map((line) => ({ ...line, corrected: null }));
      const recount = { reason: edit.reason, returnedAt: new Date().toISOString(), cells };
      return { status: "DRAFT", recounts: [...recounts, recount] };
    }
    case "RECOUNT": {
      const { code, quantity } = edit;
      // A correction belongs to the last round alone; earlier rounds stay as history. With no
      // rounds the list stays empty, and only the line below takes the new quantity.
      const corrected = recounts.map((recount, index) => {
        if (index < recounts.length - 1) return recount;
        const cells = recount.cells.map((cell) =>
          cell.code === code ? { ...cell, corrected: quantity } : cell,
        );
        return { ...recount, cells };
      });
      return {
        lines: lines.map((line) => (line.code === code ? { code, quantity } : line)),
        recounts: corrected,
      };
    }
  }
}

const shown = ({ company: _, partId: _part, warehouseId: _warehouse, ...sheet }: Sheet): StockCellCount =>
  sheet;

/** Counts of what lies in the cells of a warehouse. */
export const cellCounts = subsystem(sample, (routes, world) => {
  routes.get("/stock/cell-counts", (c) => {
    assertMay(c.var.user, "stock:read");
    return c.json(world.cellCounts.sheets.filter(({ company }) => company === c.var.user.company).map(shown));
  });

  routes.post("/stock/cell-counts", async (c) => {
    const { user } = c.var;
    assertMay(user, "stock:write");
    const { partId, warehouseId, lotId } = await bodyOf(c, stockCellCountStart);
    // A balance row for the part in this warehouse is required even when a single lot is counted.
    const balance = world.stock.balances.find(
      (row) => row.partId === partId && row.warehouseId === warehouseId,
    );
    const lot = world.stockLots.lots.find(({ id }) => id === lotId);
    if (!balance || (lotId && !lot)) throw notFound("Позиция не найдена");
    const { article, name, unit } = knownPart(world, partId);
    // The expected quantity is fixed here and not read again later. A lot without a row in this
    // warehouse starts from 0, not from the balance of the whole part.
    const sheet: Sheet = {
      company: user.company,
      partId,
      warehouseId,
      id: randomUUID(),
      status: "DRAFT",
      version: 1,
      part: { article, name, unit },
      warehouse: { name: knownWarehouse(world, warehouseId).name },
      lot: lot ? { code: lot.code } : null,
      expected: lot
        ? (lot.balances.find((row) => row.warehouseId === warehouseId)?.quantity ?? 0)
        : balance.quantity,
      lines: [],
    };
    // New sheets go to the front, so the list shows the latest first.
    world.cellCounts.sheets.unshift(sheet);
    return c.json(shown(sheet), 201);
  });

  routes.put("/stock/cell-counts/:id", async (c) => {
    const edit = await bodyOf(c, stockCellCountEdit);
    const sheet = world.cellCounts.sheets.find(({ id }) => id === c.req.param("id"));
    // An unknown id gives undefined here, which differs from the company too, so a missing sheet
    // and another company's sheet get the same answer.
    if (sheet?.company !== c.var.user.company) throw notFound("Ведомость не найдена");
    assertStep(sheet, edit, c.var.user);
    // Raising the version makes a second edit sent with the old number fail in assertStep, so an
    // approval cannot be repeated.
    Object.assign(sheet, edited(sheet, edit), { version: sheet.version + 1 });
    // Those of a single lot stand beside the balance.
    if (edit.action === "APPROVE" && !sheet.lot)
      correct(world, sheet, { quantity: stockCellTotal(sheet.lines) - sheet.expected });
    return c.json(shown(sheet));
  });
});
