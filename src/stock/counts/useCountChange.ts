import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Question } from "@/device/dialogType";
import type { StockCellCount, StockCellCountEdit, StockCellCountStart } from "@/model/parts/cellCounts";
import { useChange } from "@/ui/useChange";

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

/** Starts a count, or changes the sheet of the given id. */
export function useCountChange(done: (sheet: StockCellCount) => void, sheetId?: string) {
  const queries = useQueryClient();
  return useChange({
    ask: (body: StockCellCountStart | StockCellCountEdit) =>
      ("action" in body && QUESTIONS[body.action]) || false,
    send: (body) =>
      sheetId === undefined
        ? api<StockCellCount>(PATH, { method: "POST", body })
        : api<StockCellCount>(at("stock", "cell-counts", sheetId), { method: "PUT", body }),
    // A refused one may mean that a colleague was first: the next press sends the version on the screen.
    refresh: [["stock"]],
    refused: ["Пересчёт по ячейкам", "Проверьте связь"],
    done: (sheet) => {
      queries.setQueryData(cellCounts().queryKey, (known = []) => [
        sheet,
        ...known.filter(({ id }) => id !== sheet.id),
      ]);
      done(sheet);
    },
  });
}
