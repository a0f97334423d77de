/*
 * Holds the whole form for asking suppliers for prices, from its first values to the sending.
 * Single texts live in one store and the lines in another, where keys identify the rows; the body
 * is built from both only on a press. Ticked suppliers follow the price hints until the buyer
 * changes them. After a press the sent keys and line indexes are kept, because the server's errors
 * count the lines that went and not the rows on screen.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import type { PurchaseCandidate } from "@/model/parts/quoteRecords";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { FieldErrors } from "@/ui/fieldErrorsContext";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRowKeys, useRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import { supplierContacts } from "../queries";
import { DeliveryFields } from "./DeliveryFields";
import { likelySuppliers } from "./hintKey";
import { OwnSuppliers } from "./OwnSuppliers";
import { PurchaseCandidates } from "./PurchaseCandidates";
import { QuoteLineFields } from "./QuoteLineFields";
import {
  buildQuoteBody,
  canSendQuote,
  emptyQuoteLine,
  isAdded,
  isBlankLine,
  lineErrors,
  mapQuoteErrors,
  neededByError,
  type QuoteForm,
  type QuoteTextName,
  quoteFormLine,
} from "./quoteFormRules";
import type { QuotePrefill } from "./quotePrefill";
import { usePriceHints } from "./usePriceHints";
import { MAX_QUOTE_LINES, useSendQuote } from "./useSendQuote";

/**
 * Before the first press no row key is found here, so no row gets an error.
 */
const NOTHING_SENT = { keys: [], lineIndex: [] };

