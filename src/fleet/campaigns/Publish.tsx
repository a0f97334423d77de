/*
 * Holds the form with which a new bulletin is published. The rules for its fields come from
 * publishForm: they build the body, name what is lacking and give the errors of single fields. The
 * body goes out as a POST with an idempotency key, and the form closes once the bulletin is taken.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, hasKept } from "@/core/taken";
import type { ServiceCampaignInput } from "@/model/fleet/campaignBodies";
import { dayError } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { serviceCampaigns } from "./campaignQueries";
import { bulletinBody, bulletinLacks, NEW_BULLETIN, rangeError, serialError } from "./publishForm";

const WHICH = "Укажите модель или оба края числового диапазона заводских номеров.";

/** A factory asks the owners of certain machines to check them. */
export function Publish({ close }: { close(): void }) {
  const form = useForm(NEW_BULLETIN);
  const publish = useChange({
    send: (body: ServiceCampaignInput, { key }) =>
      api(at("service-campaigns"), { method: "POST", body, idempotencyKey: key }),
    // The answer to a lost request is looked for in the campaign list. The phone knows no id for a
    // new bulletin, so hasKept compares each campaign with the contents that were sent.
    taken: (bulletin) =>
      appears(
        "bulletin",
        serviceCampaigns(),
        (all) => all,
        (one) => hasKept(one, bulletin),
      ),
    refused: "here",
    done: close,
  });
  // serialError looks at the first number alone, while rangeError gets the whole form, because it
  // compares both ends. Its message stands under the second field even when the first number is
  // the one left out: a blank start with "100" as the end is reported there.
  return (
    <Section title="Новый бюллетень">
      <Form
        of={form}
        body={bulletinBody}
        lacks={bulletinLacks}
        change={publish}
        save="Опубликовать"
        cancel={close}
      >
        <FormField of={form} name="title" label="Название бюллетеня" maxLength={160} />
        <FormField of={form} name="brand" label="Марка" maxLength={100} />
        <FormField of={form} name="model" label="Модель" maxLength={100} />
        <FormField
          of={form}
          name="serialFrom"
          label="Заводской номер от"
          keyboardType="number-pad"
          error={({ serialFrom }) => serialError(serialFrom)}
        />
        <FormField
          of={form}
          name="serialTo"
          label="Заводской номер до"
          keyboardType="number-pad"
          error={rangeError}
        />
        <Lines of={[{ text: WHICH, kind: "caption" }]} />
        <DateField of={form} name="dueOn" label="Проверить до" error={({ dueOn }) => dayError(dueOn)} />
        <FormField of={form} name="instructions" label="Инструкция для проверки" multiline maxLength={2500} />
      </Form>
    </Section>
  );
}
