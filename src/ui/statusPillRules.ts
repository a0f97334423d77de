/*
 * Turns a request's status and its exchange and contractor flags into a pill's text and colour.
 * The text may also depend on the reader's role, the colour on the scheme; the contractor flag
 * touches only the text.
 */
import type { Role } from "@/model/company/companies";
import { type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import { requestStatusLabel } from "@/model/requests/statusTexts";
import { byCode } from "@/model/text/codes";
import { type Palette, palettes, type Scheme } from "./palettes";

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

/**
 * Holds palette keys rather than colours, so one table serves every scheme.
 */
const TONES = byCode<RequestStatus, keyof Palette>(
  {
    DRAFT: "smoke",
    ASSIGNED: "circuit",
    IN_PROGRESS: "blazeText",
    ON_OBJECT: "warn",
    COMPLETED_BY_ENGINEER: "circuit",
    CLOSED: "safe",
    CANCELLED: "crit",
  },
  () => "smoke",
);

export function statusPillColor({ status, onExchange }: PillStatus, scheme: Scheme): string {
  const colors = palettes[scheme];
  // Goes before the status: a cancelled request on the exchange gets circuit, not crit.
  if (onExchange) return colors.circuit;
  // The status's own light blue is too pale on a light background.
  if (status === "COMPLETED_BY_ENGINEER" && scheme === "dark") return STATUS_META[status].hex;
  // Works completed by the engineer get here only outside the dark scheme, as circuit.
  return colors[TONES[status]];
}