export function QuoteFormView({
  initial: prefilled,
  requestNumber,
  needId,
  customerInKalvor,
  pickOwnShops,
}: QuotePrefill) {
  const { text } = useTheme();
  // Taken once: a later reading of the request leaves the form alone.
  const [{ requestId, lines, contactIds, ...texts }] = useState(prefilled);
  const form: FormStore<QuoteTextName> = useForm(texts);
  const rows = useRows(lines);
  // Keys stay with their rows when others are added or removed, which positions don't. They serve
  // as React keys and tie errors to rows.
  const keys = useRowKeys(rows);
  const { market, own } = usePriceHints(form, rows);
  // While the contacts are loading or if they fail, the list is empty and the form can still be
  // used without it.
  const contacts = useQuery(supplierContacts()).data ?? [];
  // Null means that the buyer hasn't chosen yet. With pickOwnShops the ticks then follow the hints
  // as articles are typed; the first toggle or pick stores a list, and later hints no longer
  // change it.
  const [chosen, setChosen] = useState(pickOwnShops ? null : contactIds);
  const picked = chosen ?? likelySuppliers(own, contacts);
  const send = useSendQuote(needId);
  /** The rows of the last press, and which of them went: a row may be removed since. */
  const [sent, setSent] = useState<{ keys: readonly string[]; lineIndex: readonly number[] }>(NOTHING_SENT);
  // Gives the errors their row positions at the time of the press. If rows 1 and 3 of four went,
  // an error at lines.1.quantity becomes lines.3.quantity.
  const errors = mapQuoteErrors(send.fields, sent.lineIndex);
  const leave = useLeave();

  // Reads the stores at the moment of the press, so the body has the latest texts even if this
  // component didn't render for them.
  const entered = (): QuoteForm => ({
    ...(form.get() as Pick<QuoteForm, QuoteTextName>),
    requestId,
    lines: rows.entered(),
    contactIds: picked,
  });
  // Only the day and the lines can hold the button back; other fields are left to the server's
  // answer.
  const isReady = useRule([form, rows], ({ neededBy }, { rows: lines }) => canSendQuote({ neededBy, lines }));
  const submit = () => {
    const { body, lineIndex } = buildQuoteBody(entered());
    // Stores the keys and indexes of this very body along with the sending. Taken later, they
    // might describe rows that were changed while the request was under way.
    setSent({ keys, lineIndex });
    send.run(body);
  };
  const addCandidate = (candidate: PurchaseCandidate) => {
    // What is left in part is the line itself. The ids are renamed because the row keeps them as
    // the candidate and its repair, and requestNumber here is the candidate's, hiding the prop of
    // that name.
    const { id: candidateId, requestId: workRequestId, requestNumber, ...part } = candidate;
    const { rows: entered } = rows.get();
    // The rows are read afresh from the store, so a second press that comes before the list is
    // disabled adds nothing.
    if (isAdded(entered, candidate)) return;
    // Collected before the new row is added, so that only rows left empty are removed, such as the
    // one a new form begins with.
    const blank = entered.filter(isBlankLine);
    // Sets the delivery to the warehouse with each added candidate, also over a kind the buyer
    // chose before.
    form.fill({ deliveryKind: "WAREHOUSE" });
    rows.add({ ...quoteFormLine(part), candidateId, workRequestId, workRequestNumber: requestNumber });
    // Removing comes after adding, so the form isn't without a row in between.
    for (const { key } of blank) rows.remove(key);
  };

  // A row's errors are looked up by the place its key had when it was sent. Rows removed since
  // don't shift the others, and a row added since gives -1, which matches no error. Picking a
  // supplier from a hint starts from the current ticks and stores them, so it also ends the
  // automatic choice; the Set keeps a second pick of the same one from doubling it.
  return (
    <FieldErrors value={send.fields}>
      <Group>
        {requestNumber && <Text style={text.mono}>{`По заявке ${requestNumber}`}</Text>}
        <Text style={text.body}>
          Запрос уйдёт дилерам, сервисным партнёрам и заводу марки, которые везут в ваш город; если таких нет
          — всем поставщикам города. Кто спрашивает, они не увидят, пока вы не выберете предложение.
        </Text>
      </Group>
      <FormField of={form} name="brand" label="Марка" placeholder="CATERPILLAR" autoCapitalize="characters" />
      <FormField of={form} name="model" label="Модель" placeholder="CAT 320 GC" />
      <FormField of={form} name="city" label="Город доставки" placeholder="Тверь" />
      {!requestId && (
        <PurchaseCandidates rows={rows} add={addCandidate} isFull={keys.length >= MAX_QUOTE_LINES} />
      )}
      <Group gap="lg">
        {keys.map((key, index) => (
          <QuoteLineFields
            key={key}
            row={rows.row(key)}
            number={index + 1}
            remove={keys.length > 1 ? () => rows.remove(key) : undefined}
            errors={lineErrors(errors, sent.keys.indexOf(key))}
            market={market}
            own={own}
            picked={picked}
            pick={(id) => setChosen([...new Set([...picked, id])])}
          />
        ))}
        <Refusal of="lines" />
        <PrimaryButton secondary title="Добавить позицию" onPress={() => rows.add(emptyQuoteLine())} />
      </Group>
      <DateField
        of={form}
        name="neededBy"
        label="Нужно к"
        placeholder="30.09.2027"
        hint="Необязательно"
        error={({ neededBy }) => neededByError(neededBy) ?? undefined}
      />
      <FormField
        of={form}
        name="comment"
        label="Комментарий для поставщиков"
        placeholder="Оригинал или аналог, доставка до объекта"
        multiline
      />
      <DeliveryFields form={form} customerInKalvor={customerInKalvor} />
      <OwnSuppliers
        contacts={contacts}
        picked={picked}
        isAutomatic={chosen === null}
        toggle={(id) =>
          setChosen(picked.includes(id) ? picked.filter((other) => other !== id) : [...picked, id])
        }
      />
      <Refusal of="contactIds" />
      <Refusal of="requestId" />
      <PrimaryButton title="Отправить запрос" busy={send.busy} disabled={!isReady} onPress={submit} />
      <PrimaryButton secondary title="Отмена" disabled={send.busy} onPress={leave} />
    </FieldErrors>
  );
}
