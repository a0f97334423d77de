/*
 * Lets a seller fill in, send and update one offer for a price request. One form store holds the
 * texts of all lines and of the terms; the fields write to it, and offerBody turns it into the
 * request body. A suggestion from the seller's price list can fill that store but sends nothing by
 * itself. When the offer can no longer be edited, only the positions are shown, as locked fields
 * without the form around them.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { MarketQuote } from "@/model/parts/marketRecords";
import { PART_DELIVERY_COST_CHOICES } from "@/model/parts/quoteCodes";
import type { PartOfferInput } from "@/model/parts/sellerBodies";
import { Card } from "@/ui/Card";
import { Entries } from "@/ui/Entries";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { IsoDayField } from "@/ui/IsoDayField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { marketQuote } from "../queries";
import { isOfferEditable, suggestionLines } from "./marketTexts";
import { OfferLine, UNSTATED } from "./OfferLine";
import {
  daysError,
  deliveryPriceError,
  hasDeliveryPrice,
  offerBody,
  offerTexts,
  offerTotalText,
  suggestedTexts,
  validityError,
} from "./offerForm";

/** The seller's prices and terms; once the buyer has chosen, they can only be read. */
export function OfferForm({ quote }: { quote: MarketQuote }) {
  const { id, lines, myOffer, priceSuggestion } = quote;
  // The hooks run before the early return for a read-only offer, since React needs them in the
  // same order on each render.
  const form = useForm(offerTexts(quote));
  const isEditable = isOfferEditable(quote);
  // Setting this to null in read-only mode removes both the suggestion card and the price list
  // caption under each line.
  const suggestion = isEditable ? priceSuggestion : null;
  const offer = useChange<PartOfferInput>({
    send: (body) => api(at("parts-market", id, "offer"), { method: "PUT", body }),
    // Matching values are not proof enough: a seller who resends an unchanged offer would match
    // the old one at once. The offer's updatedAt must also differ from the one before. For a first
    // offer there is no earlier time, so a stored time counts as new.
    taken: (body) =>
      taken(marketQuote(id), ({ myOffer: now }, before) =>
        now && now.updatedAt !== before?.myOffer?.updatedAt && hasKept(now, body) ? now : undefined,
      ),
    refresh: [["parts-market"]],
    done: () => void tell("Отправлено", "Покупатель увидит предложение в сравнении"),
  });
  // Built once for both modes, so the lines look the same whether they stand alone or inside the
  // form. A line without a match in the suggestion gets undefined and shows no price list caption.
  const positions = (
    <Section title="Позиции">
      <Entries of={lines}>
        {(line) => (
          <OfferLine
            form={form}
            line={line}
            isEditable={isEditable}
            listed={suggestion?.lines.find(({ quoteLineId }) => quoteLineId === line.id)}
          />
        )}
      </Entries>
    </Section>
  );
  // The terms, the total and the send button are left out from here on; only the positions remain.
  if (!isEditable) return positions;
  // Delivery days are the one thing that lacks asks for, and blanks count as missing: a value of "
  // " is reported as "срок". The button says "update" only for an ACTIVE offer, so one that was
  // WITHDRAWN is sent again under the first wording.
  return (
    <>
      {suggestion && (
        <Card>
          <Lines of={suggestionLines(suggestion, lines.length)} />
          <PrimaryButton
            secondary
            title="Подставить из прайса"
            onPress={() => form.fill(suggestedTexts(suggestion))}
          />
        </Card>
      )}
      <Form
        of={form}
        body={(typed) => offerBody(typed, lines)}
        lacks={({ deliveryDays }) => [!deliveryDays?.trim() && "срок"]}
        change={offer}
        save={myOffer?.status === "ACTIVE" ? "Обновить предложение" : "Отправить предложение"}
      >
        {positions}
        {myOffer?.reconfirmRequestedAt && (
          <Lines of={[{ text: "Покупатель просит подтвердить цену и наличие", tone: "warn" }]} />
        )}
        <Terms form={form} lines={lines} />
      </Form>
    </>
  );
}

/**
 * Works on the same store as the positions, which is why the total can follow prices typed outside
 * this component.
 */
function Terms({ form, lines }: { form: FormStore; lines: MarketQuote["lines"] }) {
  // The delivery price field is there only while the typed terms call for it, so its error check
  // does not show on other terms.
  const pricesDelivery = useRule(form, hasDeliveryPrice);
  // Takes the asked lines as well as the typed texts, the same pair that offerBody gets on
  // sending.
  const total = useRule(form, (typed) => offerTotalText(typed, lines));
  return (
    <>
      <IsoDayField
        of={form}
        name="validUntil"
        label="Цена и наличие действуют до"
        placeholder="ГГГГ-ММ-ДД"
        error={validityError}
      />
      <FormField
        of={form}
        name="deliveryDays"
        label="Срок, дней"
        keyboardType="number-pad"
        error={({ deliveryDays }) => daysError(deliveryDays)}
      />
      <FormChoice
        of={form}
        name="deliveryCostMode"
        label="Условия доставки"
        options={[UNSTATED, ...PART_DELIVERY_COST_CHOICES]}
      />
      {pricesDelivery && (
        <FormField
          of={form}
          name="deliveryPrice"
          label="Доставка, ₽"
          keyboardType="decimal-pad"
          error={({ deliveryPrice }) => deliveryPriceError(deliveryPrice)}
        />
      )}
      <FormField
        of={form}
        name="comment"
        label="Комментарий"
        placeholder="Дополнительные условия"
        multiline
      />
      <Lines of={[total]} />
    </>
  );
}
