/*
 * Draws one line of the price request and, under its article, what the part costs elsewhere. The
 * fields write straight into the row's store, and the hints are looked up by the article typed
 * there. Pressing an own supplier's hint reports the contact to the form, which ticks it among
 * those to be asked.
 */
import { useState } from "react";
import { Text } from "react-native";
import type { ArticlePriceHint, ByArticle, OwnPriceHint } from "@/model/parts/priceRecords";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FieldErrors } from "@/ui/fieldErrorsContext";
import type { FormStore, Store } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { RowFrame } from "@/ui/RowFrame";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { normalizeArticle, priceHintFor } from "../articles";
import { PART_UNITS } from "../partUnits";
import { ownPriceHintText, priceHintText } from "../priceTexts";
import { type QuoteFormLine, quoteQuantityError } from "./quoteFormRules";

/**
 * Passed through untouched to Hints, so the fields themselves don't depend on prices.
 */
interface LineHints {
  /**
   * Undefined while there are no hints; the line then shows its fields alone.
   */
  market: ByArticle<ArticlePriceHint> | undefined;
  own: ByArticle<OwnPriceHint[]> | undefined;
  /** The own suppliers who will be asked. */
  picked: readonly string[];
  /**
   * Adds the supplier and doesn't take it away again; that is done in the list of own suppliers.
   */
  pick(contactId: string): void;
}

interface Props extends LineHints {
  row: Store<QuoteFormLine>;
  /** Counted from 1. */
  number: number;
  /** The last line stays. */
  remove: (() => void) | undefined;
  /** The server's, by the names of the fields. */
  errors: Record<string, string>;
}

/** One part to ask for, with what it costs elsewhere. */
export function QuoteLineFields({ row, number, remove, errors, ...hints }: Props) {
  const { text } = useTheme();
  // The same store under a narrower type: the row also has values that aren't texts, such as
  // partId, and the fields below may bind only to these four.
  const texts: FormStore<"article" | "name" | "unit" | "quantity"> = row;
  const repair = useRule(row, ({ workRequestNumber }) => workRequestNumber);
  // The unit the row began with, taken once. Reading the current unit instead would drop an
  // unusual one from the options as soon as another was chosen.
  const [ownUnit] = useState(() => row.get().unit);
  // The Set removes the row's unit when the usual list has it already, so no option appears twice.
  const units = [...new Set([...PART_UNITS, ownUnit])].map((unit) => ({ value: unit, label: unit }));
  // The inner FieldErrors gives this row its own errors. Lines share names such as quantity, and
  // without it the fields would look among the errors of the whole form.
  return (
    <FieldErrors value={errors}>
      <RowFrame title={`Позиция ${number}`} spoken={`Убрать позицию ${number}`} remove={remove}>
        {repair && <Text style={text.secondary}>{`Для ремонта ${repair}`}</Text>}
        <FormField of={texts} name="name" label="Наименование" placeholder="Фильтр масляный двигателя" />
        <FormField
          of={texts}
          name="article"
          label="Артикул"
          placeholder="1R-0750"
          autoCapitalize="characters"
          // It is another part now.
          onChangeText={() => row.fill({ partId: null })}
        />
        <Hints row={row} {...hints} />
        <FormField
          of={texts}
          name="quantity"
          label="Количество"
          keyboardType="decimal-pad"
          error={() => quoteQuantityError(row.get())}
        />
        <FormChoice snug of={texts} name="unit" label="Единица" options={units} />
      </RowFrame>
    </FieldErrors>
  );
}

/**
 * Bounds the hints shown under one line, however many own suppliers list the article.
 */
const OWN_HINTS_SHOWN = 3;

function Hints({ row, market, own, picked, pick }: LineHints & Pick<Props, "row">) {
  // Returns the finished text, so the line depends on what is shown and not on each letter of the
  // article.
  const asked = useRule(row, ({ article }) => {
    const hint = priceHintFor(market, article);
    return hint && priceHintText(hint);
  });
  // Own prices are filed under normalized articles, so "1r 0750" is looked up as "1R0750". The
  // result is an empty string until the article is one with own prices, so typing an unknown one
  // doesn't change it.
  const key = useRule(row, ({ article }) => {
    const known = normalizeArticle(article);
    return own?.[known] ? known : "";
  });
  // Takes the first three in the order they came; nothing is sorted here.
  const listed = own?.[key]?.slice(0, OWN_HINTS_SHOWN) ?? [];
  // The market price is only text, while the own suppliers can be pressed. The tick in front comes
  // from picked, so it also appears when the supplier was ticked elsewhere in the form.
  return (
    <Lines
      of={[
        asked && { text: asked, kind: "caption" },
        ...listed.map((hint) => ({
          text: `${picked.includes(hint.contactId) ? "☑ " : ""}${ownPriceHintText(hint)}`,
          kind: "caption" as const,
          tone: "safe" as const,
          press: () => pick(hint.contactId),
        })),
      ]}
    />
  );
}
