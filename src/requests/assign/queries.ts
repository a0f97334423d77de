/*
 * Reads what is needed to pick an engineer for a request: scored suggestions, his requests around
 * a time, and a site under a "permit-source" key. Each function gives `read` a key and a path,
 * plus a query where the server has to narrow the answer.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Site } from "@/model/company/siteBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { RequestListPage } from "@/model/requests/requestList";
import { overlapWindow } from "./assignRules";
import type { AssignSuggestion } from "./suggestions";

/**
 * Inside this module the name hides TypeScript's built-in Required.
 */
type Required = Pick<RequestDetail, "id" | "requiredPermits" | "inheritedPermits">;

/** Weighed anew whenever the date or a required permit changes. */
export const assignSuggestions = (request: Required, plannedAt: string | null) =>
  read<AssignSuggestion[]>(
    [
      "requests",
      "assign-suggestions",
      request.id,
      plannedAt,
      request.requiredPermits ?? [],
      request.inheritedPermits ?? [],
    ],
    at("requests", request.id, "assign-suggestions"),
    { query: { plannedAt } },
  );

/** What an engineer has to do around a time. */
export const overlappingRequests = (engineerId: string, plannedAt: string) => {
  // The window's fields are spread into the query as they are, so their names must be ones the
  // server filters by.
  const window = overlapWindow(plannedAt);
  return read<RequestListPage>(["requests", "overlap", engineerId, window.plannedFrom], at("requests"), {
    query: {
      assignedToId: engineerId,
      status: ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT"],
      ...window,
      pageSize: 5,
      sort: "plannedAt",
      order: "asc",
    },
  });
};

/**
 * Has its own key, apart from the request keys above.
 */
export const permitSite = (siteId: string) =>
  read<Site>(["sites", "permit-source", siteId], at("sites", siteId));
