import type { RequestStatus } from "@/model/requests/requestCodes";
import type { SavedRequestView } from "@/model/requests/savedViews";

/** The view that the user has chosen, or the pinned one until he chooses. */
export function selectedView(
  views: readonly SavedRequestView[],
  chosenId: string | null | undefined,
): SavedRequestView | undefined {
  return views.find(({ id, isDefault }) => (chosenId === undefined ? isDefault : id === chosenId));
}

/** What the form of a new view holds: its statuses in the order in which they were chosen. */
export type ViewTexts = Readonly<Record<"name" | "search" | "statuses" | "overdue", string>>;

export const EMPTY_VIEW: ViewTexts = { name: "", search: "", statuses: "", overdue: "" };

const listOf = (statuses: string) => statuses.split(" ").filter(Boolean);

export const hasStatus = ({ statuses }: ViewTexts, status: RequestStatus): boolean =>
  listOf(statuses).includes(status);

export function toggleStatus(typed: ViewTexts, status: RequestStatus): Pick<ViewTexts, "statuses"> {
  const others = listOf(typed.statuses).filter((one) => one !== status);
  return { statuses: (hasStatus(typed, status) ? others : [...others, status]).join(" ") };
}

/** Whether a stored view has these filters, which the server writes in an order of its own. */
export const hasFilters = (view: SavedRequestView, query: string): boolean =>
  view.query.split("&").sort().join() === query.split("&").sort().join();

/** What is stored; nothing while the view has no name or no filter. */
export function viewBody({ name, search, statuses, overdue }: ViewTexts) {
  const query = new URLSearchParams();
  if (search.trim()) query.append("search", search.trim());
  if (overdue) query.append("overdue", "1");
  for (const status of listOf(statuses)) query.append("status", status);
  const text = query.toString();
  return name.trim() && text ? { name, query: text } : null;
}
