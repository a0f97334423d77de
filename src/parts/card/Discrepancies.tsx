/*
 * Lists the discrepancies found on receipt and, for parts that were set aside, lets the buyer mark
 * them as handed back to the supplier. Each row is drawn by Discrepancy, with the return date or
 * the return button as its children. The button runs one change shared by all rows, which asks
 * first, posts for the row's id and then looks for returnedAt on that row in the quote.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { Discrepancy } from "../Discrepancy";
import { partQuote } from "../queries";
import type { OrderProps } from "./OrderButtons";
import { isSetAside } from "./orderSteps";

interface Props extends OrderProps {
  editable: boolean;
}

/** What did not come as ordered, and how the supplier makes good for it. */
export function Discrepancies({ quote: { id }, order, editable }: Props) {
  const { text } = useTheme();
  // An order may come without this list, which counts as no discrepancies and shows nothing at
  // all, not even the heading.
  const { receiptDiscrepancies: rows = [], lines } = order;
  // It lives above the rows and gets the row id when run. Its busy flag is therefore shared too:
  // while one return is being sent, the buttons of the other rows are busy as well.
  const giveBack = useChange({
    ask: () => ({
      title: "Возврат поставщику",
      text: "Подтвердите, что отложенные запчасти передали поставщику.",
      yes: "Отметить возврат",
    }),
    send: (rowId: string) =>
      api(at("part-quotes", id, "receipt-discrepancies", rowId, "return"), { method: "POST" }),
    // The row is found by id in the quote as it is now, not in the rows drawn here, which still
    // date from before the return. A missing order or list counts as not taken.
    taken: (rowId) =>
      becomes(
        partQuote(id),
        (now) => !!now.order?.receiptDiscrepancies?.some((row) => row.id === rowId && row.returnedAt),
      ),
    refresh: [["part-quotes"]],
    done: () => void tell("Возврат поставщику отмечен"),
  });
  if (rows.length === 0) return null;
  return (
    <>
      <Text role="heading" style={text.label}>
        Расхождения при поставке
      </Text>
      <Entries of={rows}>
        {(row) => (
          <Discrepancy quoteId={id} row={row} lines={lines} editable={editable}>
            {row.returnedAt && (
              <Text style={text.secondary}>{`Возвращено ${formatDateTime(row.returnedAt)}`}</Text>
            )}
            {editable && isSetAside(row) && (
              <PrimaryButton
                secondary
                title="Отметить возврат поставщику"
                busy={giveBack.busy}
                onPress={() => giveBack.run(row.id)}
              />
            )}
          </Discrepancy>
        )}
      </Entries>
    </>
  );
}
