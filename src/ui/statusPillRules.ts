import type { Role } from "@/model/company/companies";
import { type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import { requestStatusLabel } from "@/model/requests/statusTexts";
import { palettes, type Scheme } from "./palettes";

export interface PillStatus {
  status: RequestStatus;
  onExchange?: boolean;
  viaContractor?: boolean;
}

export function statusPillText({ status, onExchange, viaContractor }: PillStatus, role?: Role): string {
  // To the owner "by the engineer" says nothing: the works are done.
  if (role === "OWNER" && status === "COMPLETED_BY_ENGINEER" && !viaContractor) return "Работы выполнены";
  return requestStatusLabel(status, { onExchange, viaContractor });
}

export function statusPillColor({ status, onExchange }: PillStatus, scheme: Scheme): string {
  const colors = palettes[scheme];
  if (onExchange) return colors.circuit;
  const byStatus: Record<RequestStatus, string> = {
    DRAFT: colors.smoke,
    ASSIGNED: colors.circuit,
    IN_PROGRESS: colors.blazeText,
    ON_OBJECT: colors.warn,
    // The status's own light blue is too pale on a light background.
    COMPLETED_BY_ENGINEER: scheme === "dark" ? STATUS_META.COMPLETED_BY_ENGINEER.hex : colors.circuit,
    CLOSED: colors.safe,
    CANCELLED: colors.crit,
  };
  return byStatus[status];
}
