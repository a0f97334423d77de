/*
 * Edits and sends the company's offer, either a new one or a change of `initial`. The texts live
 * in the form store that the caller passes in; `offerBody` turns them into a request body, and
 * `useChange` sends it. Before sending, the listing is read again so that a colleague's newer
 * offer is not overwritten unseen. After a success the user is told the result, and `onDone` lets
 * the caller discard the typed texts.
 */
import { useQueryClient } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readNow } from "@/core/readNow";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { contractorPayoutText } from "@/finance/platformFee";
import type { ExchangeListing, Offer } from "@/model/exchange/listings";
import { formatRub } from "@/model/money/roubles";
import { OFFER_SCOPE_LABELS, type OfferScope } from "@/model/requests/actParts";
import { AppError } from "@/model/server/errors";
import { numberError, readNumber } from "@/model/text/decimals";
import { mskLabel } from "@/model/time/timeZones";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import { exchangeKeys, exchangeListing } from "../queries";
import { momentError } from "../typedMoments";
import { holdsOffer, type OfferInput, type OfferTyped, offerBody } from "./offerRules";

/**
 * `Object.entries` types its keys as plain strings, so the cast gives back the scope names that
 * `FormField` needs. The order of the labels object is also the order of the fields on the screen.
 */
const SCOPE = Object.entries(OFFER_SCOPE_LABELS) as [keyof OfferScope, string][];

interface Props {
  of: FormStore<keyof OfferTyped>;
  listing: ExchangeListing;
  /** The offer to change; none for a new one. */
  initial: Offer | null;
  /** The user has not seen `initial` as it was sent: a colleague was faster. */
  isReplaced: boolean;
  onDone(): void;
  onCancel?(): void;
}

export function OfferForm({ of: form, listing, initial, isReplaced, onDone, onCancel }: Props) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const { id, mode, price, customer, kalvorFeePercent } = listing;
  const isFixed = mode === "FIXED_PRICE";
  // The same word labels the button and is quoted in the warning about a replaced offer, so the
  // two can't drift apart.
  const save = isFixed ? "Беру" : initial ? "Сохранить" : "Откликнуться";
  // With a fixed price the payout comes from the listing, otherwise from the price being typed.
  // Text that gives no number is passed on as null, and a listing without a fee percentage shows
  // no payout line.
  const payout = useRule(form, (typed) => {
    if (kalvorFeePercent === null) return null;
    return contractorPayoutText(isFixed ? price : (readNumber(typed.price) ?? null), kalvorFeePercent);
  });
  const send = useChange({
    // The listing is read anew here because the `initial` on the screen may be older than what the
    // server holds by the time the button is pressed.
    send: async (body: OfferInput, { key, user }) => {
      // A colleague's offer would be replaced by this one.
      const { myOffer } = await readNow(queries, exchangeListing(id));
      // For a new offer `initial` is null, so the right side is undefined and an active offer of a
      // colleague stops the sending. For a change, equal `updatedAt` values let it through and a
      // later one stops it. An offer that is not active never stops it, as there is nothing
      // standing to replace.
      if (myOffer?.status === "ACTIVE" && myOffer.updatedAt !== initial?.updatedAt)
        throw new AppError("STALE_VERSION", "Отклик уже отправил коллега. Проверьте его и повторите");
      const path = at("exchange", "listings", id, "offer");
      // A new offer and a change take the same POST. The idempotency key lets a repeated request
      // be recognised as the same one.
      return api<Offer>(path, { method: "POST", body, idempotencyKey: key, user });
    },
    // Finds out from the listing whether the offer arrived. Matching terms alone don't suffice:
    // `updatedAt` must also differ from that in `before`, or saving an offer without changes would
    // take the old one for the new. The offer found is returned, and undefined means that it isn't
    // there yet.
    taken: (body) =>
      taken(exchangeListing(id), ({ myOffer }, before) =>
        myOffer && myOffer.updatedAt !== before?.myOffer?.updatedAt && holdsOffer(myOffer, body)
          ? myOffer
          : undefined,
      ),
    refresh: [exchangeKeys.all],
    fields: ["startAt", "durationHours", "comment", ...(isFixed ? [] : ["price"])],
    refused: ["Не получилось", "Отклик не отправлен"],
    done: (offer) => {
      // An offer may come back with a request already made from it. Then the user is told its
      // number instead of being asked to wait for the customer's choice.
      const { contractorRequest } = offer;
      if (contractorRequest) {
        void tell("Заявка ваша", `Создана заявка ${contractorRequest.number}. Возьмите её в работу`);
      } else void tell("Отклик отправлен", `${formatRub(offer.price)}. Дождитесь выбора заказчика`);
      // Goes last, since the caller replaces this form with a fresh one. The dialog isn't awaited,
      // so the form is reset while the message may still be open.
      onDone();
    },
  });
  return (
    <Section title={isFixed ? `Отклик на ${formatRub(price)}` : "Ваше предложение"}>
      <Form
        of={form}
        body={(typed) => offerBody(typed, listing, initial)}
        lacks={({ price, durationHours }) => [
          !isFixed && !price.trim() && "цена работ",
          !durationHours.trim() && "сколько займёт",
        ]}
        change={send}
        save={save}
        cancel={onCancel}
      >
        {initial && isReplaced && (
          <Lines
            of={[
              {
                text: `Отклик уже отправлен: ${formatRub(initial.price)}. «${save}» заменит его`,
                tone: "warn",
              },
            ]}
          />
        )}
        {!isFixed && (
          <FormField
            of={form}
            name="price"
            label="Цена работ, ₽"
            keyboardType="decimal-pad"
            error={(typed) => numberError(typed.price)}
          />
        )}
        {payout && <Text style={text.caption}>{payout}</Text>}
        <DateField
          withTime
          of={form}
          name="startAt"
          label={`Когда начнёте — время заказчика, ${mskLabel(customer.timeZone)}`}
          placeholder="01.10.2026 09:00"
          error={({ startAt }) => momentError(startAt, customer.timeZone)}
        />
        <FormField
          of={form}
          name="durationHours"
          label="Сколько займёт, ч"
          keyboardType="decimal-pad"
          error={({ durationHours }) => numberError(durationHours)}
        />
        <Text role="heading" style={text.heading}>
          Что входит в цену
        </Text>
        {SCOPE.map(([part, caption]) => (
          <FormField key={part} of={form} name={part} label={caption} maxLength={600} multiline />
        ))}
        <FormField
          of={form}
          name="comment"
          label="Комментарий (необязательно)"
          placeholder="Что входит в цену, какие запчасти привезёте"
          multiline
          numberOfLines={3}
        />
      </Form>
    </Section>
  );
}
