import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { putAnswer } from "@/core/putAnswer";
import { read } from "@/core/read";
import { taken } from "@/core/taken";
import type { Question } from "@/device/dialogType";
import type { StockCellCount, StockCellCountEdit, StockCellCountStart } from "@/model/parts/cellCounts";
import type { FormStore } from "@/ui/formStore";
import { useChange } from "@/ui/useChange";
import { isChangedSo, isKept } from "./countRules";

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

/** Starts a count, or changes the sheet of the given id. What was typed of a cell goes once it is kept. */
export function useCountChange(
  done: (sheet: StockCellCount) => void,
  sheetId?: string,
  cell?: FormStore<keyof typeof NO_CELL>,
) {
  const queries = useQueryClient();
  return useChange({
    ask: (body: StockCellCountStart | StockCellCountEdit) =>
      ("action" in body && QUESTIONS[body.action]) || false,
    send: (body, { key }) =>
      sheetId === undefined
        ? api<StockCellCount>(PATH, { method: "POST", body, idempotencyKey: key })
        : api<StockCellCount>(at("stock", "cell-counts", sheetId), { method: "PUT", body }),
    taken: (body) =>
      "action" in body
        ? taken(cellCounts(), (sheets) => sheets.find((one) => one.id === sheetId && isChangedSo(one, body)))
        : "repeatable",
    // A refused one may mean that a colleague was first: the next press sends the version on the screen.
    refresh: [["stock"]],
    refused: ["Пересчёт по ячейкам", "Проверьте связь"],
    done: (sheet) => {
      // Whoever stands at the shelves may have begun with the next cell.
      if (cell && isKept(sheet, cell.get())) cell.fill(NO_CELL);
      const { queryKey } = cellCounts();
      const others = queries.getQueryData(queryKey)?.filter(({ id }) => id !== sheet.id) ?? [];
      putAnswer(queries, queryKey, [sheet, ...others]);
      done(sheet);
    },
  });
}
