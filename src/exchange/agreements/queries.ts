import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Agreement, AgreementDeadlineGroup, ContractorAgreement } from "./agreementRecords";

export const agreementsKey = ["agreements"] as const;

/** Those of the user's company with its contractors. */
export const agreements = () => read<Agreement[]>(agreementsKey, at("agreements"));

/** Those in which the user's company is the contractor. */
export const agreementsAsContractor = () =>
  read<ContractorAgreement[]>([...agreementsKey, "as-contractor"], at("agreements", "as-contractor"));

export const agreementDeadlines = () =>
  read<AgreementDeadlineGroup[]>([...agreementsKey, "deadlines"], at("agreements", "deadlines"));
