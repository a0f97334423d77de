/*
 * Sends received parts from a warehouse back to the supplier. A button opens the form, which
 * offers the order lines of which something is still held, with a count for each, the warehouse if
 * there are several, and the lots to take from. Counts and reason live in the form, while
 * warehouse and lots live in the place passed in; returnBody joins the two into one request. After
 * success both are emptied and the form closes.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { PartReturnInput } from "@/model/parts/quoteBodies";
import type { PartOrderLine } from "@/model/parts/quoteRecords";
import type { StockRow } from "@/model/parts/stockRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { warehouseStock } from "@/stock/queries";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { held } from "../orderRules";
import { partQuote } from "../queries";
import { CountedLine } from "./CountedLine";
import type { OrderProps } from "./OrderButtons";
import { hasGrown, returnBody, typedCount } from "./receiptRules";
import type { ReceivingWarehouse } from "./useReceivingWarehouse";
import { WarehouseChoice } from "./WarehouseChoice";

interface Props extends OrderProps {
  place: ReceivingWarehouse;
}

/** Broken or wrong parts go from a warehouse back to the supplier. */
export function GiveBack({ quote, order, place }: Props) {
  const { text } = useTheme();
  const form = useForm<string>({ reason: "" });
  const [open, setOpen] = useState(false);
  // Stock is fetched once the form is open and a warehouse is known. The empty id serves just to
  // build the query while it is disabled.
  const stock = useQuery({ ...warehouseStock(place.id ?? ""), enabled: open && !!place.id });
  const giveBack = useChange<PartReturnInput>({
    // The key goes along so that the server can tell a repeated sending of this return from a
    // second return.
    send: (body, { key }) =>
      api(at("part-quotes", quote.id, "return"), { method: "POST", body, idempotencyKey: key }),
    // Returned counts add up over several returns, so the quote is compared with how it was
    // before: growth for the sent lines shows that this return was booked, and undefined means not
    // yet.
    taken: ({ lines }) =>
      // An empty return leaves no trace.
      lines.length === 0
        ? "repeatable"
        : books("return", partQuote(quote.id), (now, before) =>
            hasGrown("returned", lines, now, before) ? now : undefined,
          ),
    refresh: [["part-quotes"], ["stock"]],
    done: () => {
      setOpen(false);
      // The chosen lots are not part of the form, so emptying its fields below would leave them
      // chosen for the next return.
      place.chooseLots({});
      // Pressed once more, this form would send the same parts back again.
      form.fill(Object.fromEntries(Object.keys(form.get()).map((name) => [name, ""])));
      void tell("Возврат оформлен", "Списано со склада, поставщик получит уведомление");
    },
  });
  if (!open) return <PrimaryButton secondary title="Возврат поставщику" onPress={() => setOpen(true)} />;
  // Lines with nothing received, or with everything already returned, have nothing to give back.
  const kept = order.lines.filter((line) => held(line) > 0);
  return (
    <Form
      of={form}
      body={(typed) => returnBody(order, typed, place)}
      change={giveBack}
      save="Оформить возврат"
      cancel={() => setOpen(false)}
    >
      <Text style={text.body}>Брак или пересорт — сколько вернуть</Text>
      {kept.map((line) => (
        <CountedLine
          key={line.quoteLineId}
          of={form}
          name={line.quoteLineId}
          text={dots(line.name, `у вас ${formatNumber(held(line))} ${line.unit}`)}
          label={`Вернуть: ${line.article}`}
        />
      ))}
      {place.all.data && place.all.data.length > 1 && (
        <WarehouseChoice title="Списать со склада" place={place} />
      )}
      {kept.map((line) => {
        // An order line knows its quote line but not the stock part, so the part is found through
        // the quote. A line without a partId, or a part not in the loaded stock, gets no choice of
        // lots.
        const partId = quote.lines.find(({ id }) => id === line.quoteLineId)?.partId;
        const lots = partId && stock.data?.find(({ part }) => part.id === partId)?.lots;
        return lots && <Lots key={line.quoteLineId} of={form} line={line} lots={lots} place={place} />;
      })}
      <FormField of={form} name="reason" label="Причина возврата" placeholder="Брак уплотнения, пересорт" />
    </Form>
  );
}

interface LotsProps {
  of: FormStore;
  line: PartOrderLine;
  lots: NonNullable<StockRow["lots"]>;
  place: ReceivingWarehouse;
}

/** The lots that a part may go back from. */
function Lots({ of: form, line: { quoteLineId, article, unit }, lots, place }: LotsProps) {
  // An empty or unreadable count is taken as 0. The lots show up once a positive count is typed,
  // as a line that is not returned needs none.
  const isReturned = useRule(form, (typed) => (typedCount(typed[quoteLineId]) ?? 0) > 0);
  if (!isReturned || lots.length === 0) return null;
  return (
    <Group gap="sm">
      {lots.map(({ id, code, quantity }) => {
        // At most one lot is chosen per line. With lot A chosen, pressing B replaces it, and
        // pressing B again sets the line back to undefined; the choices for other lines are kept
        // by the spread.
        const selected = place.lots[quoteLineId] === id;
        return (
          <OptionRow
            key={id}
            title={dots(article, `партия ${code}`, `${formatNumber(quantity)} ${unit}`)}
            selected={selected}
            onPress={() => place.chooseLots({ ...place.lots, [quoteLineId]: selected ? undefined : id })}
          />
        );
      })}
    </Group>
  );
}
