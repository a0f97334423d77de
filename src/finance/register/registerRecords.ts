import { at } from "@/core/at";
import { read } from "@/core/read";
import type { DealRegisterQuery, DocumentHandoffState } from "@/model/finance/dealRegister";

interface ActVersion {
  total: number;
  /** Below the API's root. */
  href: string;
  label: string;
}

export interface DealDocument {
  /** Within its request. */
  key: string;
  label: string;
  type: string;
  /** Below the API's root. */
  href: string;
  fileName: string;
  mime: string;
  /** Of its content; none while there is no file to hand over. */
  version: string | null;
  handoff: DocumentHandoffState | null;
  handedAt: string | null;
  reviewNote: string | null;
  /** Of an act that has changed since it was handed over. */
  actComparison?: {
    previous: ActVersion;
    current: ActVersion;
    lines: { label: string; before: number; after: number }[];
  } | null;
}

/** A request of the month with its documents. */
export interface DealRegisterItem {
  id: string;
  number: string;
  title: string;
  date: string;
  branch: string | null;
  documents: DealDocument[];
  /** Cancelled or gone since they were handed over. */
  removedHandoffs?: { key: string; label: string }[];
  /** What its documents still wait for. */
  waiting: string[];
}

export interface DealRegisterPage {
  items: DealRegisterItem[];
  branches: string[];
  hasMore: boolean;
}

export interface RegisterPlace {
  /** YYYY-MM */
  month: string;
  /** Empty: all that the user may see. */
  branch: string;
  page: number;
}

export const dealRegister = ({ month, branch, page }: RegisterPlace) =>
  read<DealRegisterPage>(["deal-register", month, branch, page], at("deal-register"), {
    query: { month, branch, page } satisfies DealRegisterQuery,
  });
