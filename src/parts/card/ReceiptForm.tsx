/*
 * Collects what came of the awaited lines: quantities, lot codes and discrepancies with photos.
 * Typed values live in one form store under the names that `receiptFields` makes from the quote
 * line id, and photos live beside it in component state. `cameAs` joins the two into a `Came`, or
 * gives null while they do not make a valid receipt. The same function decides whether the button
 * is enabled and what it sends.
 */
import { type ReactNode, useState } from "react";
import { Text } from "react-native";
import type { PickedPhoto } from "@/media/takePhoto";
import type { PartOrderLine } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { outstanding } from "../orderRules";
import { CountedLine } from "./CountedLine";
import { DiscrepancyFields } from "./DiscrepancyFields";
import type { OrderProps } from "./OrderButtons";
import { awaitedLines, type Came, cameAs, notesLack, presetCame, receiptFields } from "./receiptRules";

interface Props extends OrderProps {
  busy: boolean;
  /**
   * Called only with a complete result. The caller does the sending and reports it back through
   * `busy`.
   */
  send(came: Came): void;
  /** Where the parts go. */
  children: ReactNode;
}

/** How much of each part came, and what is wrong with the rest. */
export function ReceiptForm({ quote, order, busy, send, children }: Props) {
  const { text } = useTheme();
  const form = useForm<string>({});
  // Keyed by quote line id. Photos are not strings, so the form store cannot hold them; an entry
  // may be undefined, which means no photo for that line.
  const [photos, setPhotos] = useState<Record<string, PickedPhoto | undefined>>({});
  // Only these lines get fields, and the quantities, lots and discrepancies below go through the
  // same list.
  const awaited = awaitedLines(order);
  const ready = useRule(form, (typed) => cameAs(order, typed, photos) !== null);
  // The order line knows only its quote line id, so the repair is looked up in the quote. The
  // result is undefined if the line is not there or was asked for without a repair.
  const repairOf = (lineId: string) => quote.lines.find(({ id }) => id === lineId)?.workRequest;
  return (
    <>
      {awaited.map((line) => (
        <AwaitedLine
          key={line.quoteLineId}
          of={form}
          line={line}
          repair={repairOf(line.quoteLineId)?.number}
        />
      ))}
      <Text style={text.caption}>Пришло меньше — укажите сколько, заказ станет «Получено частично»</Text>
      {children}
      <Fold title="Указать партии запчастей" openTitle="Свернуть партии">
        {awaited.map(({ quoteLineId, article }) => (
          <FormField
            key={quoteLineId}
            of={form}
            name={receiptFields(quoteLineId).lotCode}
            label={`Партия · ${article}`}
            maxLength={100}
          />
        ))}
      </Fold>
      <Fold title="Зафиксировать расхождение" openTitle="Свернуть расхождения">
        <Entries of={awaited} by={(line) => line.quoteLineId}>
          {(line) => (
            <DiscrepancyFields
              of={form}
              line={line}
              photo={photos[line.quoteLineId]}
              attach={(photo) => setPhotos((before) => ({ ...before, [line.quoteLineId]: photo }))}
            />
          )}
        </Entries>
      </Fold>
      <Missing of={form} names={(typed) => notesLack(order, typed)} />
      <PrimaryButton
        title="Получено"
        disabled={!ready}
        busy={busy}
        onPress={() => {
          // Built again from the values at the moment of the press, not taken from the last
          // render. The null check keeps an incomplete receipt from being sent.
          const came = cameAs(order, form.get(), photos);
          if (came) send(came);
        }}
      />
    </>
  );
}

interface AwaitedProps {
  of: FormStore;
  line: PartOrderLine;
  /** The number of the repair that it is for. */
  repair: string | undefined;
}

/**
 * The preset is a rule over the typed values and not a fixed number, so it is worked out anew as
 * the form changes.
 */
function AwaitedLine({ of: form, line, repair }: AwaitedProps) {
  const { quoteLineId, name, article, unit } = line;
  return (
    <CountedLine
      of={form}
      name={receiptFields(quoteLineId).came}
      text={dots(name, `ждём ${formatNumber(outstanding(line))} ${unit}`, repair && `для ремонта ${repair}`)}
      label={`Пришло: ${article}`}
      preset={useRule(form, (typed) => presetCame(line, typed))}
    />
  );
}
