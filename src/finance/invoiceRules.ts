import type { Role } from "@/model/company/companies";
import type { RequestStatus } from "@/model/requests/requestCodes";

interface Invoiced {
  status: RequestStatus;
  hasAct: boolean;
  hasCustomer: boolean;
}

/** Whether the company may bill its customer for a request itself. */
export function invoiceAvailable({ status, hasAct, hasCustomer }: Invoiced, role: Role): boolean {
  return status === "CLOSED" && hasAct && hasCustomer && role !== "ENGINEER" && role !== "OPERATOR";
}
