import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { appears, taken } from "@/core/taken";
import type { Question } from "@/device/dialogType";
import type { StockCellCount, StockCellCountEdit } from "@/model/parts/cellCounts";
import type { FormStore } from "@/ui/formStore";
import { useChange } from "@/ui/useChange";
import { type Counted, isChangedSo, isCountOf, isKept, startBody } from "./countRules";

const PATH = at("stock", "cell-counts");

export const cellCounts = () => read<StockCellCount[]>(["stock", "cell-counts"], PATH);

const QUESTIONS: Partial<Record<StockCellCountEdit["action"], Question>> = {
  SUBMIT: {
    title: "Все ячейки пересчитаны?",
    text: "После передачи ведомость проверит руководитель.",
    yes: "Передать",
    no: "Продолжить пересчёт",
  },
  CANCEL: {
    title: "Отменить ведомость?",
    text: "Сохранённые количества останутся в истории пересчёта.",
    yes: "Отменить",
    no: "Назад",
    destructive: true,
  },
};

export const NO_CELL = { code: "", quantity: "" };

const REFUSED = ["Пересчёт по ячейкам", "Проверьте связь"] as const;

export const useCountStart = (done: (sheet: StockCellCount) => void) =>
  useChange({
    send: (counted: Counted, { key }) =>
      api<StockCellCount>(PATH, { method: "POST", body: startBody(counted), idempotencyKey: key }),
    taken: (counted) =>
      appears(
        cellCounts(),
        (sheets) => sheets,
        (sheet) => isCountOf(sheet, counted),
      ),
    refused: REFUSED,
    done,
  });

/** Changes a sheet. What was typed of a cell goes once it is kept. */
export const useCountChange = (
  sheetId: string,
  done: (sheet: StockCellCount) => void,
  cell?: FormStore<keyof typeof NO_CELL>,
) =>
  useChange({
    ask: (body: StockCellCountEdit) => QUESTIONS[body.action] ?? false,
    send: (body) => api<StockCellCount>(at("stock", "cell-counts", sheetId), { method: "PUT", body }),
    taken: (body) =>
      taken(cellCounts(), (sheets) => sheets.find((one) => one.id === sheetId && isChangedSo(one, body))),
    refresh: [["stock"]],
    refused: REFUSED,
    done: (sheet) => {
      // Whoever stands at the shelves may have begun with the next cell.
      if (cell && isKept(sheet, cell.get())) cell.fill(NO_CELL);
      done(sheet);
    },
  });
