import { dots } from "../text/texts";

/** A named filter over the request list, kept for one user. */
export interface SavedRequestView {
  id: string;
  name: string;
  /** The filter as an address writes it: "overdue=1&status=ASSIGNED". */
  query: string;
  /** The user's home starts with it. */
  isDefault: boolean;
  /** How many requests it finds, when the server has counted them. */
  total?: number;
  /** There are at least so many. */
  totalCapped?: boolean;
}

/** The most views of one user. */
export const REQUEST_VIEW_LIMIT = 8;
export const REQUEST_VIEW_NAME_MAX = 40;

/** "Срочные · 12", or "Срочные · 500+" where the server has stopped counting. */
export function savedViewLabel({ name, total, totalCapped }: SavedRequestView): string {
  return dots(name, total !== undefined && `${total}${totalCapped ? "+" : ""}`);
}
