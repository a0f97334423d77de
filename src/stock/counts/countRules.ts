import {
  STOCK_CELL_COUNT_LABELS,
  type StockCellCount,
  type StockCellCountEdit,
  type StockCellCountStart,
  type StockCellLine,
  stockCellCountEdit,
  stockCellTotal,
} from "@/model/parts/cellCounts";
import type { StockRow } from "@/model/parts/stockRecords";
import { parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";

export const sheetTitle = ({ part, warehouse, lot, status }: StockCellCount) =>
  dots(part.article, warehouse.name, lot?.code, STOCK_CELL_COUNT_LABELS[status]);

export function sheetLines({ part, warehouse, lot, expected, lines }: StockCellCount): Line[] {
  const total = stockCellTotal(lines);
  // In whole hundredths: 10.1 - 10 is a little less than 0.1.
  const difference = (Math.round(total * 100) - Math.round(expected * 100)) / 100;
  return [
    dots(part.name, warehouse.name, lot && `Партия ${lot.code}`),
    dots(
      `По учёту ${formatNumber(expected)}`,
      `По ячейкам ${formatNumber(total)}`,
      `Разница ${formatNumber(difference)} ${part.unit}`,
    ),
  ];
}

type Recount = NonNullable<StockCellCount["recounts"]>[number];

export const recountLines = ({ reason, cells }: Recount): Line[] => [
  dots("Повторный пересчёт", reason),
  ...cells.map(
    ({ code, quantity, corrected }): Line => ({
      text: dots(
        code,
        `${formatNumber(quantity)} → ${corrected === null ? "Ждёт пересчёта" : formatNumber(corrected)}`,
      ),
      kind: "secondary",
    }),
  ),
];

/** The cells that a manager wants to have counted again; nothing while the sheet was never sent back. */
export const lastRecount = ({ recounts }: StockCellCount): Recount | undefined => recounts?.at(-1);

const isSameCode = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

type Step<Edit> = Edit extends { action: "SAVE" | "RECOUNT" } ? never : Omit<Edit, "version" | "lines">;
/** What is done to a sheet, as long as it is not known which version of it that meets. */
export type CountStep =
  ({ action: "COUNT" } & StockCellLine) | { action: "REMOVE"; code: string } | Step<StockCellCountEdit>;

/** What goes out for a step on the sheet as it is now. */
export function editOf(sheet: StockCellCount, step: CountStep): StockCellCountEdit {
  const { version, lines } = sheet;
  const othersThan = (code: string) => lines.filter((line) => !isSameCode(line.code, code));
  switch (step.action) {
    case "COUNT": {
      const { code, quantity } = step;
      if (lastRecount(sheet)) return { action: "RECOUNT", version, code, quantity };
      return { action: "SAVE", version, lines: [...othersThan(code), { code, quantity }] };
    }
    case "REMOVE":
      return { action: "SAVE", version, lines: othersThan(step.code) };
    case "SUBMIT":
      return { ...step, version, lines };
    default:
      return { ...step, version };
  }
}

/** The count of a cell as typed; nothing while it can't be kept. */
export function countedCell(
  sheet: StockCellCount,
  { code: typedCode, quantity: typed }: Typed<"code" | "quantity">,
): CountStep | null {
  const quantity = parseDecimal(typed);
  if (quantity === null) return null;
  const step = { action: "COUNT", code: typedCode.trim(), quantity } as const;
  const again = lastRecount(sheet)?.cells;
  if (again && !again.some(({ code }) => code === step.code)) return null;
  return stockCellCountEdit.safeParse(editOf(sheet, step)).success ? step : null;
}

const holds = ({ lines }: StockCellCount, { code, quantity }: StockCellLine) =>
  lines.some((line) => isSameCode(line.code, code.trim()) && line.quantity === quantity);

/** Whether the sheet has a cell as it is typed. */
export function isKept(
  sheet: StockCellCount,
  { code, quantity: typed }: Typed<"code" | "quantity">,
): boolean {
  const quantity = parseDecimal(typed);
  return quantity !== null && holds(sheet, { code, quantity });
}

/** Whether a step shows in the sheet, which was `before` at the press. */
export function isChangedSo(
  sheet: StockCellCount,
  before: StockCellCount | undefined,
  step: CountStep,
): boolean {
  if (!before || sheet.version <= before.version) return false;
  switch (step.action) {
    case "COUNT":
      return holds(sheet, step);
    case "REMOVE":
      return !sheet.lines.some(({ code }) => isSameCode(code, step.code));
    case "RETURN":
      return (
        lastRecount(sheet)?.reason === step.reason.trim() &&
        step.codes.every((code) => lastRecount(sheet)?.cells.some((cell) => cell.code === code))
      );
    default:
      return sheet.status === STATUS_AFTER[step.action];
  }
}
const STATUS_AFTER = { SUBMIT: "SUBMITTED", APPROVE: "APPROVED", CANCEL: "CANCELLED" } as const;

/** Whether a manager may get the sheet: nothing is left to count. */
export const isCounted = (sheet: StockCellCount): boolean =>
  sheet.lines.length > 0 && !lastRecount(sheet)?.cells.some(({ corrected }) => corrected === null);

export const positionTitle = ({ part, warehouse }: StockRow) => dots(part.article, part.name, warehouse.name);

/** What a new sheet is to count. */
export interface Counted extends Pick<StockRow, "part" | "warehouse"> {
  lot?: { id: string; code: string };
}

export const startBody = ({ part, warehouse, lot }: Counted): StockCellCountStart => ({
  warehouseId: warehouse.id,
  partId: part.id,
  ...(lot && { lotId: lot.id }),
});

export const isCountOf = (sheet: StockCellCount, { part, warehouse, lot }: Counted) =>
  sheet.part.article === part.article &&
  sheet.warehouse.name === warehouse.name &&
  sheet.lot?.code === lot?.code;

/** The ways to count a position: as a whole, or one of its lots that may be issued. */
export function countChoices({ part, warehouse, lots = [] }: StockRow): { title: string; start: Counted }[] {
  const start = { part, warehouse };
  return [
    { title: "Пересчитать всю позицию", start },
    ...lots
      .filter(({ blocked }) => !blocked)
      .map(({ id, code }) => ({
        title: `Пересчитать партию ${code}`,
        start: { ...start, lot: { id, code } },
      })),
  ];
}
