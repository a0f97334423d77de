/*
 * Lets a factory turn a claim into a service order in two steps: create a draft request, then hand
 * it to a dealer or put it on the exchange. One query on the claim's order state decides what is
 * shown, so each step appears when that state allows it. The values of both forms live in the
 * outermost component and are passed down, while the inner components send the steps and draw the
 * fields.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { SiteForm } from "@/company/SiteForm";
import { at } from "@/core/at";
import { putAnswer } from "@/core/putAnswer";
import { useCan, useSession } from "@/core/session";
import { requestPath } from "@/model/requests/requestLinks";
import { Fold } from "@/ui/Fold";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { OrderChoice } from "./OrderChoice";
import { type ClaimServiceOrderState, claimServiceOrder, serviceOrderPath } from "./serviceOrder";
import {
  FIRST_DRAFT,
  FIRST_HAND_OVER,
  type HandOver,
  handOver,
  handOverTitle,
  hoursError,
  type OrderDraft,
  orderDraft,
  TARGETS,
  withSite,
} from "./serviceOrderRules";
import { useOrderStep } from "./useOrderStep";

/** A factory orders the work on a claim from one of its dealers or from the exchange. */
export function ClaimServiceOrder({ id }: { id: string }) {
  // Kept here, so that a folded section opens as it was.
  const draft = useForm(FIRST_DRAFT);
  // Separate from the draft's form, because the two steps have their own fields and send different
  // bodies.
  const receiver = useForm(FIRST_HAND_OVER);
  // Whether the form for a new site stands in place of the choice of sites. It is kept here with
  // the forms, so it outlives the parts below.
  const [isNewSite, setNewSite] = useState(false);
  const isFactory = useSession().user?.companyMode === "FACTORY";
  const may = useCan();
  // Comes after the hooks above, which React needs to run in the same order on each render. All
  // three rights are required together, as the section covers deciding, creating and publishing.
  // Returning here also keeps `Order` from mounting, so its query doesn't start for those who may
  // not use it.
  if (!isFactory || !may("claim:decide") || !may("request:create") || !may("exchange:publish")) return null;
  return (
    <Section title="Передача работ по рекламации">
      <Fold title="Выбрать дилера или биржу" openTitle="Свернуть">
        <Order id={id} draft={draft} receiver={receiver} isNewSite={isNewSite} setNewSite={setNewSite} />
      </Fold>
    </Section>
  );
}

interface OrderProps {
  id: string;
  draft: DraftForm;
  receiver: ReceiverForm;
  isNewSite: boolean;
  setNewSite(open: boolean): void;
}

/**
 * The field names come from the starting values, so a field added to `FIRST_DRAFT` is at once a
 * valid name for the controls, and a removed one fails to compile where it is still used.
 */
type DraftForm = FormStore<keyof typeof FIRST_DRAFT>;
type ReceiverForm = FormStore<keyof typeof FIRST_HAND_OVER>;

/**
 * Without an order, an available claim gets the draft form and an unavailable one the closing
 * line. With an order, its button is shown, and the receiver's form joins it as long as
 * `canPublish` holds. The draft and receiver forms therefore never show together.
 */
function Order({ id, draft, receiver, isNewSite, setNewSite }: OrderProps) {
  const state = useQuery(claimServiceOrder(id));
  return (
    <Loaded of={state} wait="Загрузка…" failed={({ message }) => message} retry="Повторить">
      {(known) => (
        <>
          {known.order && <Ordered order={known.order} />}
          {known.available && !known.order && (
            <Draft id={id} state={known} form={draft} isNewSite={isNewSite} setNewSite={setNewSite} />
          )}
          {known.order?.canPublish && <Receiver id={id} state={known} form={receiver} />}
          <Lines of={[!known.available && !known.order && "Рекламация закрыта для передачи работ."]} />
        </>
      )}
    </Loaded>
  );
}

/**
 * This `id` is the order's own and opens the request's page; in the rest of the file `id` is the
 * claim's.
 */
function Ordered({
  order: { id, number, listing, canPublish },
}: {
  order: NonNullable<ClaimServiceOrderState["order"]>;
}) {
  return (
    <>
      <PrimaryButton
        // To hand it over is what comes next.
        secondary={canPublish}
        title={`Открыть заявку ${number}`}
        onPress={() => router.push(requestPath(id))}
      />
      <Lines of={[listing && (listing === "DEALER" ? "Отправлена дилеру" : "Опубликована на бирже")]} />
    </>
  );
}

/**
 * `isNewSite` does more than swap the controls. While it is true the body is null and the site is
 * listed as lacking, even if one was chosen before, so a half-entered site can't be passed over in
 * favour of the old choice.
 */
