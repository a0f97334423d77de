/*
 * Closes the addition form with a summary of the lines, what is still missing and the buttons by
 * which the addition can leave. Lines and total are worked out anew from the rows, and the
 * readiness of the form gates all three buttons. Two of them run `submit` with different options;
 * the one for signing only calls `sign`, and the signature is collected elsewhere.
 */
import { StyleSheet, View } from "react-native";
import { formatRub } from "@/model/money/roubles";
import type { AdditionTerms } from "@/model/requests/additions";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import type { FormRows } from "@/ui/formRows";
import type { FormStore } from "@/ui/formStore";
import { type Line, Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { useAllRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import {
  type AdditionRow,
  additionLines,
  type Leaving,
  missingInAddition,
  type NewAdditionLine,
  type Pricing,
  pricedRow,
  waysToAgree,
} from "./additionForm";
import { additionTotals, lineDetail } from "./additionRules";
import { ReportedParts } from "./ReportedParts";

interface Props {
  form: FormStore<"reason">;
  rows: FormRows<AdditionRow>;
  request: RequestDetail;
  terms: AdditionTerms;
  pricing: Pricing;
  submit: Change<Leaving>;
  /** Hands the phone to the customer's representative. */
  sign(): void;
}

/** What the addition comes to, and the ways in which it can leave the form. */
export function AdditionEnd({ form, rows, request, terms, pricing, submit, sign }: Props) {
  const lines = additionLines(useAllRows(rows), pricing);
  // Null means that there is no sum to show yet, which is different from a sum of 0; summary and
  // waysToAgree both receive it.
  const total = additionTotals(lines, terms.vatRate)?.total ?? null;
  // Shared by the readiness check and the list of missing things, so a disabled button and its
  // explanation can't disagree.
  const missing = ({ reason }: { reason: string }) => missingInAddition(reason, lines, pricing.entersPrices);
  const isReady = useRule(form, (typed) => missing(typed).length === 0);
  const isCompleted = request.status === "COMPLETED_BY_ENGINEER";
  // `keep` is both the condition for the last button and its title; `aboveLimit` is the text of
  // the warning.
  const { signs, aboveLimit, keep } = waysToAgree(total, terms, isCompleted);
  return (
    <>
      <View style={styles.summary}>
        <Lines of={summary(lines, total, terms.vatRate)} />
      </View>
      {isCompleted && <ReportedParts parts={request.parts} add={(part) => rows.add(pricedRow(part))} />}
      <Missing of={form} names={missing} />
      {signs && (
        <PrimaryButton title="Подписать у заказчика" disabled={!isReady || submit.busy} onPress={sign} />
      )}
      <Lines of={[aboveLimit && { text: aboveLimit, kind: "caption", tone: "warn" }]} />
      {terms.customerInKalvor && (
        <PrimaryButton
          secondary
          title="Отправить заказчику"
          disabled={!isReady}
          busy={submit.busy}
          onPress={() => submit.run({ send: true })}
        />
      )}
      {keep && (
        <PrimaryButton
          secondary
          title={keep}
          disabled={!isReady}
          busy={submit.busy}
          onPress={() => submit.run({})}
        />
      )}
    </>
  );
}

/**
 * Without lines nothing is returned, so an empty form shows neither a sum nor the note about
 * prices.
 */
function summary(lines: readonly NewAdditionLine[], total: number | null, vatRate: number | null): Line[] {
  if (lines.length === 0) return [];
  // A rate of 20 adds " с НДС 20 %"; null and 0 both add nothing.
  const vat = vatRate ? ` с НДС ${vatRate} %` : "";
  return [
    ...lines.map((line) => ({ text: dots(line.name, lineDetail(line)), kind: "caption" as const })),
    total === null
      ? {
          text: "Цены проставит диспетчер — заказчик подписывает объём работ и запчастей",
          kind: "caption",
        }
      : { text: `${formatRub(total)}${vat}`, kind: "heading" },
  ];
}

const styles = StyleSheet.create({ summary: { gap: spacing.xs } });
