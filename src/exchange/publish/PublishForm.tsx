/*
 * Publishes a repair request to the exchange, or offers it to one of the customer's own services
 * first. The form starts from texts drawn from the request, `publishBody` makes the body from
 * them, and `useChange` sends it and checks the request for the resulting listing. `OwnServices`
 * works on the same form store, so the service chosen there changes the button's label here.
 * Leaving the screen is the last step of a success and also what cancelling does.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { LISTING_MODE_LABELS, type ListingMode } from "@/model/exchange/exchange";
import type { ListingSummary } from "@/model/exchange/exchangeDeals";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { numberError } from "@/model/text/decimals";
import { contactsInTextWarning } from "@/model/text/hiddenContacts";
import { zoneHint } from "@/model/time/dateInput";
import { requestDetail } from "@/requests/queries";
import { DateField } from "@/ui/DateField";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { exchangeKeys, priorityServices } from "../queries";
import { momentError } from "../typedMoments";
import {
  firstTexts,
  isPublished,
  OFFER_WINDOWS,
  type PublishListingInput,
  type PublishTyped,
  publishBody,
} from "./publishRules";

/**
 * The values are the listing modes themselves, which `mode` is cast to below; a value outside
 * `ListingMode` would find no hint in `LISTING_MODE_LABELS`.
 */
const MODES = [
  { value: "OFFERS", label: "Предложения" },
  { value: "FIXED_PRICE", label: "Своя цена" },
];

export function PublishForm({ request }: { request: RequestDetail }) {
  const { text, tone } = useTheme();
  const { id, number, title, description } = request;
  const leave = useLeave();
  const form = useForm(firstTexts(request));
  // The store holds plain texts, hence the cast. The mode picks the hint and decides whether the
  // price is labelled as an optional guide or as the price itself.
  const mode = useRule(form, (typed) => typed.mode as ListingMode);
  // True as soon as a service is chosen, which is enough to name the button after what it will do.
  const isOwnFirst = useRule(form, ({ priorityCompanyId }) => !!priorityCompanyId);
  const publish = useChange({
    // Just `priority` is needed from the answer, to tell which of the two ways the request went.
    // The idempotency key marks a repeated sending as the same publication.
    send: (body: PublishListingInput, { key }) =>
      api<Pick<ListingSummary, "priority">>(at("requests", id, "listing"), {
        method: "POST",
        body,
        idempotencyKey: key,
      }),
    // Three things must hold for the request's listing to count as this publication: it is open,
    // its `publishedAt` differs from the one in `before`, and its terms match the body. Without
    // the time check, an open listing from earlier with the same terms would pass for the new one.
    taken: (body) =>
      taken(requestDetail(id), ({ listing }, before) =>
        // A request that is published again may keep its listing.
        listing?.status === "OPEN" &&
        listing.publishedAt !== before?.listing?.publishedAt &&
        isPublished(listing, body)
          ? listing
          : undefined,
      ),
    refresh: [["requests"], exchangeKeys.all],
    fields: ["price", "city", "wantedStartAt", "priorityCompanyId"],
    refused: ["Не получилось", "Заявка не передана"],
    // The message follows the `priority` in the result and not the choice in the form, so it tells
    // what actually came of the request. The screen is left without waiting for the dialog to be
    // closed.
    done: ({ priority }) => {
      void tell(priority ? "Заявка передана своему сервису" : "Заявка на бирже", `Заявка ${number} передана`);
      leave();
    },
  });
  // Looks for contacts in the request's title and description, not in this form's fields. The
  // result is a warning and doesn't hold back the publishing.
  const warning = contactsInTextWarning(title, description);
  return (
    <FormScreen
      of={form}
      body={publishBody}
      lacks={({ city }) => [tooShort(city, 2, "город")]}
      change={publish}
      save={isOwnFirst ? "Предложить своему сервису" : "Передать на биржу"}
      cancel={leave}
    >
      <Text style={text.caption}>
        Исполнители увидят технику, описание, фото неисправности, адрес ремонта и рейтинг заказчика. Названия
        организаций и контакты открываются после выбора.
      </Text>
      {warning && <Text style={[text.secondary, tone.warn]}>{warning}</Text>}
      <Group>
        <FormChoice of={form} name="mode" label="Как выбрать исполнителя" options={MODES} />
        <Text style={text.caption}>{LISTING_MODE_LABELS[mode].hint}</Text>
      </Group>
      <FormField
        of={form}
        name="price"
        label={mode === "OFFERS" ? "Ориентир по цене, ₽ (необязательно)" : "Цена, ₽"}
        keyboardType="decimal-pad"
        error={({ price }) => numberError(price)}
      />
      <FormField of={form} name="city" label="Город" placeholder="Красноярск" />
      <DateField
        withTime
        of={form}
        name="wantedStartAt"
        label={`Когда начать${zoneHint()}, необязательно`}
        placeholder="01.10.2026 09:00"
        error={({ wantedStartAt }) => momentError(wantedStartAt)}
      />
      <FormChoice of={form} name="offersHours" label="Принимать отклики" options={OFFER_WINDOWS} />
      <OwnServices requestId={id} form={form} />
    </FormScreen>
  );
}

/** The customer's own services, one of which may be asked before all others. */
function OwnServices({ requestId, form }: { requestId: string; form: FormStore<keyof PublishTyped> }) {
  const { text } = useTheme();
  // While the query is loading or after it has failed the list is empty, and the group stays
  // hidden unless a service is already chosen.
  const { data: services = [] } = useQuery(priorityServices(requestId));
  // Read from the store and not from the loaded list, so a chosen service that has dropped out of
  // the list still counts as chosen.
  const isOwnFirst = useRule(form, ({ priorityCompanyId }) => !!priorityCompanyId);
  // The service may have been disconnected since it was chosen: that has to be told and undone here.
  if (services.length === 0 && !isOwnFirst) return null;
  // The first option goes straight to the exchange and is there even with an empty list, which
  // gives the user a way to undo a choice that is no longer offered.
  return (
    <Group>
      <FormChoice
        of={form}
        name="priorityCompanyId"
        label="Кому предложить заявку"
        options={[
          { value: "", label: "Сразу на биржу" },
          ...services.map(({ id, name }) => ({ value: id, label: `Сначала своему сервису · ${name}` })),
        ]}
      />
      {isOwnFirst && (
        <Text style={text.caption}>
          Сервис получит 2 рабочих часа. Затем откроется обычный приём откликов.
        </Text>
      )}
    </Group>
  );
}