interface DraftProps extends Pick<OrderProps, "id" | "isNewSite" | "setNewSite"> {
  state: ClaimServiceOrderState;
  form: DraftForm;
}

/** The factory's own request, which is not handed over yet. */
function Draft({ id, state, form, isNewSite, setNewSite }: DraftProps) {
  const { text } = useTheme();
  const queries = useQueryClient();
  // The same key that `Order` reads by, so what is written to the cache under it reaches the list
  // of sites shown here.
  const { queryKey } = claimServiceOrder(id);
  // The predicate accepts any state, in contrast to the one for publishing below, which compares
  // the listing with what was sent.
  const create = useOrderStep<OrderDraft>(id, serviceOrderPath(id), () => true);
  return (
    <Form
      of={form}
      body={(typed) => (isNewSite ? null : orderDraft(typed, state))}
      lacks={({ equipmentId, siteId, description }) => [
        !equipmentId && "машина",
        (isNewSite || !siteId) && "объект выезда",
        tooShort(description, 5, "работы для исполнителя"),
      ]}
      change={create}
      save="Создать черновик"
    >
      <Text style={text.caption}>
        Завод будет заказчиком работ. Адрес выбранного объекта будет виден исполнителям.
      </Text>
      {state.machines.length === 0 && (
        <Text style={text.caption}>Добавьте машину этой марки в справочник завода.</Text>
      )}
      <OrderChoice of={form} name="equipmentId" label="Машина" options={state.machines} />
      {isNewSite ? (
        <SiteForm
          clientId={null}
          onCreated={(site) => {
            // Read when the site arrives, not when the form was drawn, so newer data isn't
            // overwritten with an older copy. With nothing in the cache there is no state to
            // extend, and the refetch below brings the site instead.
            const known = queries.getQueryData<ClaimServiceOrderState>(queryKey);
            if (known) putAnswer(queries, queryKey, withSite(known, site));
            // The site is already among the cached options by now, so the choice that returns on
            // the next line has an option to match this id.
            form.fill({ siteId: site.id });
            setNewSite(false);
            // Replaces the state patched by hand with the server's. It isn't awaited, as the form
            // can be used meanwhile.
            void queries.invalidateQueries({ queryKey });
          }}
          onCancel={() => setNewSite(false)}
        />
      ) : (
        <>
          <OrderChoice of={form} name="siteId" label="Объект выезда" options={state.sites} />
          <PrimaryButton secondary title="Новый объект" onPress={() => setNewSite(true)} />
        </>
      )}
      <FormField of={form} name="description" label="Работы для исполнителя" multiline maxLength={2000} />
    </Form>
  );
}

interface ReceiverProps {
  id: string;
  state: ClaimServiceOrderState;
  form: ReceiverForm;
}

/** Who gets the draft. */
function Receiver({ id, state, form }: ReceiverProps) {
  const { text } = useTheme();
  // Follows the form's current target, so the dealer list and the title of the save button change
  // with the choice.
  const target = useRule(form, (typed) => typed.target);
  // Holds when there is a listing and its kind fits the body sent: DEALER goes with a dealer's id,
  // any other listing with a null one. A DEALER listing after a body with `dealerId` null doesn't
  // match, and neither does a state with no listing.
  const send = useOrderStep<HandOver>(
    id,
    serviceOrderPath(id) + at("publish"),
    ({ listing }, { dealerId }) => !!listing && (listing === "DEALER") === (dealerId !== null),
  );
  // A dealer is required just when the target is "dealer". If the factory has none for this brand,
  // the explanation takes the place of the choice.
  return (
    <Form
      of={form}
      body={(typed) => handOver(typed, state)}
      lacks={(typed) => [
        !typed.target && "кому передать",
        typed.target === "dealer" && !typed.dealerId && "дилер",
        tooShort(typed.city, 2, "город"),
      ]}
      change={send}
      save={handOverTitle(target)}
    >
      <OrderChoice of={form} name="target" label="Кому передать" options={TARGETS} />
      {target === "dealer" &&
        (state.dealers.length > 0 ? (
          <OrderChoice of={form} name="dealerId" label="Дилер" options={state.dealers} />
        ) : (
          <Text style={text.caption}>
            По этой марке нет доступных дилеров, подтверждённых вашим заводом. Проверьте статусы в разделе
            «Сервисная сеть» на сайте.
          </Text>
        ))}
      <FormField of={form} name="city" label="Город" maxLength={100} />
      <FormField
        of={form}
        name="offersHours"
        label="Принимать отклики, ч"
        keyboardType="number-pad"
        error={({ offersHours }) => hoursError(offersHours)}
      />
    </Form>
  );
}
