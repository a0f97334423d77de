import type { RequestClaim } from "@/model/requests/claims";

// What keeps a warranty request from being closed.

const NO_UNIT = "Не указан отказавший узел";
const NO_CAUSE = "Не указана причина отказа";
const NO_VERDICT = "Нет решения по рекламации";
export const WARRANTY_NO_CLAIM = "Рекламация производителю не подана";
export const WARRANTY_NO_MAKER_DECISION = "Нет решения производителя по рекламации";

type ClaimData = Pick<RequestClaim, "failedUnit" | "failureCause" | "verdict">;

/** The platform's own rule; screens use `warrantyCloseIssues`. */
export function claimCloseIssues({ failedUnit, failureCause, verdict }: ClaimData): string[] {
  return [!failedUnit && NO_UNIT, !failureCause && NO_CAUSE, !verdict && NO_VERDICT].filter(
    (issue) => issue !== false,
  );
}

interface WarrantyState extends ClaimData {
  /** The request needs a manufacturer claim before it can be closed. */
  claimRequired: boolean;
  /** None when there is no such claim. */
  manufacturerClaimStatus: string | null;
}

/** The open points; where the maker has to decide, a missing verdict reads as the state of the claim. */
export function warrantyCloseIssues({
  claimRequired,
  manufacturerClaimStatus: status,
  ...claim
}: WarrantyState): string[] {
  if (!claimRequired) return claimCloseIssues(claim);
  const decided = status === "ACCEPTED" || status === "REJECTED";
  const noVerdict = status ? WARRANTY_NO_MAKER_DECISION : WARRANTY_NO_CLAIM;
  return claimCloseIssues({ ...claim, verdict: decided ? claim.verdict : null }).map((issue) =>
    issue === NO_VERDICT ? noVerdict : issue,
  );
}

const LEADS = {
  create: "Гарантийную заявку закрывают после рекламации производителю",
  wait: "Гарантийную заявку закрывают после ответа производителя на рекламацию",
};

interface WarrantyCloseHint {
  lead: string;
  /** The step that the claim needs from the user. */
  claim: "create" | "wait" | null;
  rest: string[];
}

export function warrantyCloseHint(issues: readonly string[]): WarrantyCloseHint {
  let claim: WarrantyCloseHint["claim"] = null;
  if (issues.includes(WARRANTY_NO_CLAIM)) claim = "create";
  else if (issues.includes(WARRANTY_NO_MAKER_DECISION)) claim = "wait";
  return {
    lead: claim ? LEADS[claim] : "Гарантийную заявку закрывают с данными рекламации",
    claim,
    rest: issues.filter((issue) => issue !== WARRANTY_NO_CLAIM && issue !== WARRANTY_NO_MAKER_DECISION),
  };
}

/** What a warranty request still lacks, in one line; where to see to it, unless a button says so. */
export function warrantyCloseText({ lead, claim, rest }: WarrantyCloseHint): string {
  const issues = rest.length > 0 ? ` (${rest.join("; ").toLowerCase()})` : "";
  if (claim === "create") return lead + issues;
  const place = claim ? "статус в блоке «Рекламация производителю»" : "заполните блок «Рекламация»";
  return `${lead}${issues} — ${place}`;
}
