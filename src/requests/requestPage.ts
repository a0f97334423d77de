import { OfflineError } from "@/core/errors";
import type { RequestListItem, RequestListPage } from "@/model/requests/requestList";

/** The lists of the home, as far as an answer can be read: one odd record must not end the whole screen. */
export function requestPage(answer: unknown): RequestListPage {
  const page = answer as RequestListPage | null;
  if (!Array.isArray(page?.items)) throw new OfflineError();
  return { ...page, items: page.items.filter(Boolean).map(readable) };
}

function readable({ exchangeWaiting, waiting, ...item }: RequestListItem): RequestListItem {
  const { status, equipment, site, client, assignedTo, plannedAt } = item;
  const [offered, awaited] = [
    whole(exchangeWaiting, "publishedAt", "offersUntil"),
    whole(waiting, "kind", "side"),
  ];
  return {
    ...item,
    status: typeof status === "string" ? status : ("" as typeof status),
    equipment: whole(equipment, "inventoryNumber", "model") ?? {
      id: "",
      inventoryNumber: "",
      model: "",
      kind: "",
    },
    site: whole(site, "name") ?? { id: "", name: "" },
    client: whole(client, "name"),
    assignedTo: whole(assignedTo, "fullName"),
    plannedAt: Number.isNaN(Date.parse(String(plannedAt))) ? null : plannedAt,
    ...(offered && { exchangeWaiting: offered }),
    ...(awaited && { waiting: awaited }),
  };
}

/** A part of a record, unless one of these texts is missing there. */
function whole<T extends object>(part: T | null | undefined, ...names: (keyof T)[]): T | null {
  return part && names.every((name) => typeof part[name] === "string") ? part : null;
}
