import { useQuery } from "@tanstack/react-query";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useCan } from "@/core/session";
import type {
  DealClaimAnswer,
  DealDocumentSet,
  PaymentReadiness,
  RequestPayment,
} from "./payment/paymentRecords";

const MINUTE = 60_000;

/** How a request is paid for through the platform; none when the company bills its customer itself. */
export const requestPayment = (requestId: string) =>
  read<{ payment: RequestPayment | null }>(
    ["requests", "payment", requestId],
    at("requests", requestId, "payment"),
    { staleTime: MINUTE },
  );

/** The payment of a request, for those who may read payments. */
export function useRequestPayment(requestId: string | undefined): RequestPayment | null {
  const mayRead = useCan()("payments:read");
  const { data } = useQuery({ ...requestPayment(requestId ?? ""), enabled: mayRead && !!requestId });
  return data?.payment ?? null;
}

export const dealClaim = (requestId: string) =>
  read<DealClaimAnswer>(["requests", "deal-claim", requestId], at("requests", requestId, "deal-claim"), {
    staleTime: MINUTE,
  });

export const dealDocuments = (requestId: string) =>
  read<DealDocumentSet>(
    ["requests", requestId, "deal-documents"],
    at("requests", requestId, "deal-documents"),
  );

export const paymentReadiness = (requestId: string) =>
  read<PaymentReadiness>(
    ["requests", requestId, "payment-readiness"],
    at("requests", requestId, "payment-readiness"),
  );
