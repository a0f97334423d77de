import { at } from "@/core/at";
import { read } from "@/core/read";
import type { InvoiceStatus } from "../platformInvoices";
import type { BankMatchReason, BankSyncDayStatus } from "./bankCodes";

/** Whether a day's statement is complete. */
export interface BankIntegrity {
  /** MATCHED, UNAVAILABLE, or a mismatch of any kind. */
  status: string;
  /** In kopecks. */
  difference: number;
}

/** Whether a day's opening balance continues the statement before it. */
export interface BankContinuity {
  /** MATCHED, UNAVAILABLE, GAP or MISMATCH. */
  status: string;
  previousDate: string;
  /** The days that a gap spans. */
  from: string;
  through: string;
  /** In kopecks. */
  difference: number;
}

export interface BankSyncDay {
  date: string;
  status: BankSyncDayStatus;
  operations: number;
  error: string | null;
  integrity: BankIntegrity | null;
  continuity: BankContinuity | null;
  canRetry: boolean;
}

export interface BankSyncState {
  configured: boolean;
  lastSuccessAt: string | null;
  lastAttemptAt: string | null;
  error: string | null;
  days: BankSyncDay[];
}

/** An invoice that the server proposes for a payment. */
export interface MatchCandidate {
  id: string;
  number: string;
  reasons: BankMatchReason[];
  /** In roubles. */
  outstanding: number;
  customerName: string;
}

/** A payment that the server could not tie to an invoice. Amounts are in roubles. */
export interface BankPayment {
  id: string;
  amount: number;
  docNumber: string;
  docDate: string;
  payerName: string | null;
  payerInn: string | null;
  purpose: string | null;
  reason: string | null;
  canMatch: boolean;
  candidates: MatchCandidate[];
}

/** Amounts are in roubles. */
export interface MatchInvoice {
  id: string;
  number: string;
  status: InvoiceStatus;
  amount: number;
  paidAmount: number;
  bonusAmount: number;
  customer: { name: string };
}

export const BANK_SYNC = ["platform", "payments", "bank-sync"] as const;

export const bankSync = (month: string) =>
  read<BankSyncState>([...BANK_SYNC, month], at("platform", "payments", "bank-sync"), {
    query: { month },
    refetchInterval: 30_000,
  });

export const bankPayments = () =>
  read<BankPayment[]>(["platform", "bank-matches"], at("platform", "payments", "bank-payments"));

export const matchInvoices = () =>
  read<MatchInvoice[]>(["platform", "match-invoices"], at("platform", "payments", "invoices"));
