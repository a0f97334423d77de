import type { MarketQuote } from "@/model/parts/marketRecords";
import type { PriceSuggestion } from "@/model/parts/priceRecords";
import { PART_OFFER_AVAILABILITY_CHOICES, PART_OFFER_ORIGIN_CHOICES } from "@/model/parts/quoteCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Entry } from "@/ui/Entry";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { SideBySide } from "@/ui/SideBySide";
import { useRule } from "@/ui/useRule";
import { listedText } from "./marketTexts";
import { lineField, priceError } from "./offerForm";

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
  const { id, article, name, quantity, unit } = line;
  const price = lineField("price", id);
  const analog = lineField("analog", id);
  const isOriginal = useRule(form, (typed) => typed[lineField("origin", id)] === "ORIGINAL");
  const hasAnalog = useRule(form, (typed) => !!typed[analog]?.trim());
  return (
    <Entry>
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
      <SideBySide>
        <FormField
          of={form}
          name={price}
          label="Цена за ед., ₽"
          accessibilityLabel={`Цена ${article}`}
          placeholder="2000"
          keyboardType="decimal-pad"
          textAlign="right"
          editable={isEditable}
          error={(typed) => (isEditable ? priceError(typed[price]) : undefined)}
        />
        <FormField
          of={form}
          name={analog}
          label="Аналог — артикул, если не оригинал"
          accessibilityLabel={`Аналог ${article}`}
          placeholder="—"
          editable={isEditable && !isOriginal}
        />
      </SideBySide>
      {!isOriginal && hasAnalog && (
        <FormField
          of={form}
          name={lineField("fit", id)}
          label="Применяемость аналога"
          maxLength={500}
          editable={isEditable}
        />
      )}
    </Entry>
  );
}
