import { can } from "@/model/account/rights";
import type { CompanyMode, Role } from "@/model/company/companies";

// Who is offered which screens. The home asks at its start, so no record format may come along.

export const canUseApprovalQueue = (role: Role, companyMode: CompanyMode): boolean =>
  (["request:close", "estimate:approve", "exchange:publish"] as const).some((permission) =>
    can(role, permission, companyMode),
  );

export const canUseDealRegister = (role: Role, companyMode: CompanyMode): boolean =>
  can(role, "payments:read", companyMode) && can(role, "act:download", companyMode);

/** Who decides for the company's accounting. */
export const canReviewDealDocuments = (role: Role, companyMode: CompanyMode): boolean =>
  ["ADMIN", "MANAGER", "OWNER"].includes(role) && canUseDealRegister(role, companyMode);
