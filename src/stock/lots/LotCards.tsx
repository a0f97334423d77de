/*
 * Draws one card per lot inside `ShownLots`, which gets the query that the lots were read from;
 * edit rights and owners pass through to each card unchanged.
 */
import type { Query } from "@/core/readNow";
import type { StockLot } from "@/model/parts/stockLots";
import { Lot, type LotProps } from "./Lot";
import { type Lots, ShownLots } from "./shownLots";

interface Props<T> extends Omit<LotProps, "lot"> {
  of: readonly StockLot[];
  /** Where they were read. */
  list: Query<T>;
}

export const LotCards = <T extends Lots>({ of: lots, list, ...props }: Props<T>) => (
  <ShownLots value={list as Query<unknown> as Query<Lots>}>
    {lots.map((lot) => (
      <Lot key={lot.id} lot={lot} {...props} />
    ))}
  </ShownLots>
);
