/*
 * Lets a user build an estimate for one request out of rows, VAT, a comment and an end date. One
 * form store and one list of rows are created here and handed down, so the fields, the running
 * total, the planned margin and the sending buttons all work on the same input. The total follows
 * the rows while they are typed, and sending is offered only to those who may write or approve
 * estimates.
 */
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import { canReadRepairCosts } from "@/finance/repairCosts";
import { formatRub } from "@/model/money/roubles";
import { DateField } from "@/ui/DateField";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormRows } from "@/ui/formRows";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { SideBySide } from "@/ui/SideBySide";
import { spacing, useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useAllRows, useRowKeys, useRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import { estimateTotals } from "../estimateTotals";
import { EstimateRowFields } from "./EstimateRowFields";
import {
  EMPTY_FORM,
  type EstimateRow,
  type EstimateTyped,
  estimateLines,
  isDateWrong,
  newRow,
  VAT_CHOICES,
  vatRateOf,
} from "./estimateForm";
import { PlannedMargin } from "./PlannedMargin";
import { SendEstimate } from "./SendEstimate";

/** What the works will cost, for the customer to approve before they begin. */
export function EstimateScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const may = useCan();
  // Also holds the option's name and terms, which are typed inside `SendEstimate`.
  const form = useForm(EMPTY_FORM);
  // Starts with one empty work, so there is always a row to type in.
  const rows = useRows([newRow("WORK")]);
  return (
    <Screen>
      <Group gap="lg">
        <Rows rows={rows} />
        <SideBySide>
          <PrimaryButton secondary title="+ Работа" onPress={() => rows.add(newRow("WORK"))} />
          <PrimaryButton secondary title="+ Запчасть" onPress={() => rows.add(newRow("PART"))} />
        </SideBySide>
      </Group>
      <FormChoice of={form} name="vat" label="НДС" options={VAT_CHOICES} />
      <FormField
        of={form}
        name="comment"
        label="Комментарий — необязательно"
        placeholder="После диагностики на объекте"
        multiline
      />
      <DateField
        of={form}
        name="validUntil"
        label="Смета действует до"
        error={(typed) => (isDateWrong(typed) ? "Введите дату в формате ДД.ММ.ГГГГ" : undefined)}
      />
      <Result id={id} form={form} rows={rows} />
      {(may("estimate:write") || may("estimate:approve")) && <SendEstimate id={id} form={form} rows={rows} />}
    </Screen>
  );
}

function Rows({ rows }: { rows: FormRows<EstimateRow> }) {
  // Keys rather than positions tie each row to its fields, so removing the first of three rows
  // leaves the other two with their own text.
  const keys = useRowKeys(rows);
  return keys.map((key) => (
    <EstimateRowFields key={key} row={rows.row(key)} remove={keys.length > 1 && (() => rows.remove(key))} />
  ));
}

interface ResultProps {
  /** The request's. */
  id: string;
  form: FormStore<keyof EstimateTyped>;
  rows: FormRows<EstimateRow>;
}

/** What the estimate comes to, and what of it stays with the service. */
function Result({ id, form, rows }: ResultProps) {
  const { text } = useTheme();
  const { user } = useSession();
  // Rows that are blank or have an error are left out, so the total covers only the finished ones.
  // A row with an empty price is in, at 0.
  const lines = estimateLines(useAllRows(rows));
  // The margin is worked out from `net`, while the customer's total is the one shown above it.
  const { net, total } = estimateTotals(lines, useRule(form, vatRateOf));
  return (
    <>
      <Text style={[text.heading, { paddingTop: spacing.sm }]}>{`Итого: ${formatRub(total)}`}</Text>
      {user && canReadRepairCosts(user.role, user.companyMode) && (
        <PlannedMargin id={id} net={net} lines={lines} />
      )}
    </>
  );
}
