/*
 * Shows one bank payment and lets the user tie it to an invoice, either a suggested candidate or
 * one found by search. Both lists set the same `chosen` id; choiceOf turns it into a choice with
 * its outstanding sum, and only then do the preview and the button appear. The button sends the
 * invoice with that sum through match, which also reads the payments again. Proof of success comes
 * from the invoices, not from the payment's disappearance.
 */
import { type QueryClient, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readAgain } from "@/core/readAgain";
import { taken } from "@/core/taken";
import { toKopecks } from "@/model/money/money";
import { formatRub } from "@/model/money/roubles";
import { dots } from "@/model/text/texts";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { BANK_MATCH_LABELS } from "./bankCodes";
import { type BankPayment, bankPayments, type MatchInvoice, matchInvoices } from "./bankRecords";
import { choiceOf, foundInvoices, isPaidMore, paymentLines, previewLines } from "./bankRules";

interface Props {
  payment: BankPayment;
  invoices: readonly MatchInvoice[];
}

/** A payment, and the invoice that it is tied to. What was chosen and typed stays while the row is folded. */
export function MatchRow({ payment, invoices }: Props) {
  const { id, amount, docNumber, canMatch, candidates } = payment;
  const queries = useQueryClient();
  const form = useForm({ search: "" });
  // Null until a row is pressed. Candidates and search results share it, so choosing in one list
  // takes the mark off in the other, and an invoice that stands in both is marked in both.
  const [chosen, choose] = useState<string | null>(null);
  // `|| undefined` turns a plain false from isPaidMore into undefined, so invoices that show no
  // higher payment than before are not taken as proof.
  const tie = useChange({
    send: (body: Match) => match(queries, id, body),
    // That the payment has left the list may be a colleague's deed, who has tied it to another invoice.
    taken: ({ invoiceId }) => ({
      ...taken(matchInvoices(), (now, before): unknown => isPaidMore(now, before, invoiceId) || undefined),
      removes: true,
    }),
    refresh: [["platform"]],
    refused: "here",
  });
  // Worked out anew on each render from the current payment and invoices, so the preview and the
  // sum that is sent follow fresh data and not what was known when the row was pressed.
  const choice = choiceOf(payment, invoices, chosen);
  return (
    <Section isRecord title={`${formatRub(amount)} · п/п № ${docNumber}`}>
      <Lines of={paymentLines(payment)} />
      {canMatch && (
        <Fold title="Подобрать счёт" openTitle="Свернуть счета">
          {candidates.map(({ id: invoiceId, number, reasons }) => (
            <OptionRow
              key={invoiceId}
              selected={chosen === invoiceId}
              title={dots(number, reasons.map((reason) => BANK_MATCH_LABELS[reason]).join(", "))}
              onPress={() => choose(invoiceId)}
            />
          ))}
          <FormField of={form} name="search" label="Найти другой счёт" />
          <Found payment={payment} invoices={invoices} form={form} chosen={chosen} choose={choose} />
          {choice && (
            <>
              <Lines of={previewLines(choice, amount)} />
              <PrimaryButton
                title="Привязать к счёту"
                busy={tie.busy}
                onPress={() =>
                  tie.run({
                    invoiceId: choice.invoiceId,
                    expectedOutstandingKop: toKopecks(choice.outstanding),
                  })
                }
              />
            </>
          )}
          <Failure of={[tie]} />
        </Fold>
      )}
    </Section>
  );
}

interface Match {
  /**
   * The invoice and the outstanding sum the user saw in the preview. The sum goes in kopecks:
   * 1500.50 roubles is sent as 150050.
   */
  invoiceId: string;
  expectedOutstandingKop: number;
}

/** The list of payments is read before the button rests: a payment that has left it takes its row along. */
async function match(queries: QueryClient, id: string, body: Match): Promise<unknown> {
  try {
    // The `await` matters: with a bare `return api(...)` the `finally` block would read the list
    // before the server has answered.
    return await api(at("platform", "payments", "bank-payments", id, "match"), { method: "POST", body });
  } finally {
    // Runs after a refusal too, so the list is also fresh when a payment could not be tied. The
    // error of the request still reaches the caller, because this block returns nothing.
    await readAgain(queries, bankPayments().queryKey);
  }
}

interface FoundProps extends Props {
  form: FormStore<"search">;
  chosen: string | null;
  choose(invoiceId: string): void;
}

/**
 * The search text is watched here and not in MatchRow, which keeps the filtering apart from the
 * payment's other lines. The matches come from the invoices already loaded, without a request for
 * each letter typed.
 */
function Found({ payment, invoices, form, chosen, choose }: FoundProps) {
  const search = useRule(form, (typed) => typed.search);
  return foundInvoices(payment, invoices, search).map(({ id, number, customer }) => (
    <OptionRow
      key={id}
      selected={chosen === id}
      title={`${number} · ${customer.name}`}
      onPress={() => choose(id)}
    />
  ));
}
