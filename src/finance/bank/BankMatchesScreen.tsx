/*
 * Lists the bank payments that still need an invoice, one MatchRow for each. The gate wraps
 * BankMatches from outside, so its two queries start only when the gate renders its children.
 */
import { useQuery } from "@tanstack/react-query";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { PlatformOwnerOnly } from "../PlatformOwnerOnly";
import { bankPayments, matchInvoices } from "./bankRecords";
import { MatchRow } from "./MatchRow";

/** Payments that the server has tied to no invoice are tied here by hand. */
export function BankMatchesScreen() {
  return (
    <PlatformOwnerOnly>
      <BankMatches />
    </PlatformOwnerOnly>
  );
}

function BankMatches() {
  const payments = useQuery(bankPayments());
  const invoices = useQuery(matchInvoices());
  // Payments don't wait for invoices: until those arrive, each row works with an empty list. The
  // first Loaded draws nothing on success and is there for the retry when invoices fail to load.
  return (
    <Screen refresh={[payments, invoices]}>
      <Loaded of={invoices} retryTells retry="Повторить загрузку счетов">
        {() => null}
      </Loaded>
      <Loaded
        of={payments}
        wait="Загрузка платежей…"
        retry="Повторить загрузку"
        empty={<Lines of={["Нераспознанных платежей нет"]} />}
      >
        {(known) =>
          known.map((payment) => (
            <MatchRow key={payment.id} payment={payment} invoices={invoices.data ?? []} />
          ))
        }
      </Loaded>
    </Screen>
  );
}
