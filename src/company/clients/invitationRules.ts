/*
 * Decides what the screens offer around a client's priority invitation: the actions its state
 * allows, the filters of the register and the words for an empty list. It keeps no state and sends
 * nothing; the actions it names are carried out by changeInvitation.
 */
import { PRIORITY_INVITATION_LABELS, type PriorityInvitation } from "@/model/exchange/exchange";
import type { ClientPage } from "../catalogQueries";
import type { InvitationFilter } from "./clientQueries";

export type InvitationAction = "reissue" | "copy" | "revoke";

/** The client has a link that opens. */
export const isInvited = ({ items }: ClientPage, clientId: string): boolean =>
  items.some(({ id, priorityInviteExpiresAt }) => id === clientId && !!priorityInviteExpiresAt);

export const INVITATION_ACTION_LABELS: Record<InvitationAction, string> = {
  reissue: "Перевыпустить ссылку",
  copy: "Поделиться действующей ссылкой",
  revoke: "Отозвать ссылку",
};

/** What may be done with a client's invitation as it stands. */
export function invitationActions(state: PriorityInvitation | null | undefined): InvitationAction[] {
  if (state === "CONNECTED") return [];
  // Copying and revoking need a pending link. Null, undefined and the remaining states leave only
  // the issue of a new one.
  return state === "PENDING" ? ["reissue", "copy", "revoke"] : ["reissue"];
}

const EXTRA_FILTERS = {
  ALL: "Все приглашения",
  NEEDS_ATTENTION: "Требует внимания",
  EXPIRING: "Истекает в ближайшие 48 часов",
};

/**
 * The general filters come first, in the order written above, and the single states follow.
 */
export const INVITATION_FILTERS = Object.entries({ ...EXTRA_FILTERS, ...PRIORITY_INVITATION_LABELS }).map(
  ([value, label]) => ({ value: value as InvitationFilter, label }),
);

interface ListState {
  failed: boolean;
  isRegister: boolean;
  search: string;
}

export function emptyClientsText({ failed, isRegister, search }: ListState): string {
  // Failure is checked first, since an empty list then says nothing about the clients.
  if (failed) return "Не удалось загрузить клиентов. Потяните вниз, чтобы повторить";
  if (isRegister) return "Приглашений по этому фильтру нет";
  return search.trim() ? "Никого не нашли" : "Клиентов пока нет";
}
