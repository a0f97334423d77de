import { createContext, useContext } from "react";
import type { Query } from "@/core/readNow";
import { type Taken, taken } from "@/core/taken";
import type { QuarantineQueue, StockLot } from "@/model/parts/stockLots";
import { quarantine } from "./lotQueries";

export type Lots = readonly StockLot[] | QuarantineQueue;

/** The list that a lot's card stands in: there its changes show, or it leaves the list. */
export const ShownLots = createContext(quarantine() as Query<unknown> as Query<Lots>);

interface Change<Entry> {
  /** An id for the lot or for what is changed of it. */
  id: string;
  find(lots: readonly StockLot[]): Entry | undefined;
  shows(now: Entry, before: Entry): boolean;
  /** Once more would add a second one. */
  adds: boolean;
}

/** Tells how a change of a lot shows in the list on the screen. */
export function useLotTaken(): <Entry>(change: Change<Entry>) => Taken {
  const list = useContext(ShownLots);
  return ({ id, find, shows, adds }) => {
    const findIn = (lots: Lots) => find("lots" in lots ? lots.lots : lots);
    const seen = taken(list, (now, before) => {
      const entry = findIn(now);
      const known = before && findIn(before);
      return known && (!entry || shows(entry, known)) ? { id } : undefined;
    });
    return { ...seen, removes: true, ...(adds && { adds: { name: id } }) };
  };
}
