/*
 * Starts count sheets and changes existing ones. Both hooks give useChange a way to send and a
 * check that looks for the effect in the cellCounts list, for when the answer was lost. A step
 * becomes a request body only at sending, when editOf adds the version of the sheet.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { appears, taken } from "@/core/taken";
import type { Question } from "@/device/dialogType";
import type { StockCellCount } from "@/model/parts/cellCounts";
import type { FormStore } from "@/ui/formStore";
import { useChange } from "@/ui/useChange";
import {
  type Counted,
  type CountStep,
  editOf,
  isChangedSo,
  isCountOf,
  isKept,
  startBody,
} from "./countRules";

const PATH = at("stock", "cell-counts");

export const cellCounts = () => read<StockCellCount[]>(["stock", "cell-counts"], PATH);

/**
 * Steps without an entry here go out without a question.
 */
const QUESTIONS: Partial<Record<CountStep["action"], Question>> = {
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
    // The same key on a repeated POST is what lets a server tell it from a second start.
    send: (counted: Counted, { key }) =>
      api<StockCellCount>(PATH, { method: "POST", body: startBody(counted), idempotencyKey: key }),
    // No id is known for a sheet whose answer was lost, so it is recognised by article, warehouse
    // name and lot code.
    taken: (counted) =>
      appears(
        "count",
        cellCounts(),
        (sheets) => sheets,
        (sheet) => isCountOf(sheet, counted),
      ),
    refused: REFUSED,
    done,
  });

/** Changes a sheet. What was typed of a cell goes once it is kept. */
export const useCountChange = (
  sheet: StockCellCount,
  done: (sheet: StockCellCount) => void,
  cell?: FormStore<keyof typeof NO_CELL>,
) =>
  useChange({
    ask: (step: CountStep) => QUESTIONS[step.action] ?? false,
    // An earlier step without an answer may have changed the sheet since the press.
    send: (step) =>
      api<StockCellCount>(at("stock", "cell-counts", sheet.id), {
        method: "PUT",
        body: editOf(sheet, step),
      }),
    taken: (step) =>
      taken(cellCounts(), (now, before) => {
        // The sheet is found by id in the list as it is now and as it was before. Without an
        // earlier copy, or with a version that hasn't risen, isChangedSo gives false and the step
        // doesn't count as taken.
        const same = ({ id }: StockCellCount) => id === sheet.id;
        return now.find((one) => same(one) && isChangedSo(one, before?.find(same), step));
      }),
    refresh: [["stock"]],
    refused: REFUSED,
    // The cell's fields are emptied only if the changed sheet holds the very code and quantity in
    // them: once C7 with 3 is kept, a C8 typed meanwhile stays.
    done: (changed) => {
      // Whoever stands at the shelves may have begun with the next cell.
      if (cell && isKept(changed, cell.get())) cell.fill(NO_CELL);
      done(changed);
    },
  });
