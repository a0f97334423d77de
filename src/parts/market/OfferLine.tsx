/*
 * Draws one asked part and the inputs for what the seller offers in its place. It keeps no state
 * of its own: the fields read and write the form store it is given, under names made from the
 * line's id. Two rules on that store, whether the part is original and whether an analog is typed,
 * decide which inputs are open or shown. In read-only mode the choices vanish, while price and
 * analog stay as locked fields.
 */
import { StyleSheet, Text } from "react-native";
import type { MarketQuote } from "@/model/parts/marketRecords";
import type { PriceSuggestion } from "@/model/parts/priceRecords";
import { PART_OFFER_AVAILABILITY_CHOICES, PART_OFFER_ORIGIN_CHOICES } from "@/model/parts/quoteCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { useRule } from "@/ui/useRule";
import { listedText } from "./marketTexts";
import { lineField, priceError } from "./offerForm";

/**
 * These two captions are used in two places: as a shared row above the inputs, or as the inputs'
 * own labels when the text is large.
 */
const PRICE = "Цена за ед., ₽";
const ANALOG = "Аналог — артикул, если не оригинал";
/**
 * The entry for no choice made. It leads the options of each choice here and of the delivery terms
 * in the offer form, so a seller can take an answer back.
 */
export const UNSTATED = { value: "", label: "Не указано" };

interface Props {
  form: FormStore;
  line: MarketQuote["lines"][number];
  isEditable: boolean;
  /** In the seller's own price list. */
  listed: PriceSuggestion["lines"][number] | undefined;
}

/** One part of a price request, with what the seller offers. */
export function OfferLine({ form, line, isEditable, listed }: Props) {
  const { text } = useTheme();
  // The inputs stand below each other then, each under its own caption.
  const isLarge = useLargeText();
  const { id, article, name, quantity, unit } = line;
  // All lines share one store, so the line's id has to be part of each field name; otherwise a
  // price typed for one part would land in the others.
  const price = lineField("price", id);
  const analog = lineField("analog", id);
  // ORIGINAL locks the analog input and hides the field about its fit. Nothing here clears what
  // was typed there, so it shows up again when the origin is changed back.
  const isOriginal = useRule(form, (typed) => typed[lineField("origin", id)] === "ORIGINAL");
  // The trim keeps an analog of spaces only from opening the fit field, and a field that is not in
  // the store yet counts as empty.
  const hasAnalog = useRule(form, (typed) => !!typed[analog]?.trim());
  // With normal text the visible label is empty and the caption stands above, so the accessibility
  // label names the field and the article; without it a screen reader could not tell the rows
  // apart. Price errors are dropped in read-only mode, where the seller could not correct them.
  return (
    <>
      <Lines
        of={[
          `${dots(article, name)} — ${formatNumber(quantity)} ${unit}`,
          listed && { text: listedText(listed), kind: "caption" },
        ]}
      />
      {isEditable && (
        <>
          <FormChoice
            of={form}
            name={lineField("availability", id)}
            label="Наличие"
            options={[UNSTATED, ...PART_OFFER_AVAILABILITY_CHOICES]}
          />
          <FormChoice
            of={form}
            name={lineField("origin", id)}
            label="Вариант детали"
            options={[UNSTATED, ...PART_OFFER_ORIGIN_CHOICES]}
          />
        </>
      )}
      <Group>
        {!isLarge && (
          <SideBySide>
            <Text style={[text.secondary, styles.caption]}>{PRICE}</Text>
            <Text style={[text.secondary, styles.caption]}>{ANALOG}</Text>
          </SideBySide>
        )}
        <SideBySide>
          <FormField
            of={form}
            name={price}
            label={isLarge ? PRICE : ""}
            accessibilityLabel={`Цена ${article}`}
            placeholder="—"
            keyboardType="decimal-pad"
            style={styles.price}
            editable={isEditable}
            error={(typed) => (isEditable ? priceError(typed[price]) : undefined)}
          />
          <FormField
            of={form}
            name={analog}
            label={isLarge ? ANALOG : ""}
            accessibilityLabel={`Аналог ${article}`}
            placeholder="—"
            editable={isEditable && !isOriginal}
          />
        </SideBySide>
      </Group>
      {!isOriginal && hasAnalog && (
        <FormField
          of={form}
          name={lineField("fit", id)}
          label="Применяемость аналога"
          maxLength={500}
          editable={isEditable}
        />
      )}
    </>
  );
}

// Captions of one line and of two both end above their inputs.
const styles = StyleSheet.create({ caption: { marginTop: "auto" }, price: { textAlign: "right" } });
