/*
 * Shows the first and the revised delivery day of an order and lets a permitted user revise it
 * while the parts are on their way. The form checks the typed day and reason, useFormVersion adds
 * the revision that the user had seen, and the PUT carries both. Whether the change went through
 * is judged by the quote's own deliveryDate, which must show the sent day and reason.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan } from "@/core/session";
import { becomes, hasKept } from "@/core/taken";
import { type PartDeliveryDateInput, partDeliveryDateSchema } from "@/model/parts/quoteBodies";
import { isInTransit } from "@/model/parts/quoteCodes";
import type { PartOrder, PartQuote } from "@/model/parts/quoteRecords";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { dots } from "@/model/text/texts";
import { formatIsoDate, isRealDay } from "@/model/time/days";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { IsoDayField } from "@/ui/IsoDayField";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { partQuote } from "../queries";

type Delivery = NonNullable<PartQuote["deliveryDate"]>;

interface Props {
  quoteId: string;
  of: Delivery;
  request: NonNullable<PartQuote["request"]>;
  order: PartOrder;
}

/** When the parts of a fleet's repair come, as the supplier has promised it first and since. */
export function DeliveryDate({ quoteId, of: delivery, request, order }: Props) {
  // The permission alone is not enough: the order must also be in transit and the request still
  // open for planning, or the dates are shown without the form.
  const mayChange = useCan()("request:update");
  const { originalOn, revisedOn, reason } = delivery;
  return (
    <Section title="Срок поставки">
      <Lines
        of={[
          { text: `Первоначальный срок · ${formatIsoDate(originalOn)}`, kind: "caption" },
          revisedOn && dots(`Уточнённый срок · ${formatIsoDate(revisedOn)}`, reason),
        ]}
      />
      {mayChange && isInTransit(order.status) && isOpenForPlanning(request.status) && (
        <DateForm quoteId={quoteId} delivery={delivery} />
      )}
    </Section>
  );
}

const FORM_OF_DAY = "Формат ГГГГ-ММ-ДД";

function DateForm({ quoteId, delivery }: { quoteId: string; delivery: Delivery }) {
  // The day in force is the latest revision, or the original day as long as there is none. It
  // fills the field at first and is what a new day must differ from.
  const known = delivery.revisedOn ?? delivery.originalOn;
  const form = useForm({ date: known, reason: "" });
  // The date that was on the screen goes along, so that a colleague's later one is not overwritten unseen.
  const withVersion = useFormVersion(partQuote(quoteId), ({ deliveryDate }) => {
    // The version is the revision alone, not the day in force. Before the first revision it is
    // undefined and goes out as a previousDate of null, even though the form shows the original
    // day.
    const version = deliveryDate?.revisedOn ?? undefined;
    return { version, sent: version };
  });
  const save = useChange({
    send: (body: PartDeliveryDateInput) =>
      withVersion(
        (previousDate) =>
          api(at("part-quotes", quoteId, "delivery-date"), {
            method: "PUT",
            body: { ...body, previousDate: previousDate ?? null },
          }),
        body.date,
      ),
    // Both day and reason have to match, so a colleague's revision to the same day with another
    // reason does not pass for this one.
    taken: ({ date: revisedOn, reason }) =>
      becomes(partQuote(quoteId), ({ deliveryDate }) => hasKept(deliveryDate, { revisedOn, reason })),
    refresh: [["fleet", "overview"], ["requests"]],
    refused: "here",
    // The reason belongs to one revision, so it is emptied for the next. The date stays, and
    // equals the known day once the quote shows the revision.
    done: () => form.fill({ reason: "" }),
  });
  return (
    <Form
      of={form}
      body={({ date, reason }) => {
        // An unchanged day is no revision, so there is no body to send, and lacks names "новая
        // дата" as what is missing.
        if (date === known) return null;
        // The null for previousDate merely completes the object for the schema; send overwrites it
        // with the version seen. Input that fails the schema gives undefined instead of throwing.
        return partDeliveryDateSchema.safeParse({ date, reason, previousDate: null }).data;
      }}
      lacks={({ date, reason }) => [date === known && "новая дата", !reason.trim() && "причина"]}
      change={save}
      save="Сохранить срок поставки"
    >
      <IsoDayField
        of={form}
        name="date"
        label="Дата, подтверждённая поставщиком"
        hint={FORM_OF_DAY}
        error={({ date }) => (date && !isRealDay(date) ? FORM_OF_DAY : undefined)}
      />
      <FormField of={form} name="reason" label="Причина уточнения срока" multiline maxLength={240} />
    </Form>
  );
}
