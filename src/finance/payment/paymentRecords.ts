import type { PayoutStatus } from "../payouts";
import type { InvoiceKind } from "../platformInvoices";
import type { CustomerPaymentMode } from "../prepayments";

// Amounts are roubles, days YYYY-MM-DD.

interface DealInvoice {
  id: string;
  kind: InvoiceKind;
  number: string;
  amount: number;
  statusText: string;
}

interface CurrentInvoice extends DealInvoice {
  dueDate: string;
  /** Of a demo company: no money moves. */
  demo: boolean;
  payout: {
    /** Stopped by a claim of the customer. */
    held: boolean;
    status: PayoutStatus;
    amount: number;
    dueOn: string | null;
  } | null;
  refund: { status: PayoutStatus; amount: number } | null;
}

type Side = "customer" | "contractor";

/** How a request is paid for through the platform, as one side of the deal sees it. */
export interface RequestPayment {
  mode: CustomerPaymentMode;
  side: Side;
  /** Calendar days, where agreed. */
  deferDays: number | null;
  payDueWorkingDays: number;
  feePercent: number | null;
  awaitingPrepayment: boolean;
  payoutDelayWorkingDays: number;
  invoice: CurrentInvoice | null;
  /** All of the deal, the current one among them. */
  invoices?: DealInvoice[];
}

/** A customer's claim on a deal that he has paid. */
export interface DealClaim {
  id: string;
  /** "OPEN" while it is being worked on. */
  status: string;
  statusText: string;
  reason: string;
  photos?: { id: string }[];
  refundAmount: number | null;
  comments: { id: string; side: string; createdAt: string; text: string }[];
  resolution: string | null;
}

export interface DealClaimAnswer {
  side: Side;
  claim?: DealClaim | null;
}

export interface DealDocumentSet {
  files: { key: string; label: string }[];
  /** What is still awaited. */
  waiting: string[];
}

export interface PaymentReadiness {
  issues: { owner: string; message: string }[];
}
