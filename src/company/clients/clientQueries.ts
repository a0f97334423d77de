/*
 * Describes the reads behind the client screens: the list, one client's machines and requests, the
 * journal of its priority invitation and its portal link. Each function pairs a cache key with an
 * address and, where needed, a query. The key carries the arguments that change the answer, so two
 * clients or two register pages don't share an entry.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { PRIORITY_INVITATION_EVENT_LABELS, PriorityInvitation } from "@/model/exchange/exchange";
import type { RequestListPage } from "@/model/requests/requestList";
import { LIMITS } from "@/model/server/limits";
import type { ClientPage } from "../catalogQueries";

/**
 * Groupings that span several states stand beside the states themselves; the chosen value goes out
 * unchanged as priorityInvite.
 */
export type InvitationFilter = "ALL" | "NEEDS_ATTENTION" | "EXPIRING" | PriorityInvitation;

/** The active clients; with a register, those of one state of the invitation, page by page. */
export const clientList = (search: string, register: { filter: InvitationFilter; page: number } | null) =>
  read<ClientPage>(
    ["clients", "mobile", search, ...(register ? [register.filter, register.page] : [])],
    at("clients"),
    {
      query: {
        isActive: "true",
        search: search.trim(),
        pageSize: LIMITS.MAX_PAGE_SIZE,
        ...(register && { page: register.page, priorityInvite: register.filter }),
      },
    },
  );

/**
 * No page number is sent: this is one page of the largest size, and machines beyond it are not
 * asked for.
 */
export const clientMachines = (clientId: string) =>
  read<{ items: Equipment[]; total: number }>(["equipment", "client", clientId], at("equipment"), {
    query: { clientId, isActive: "true", pageSize: LIMITS.MAX_PAGE_SIZE },
  });

/**
 * A client with 35 requests is asked for only 20 of them, as no page number goes along.
 */
export const CLIENT_REQUESTS_SHOWN = 20;

export const clientRequests = (clientId: string) =>
  read<RequestListPage>(["requests", "client", clientId], at("requests"), {
    query: { clientId, pageSize: CLIENT_REQUESTS_SHOWN },
  });

export interface PriorityInviteEvent {
  id: string;
  event: keyof typeof PRIORITY_INVITATION_EVENT_LABELS;
  at: string;
  author: string | null;
}

/**
 * Asked again every 30 seconds, so events that arise elsewhere turn up without a reload.
 */
export const invitationJournal = (clientId: string) =>
  read<PriorityInviteEvent[]>(
    ["clients", "invite-journal", clientId],
    at("clients", clientId, "priority-invite", "journal"),
    { refetchInterval: 30_000 },
  );

/** The client's own page; no token: no live link. */
export interface ClientPortalLink {
  token: string | null;
}

export const portalLink = (clientId: string) =>
  read<ClientPortalLink>(["clients", clientId, "portal-link"], at("clients", clientId, "portal-link"));
