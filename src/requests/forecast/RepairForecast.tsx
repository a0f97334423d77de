/*
 * Shows when a repair will be ready, how that day has moved, and a form for changing it in place.
 * The view, the form's version and the check of a save all go by the one query built in
 * repairForecast. The form starts from the saved forecast and an expected late delivery, and a
 * successful save closes it and refreshes everything under the "requests" key, this record
 * included.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { holds } from "@/core/taken";
import { formatIsoDate } from "@/model/time/days";
import { DateField } from "@/ui/DateField";
import { Fold } from "@/ui/Fold";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import { PARTY_CHOICES } from "./forecastParties";
import {
  DECISION_CHOICES,
  editTitle,
  type Forecast,
  type ForecastBody,
  forecastBody,
  forecastForm,
  forecastLines,
  movesDay,
  NEXT_STEP_MIN,
  type RepairForecastRecord,
  savedForm,
  showsForecast,
} from "./forecastRules";

/**
 * The key begins with "requests", so refreshing that family reads the forecast again too.
 */
const repairForecast = (requestId: string) =>
  read<RepairForecastRecord>(
    ["requests", "repair-forecast", requestId],
    at("requests", requestId, "repair-forecast"),
  );

interface Props {
  /** The request's. */
  id: string;
  /** The day on which parts come that are needed earlier. */
  lateDelivery?: string;
}

/** When the repair will be ready, and who has to do what for it. */
export function RepairForecast({ id, lateDelivery }: Props) {
  const { data } = useQuery(repairForecast(id));
  // Draws nothing while the first read is running, after it has failed, or when there is no
  // forecast and the user may not make one. Someone who may edit gets the section even without a
  // forecast.
  if (!data?.forecast && !data?.canEdit) return null;
  const { forecast, history, canEdit } = data;
  return (
    <Section title={lateDelivery ? "Решение по поставке" : "Прогноз готовности ремонта"}>
      {forecast && <Lines of={forecastLines(forecast)} />}
      {history.length > 0 && (
        <Fold title="История переносов" openTitle="Свернуть историю">
          <Lines
            of={history.map(
              ({ from, to, reason }) => `${formatIsoDate(from)} → ${formatIsoDate(to)} · ${reason}`,
            )}
          />
        </Fold>
      )}
      {canEdit && (
        <InPlace title={editTitle(forecast, lateDelivery)}>
          {(close) => <ForecastForm id={id} forecast={forecast} lateDelivery={lateDelivery} close={close} />}
        </InPlace>
      )}
    </Section>
  );
}

function ForecastForm({
  id,
  forecast,
  lateDelivery,
  close,
}: Props & { forecast: Forecast | null; close(): void }) {
  const form = useForm(forecastForm(forecast, lateDelivery));
  // Fixed when the form opens: there is no setter, so a refetch can't add or remove the decision
  // fields while someone is typing. A decision saved earlier keeps them available even when no
  // late delivery is passed in any more.
  const [decides] = useState(!!lateDelivery || !!forecast?.deliveryDecision);
  // Without a saved forecast there is no version yet. The late delivery is left out so that the
  // texts describe the record alone and not what the form suggests.
  const withVersion = useFormVersion(repairForecast(id), ({ forecast: read }) => ({
    version: read?.updatedAt,
    sent: forecastForm(read, undefined),
  }));
  // The PATCH carries the version as ifMatch. Beside it goes savedForm of the body, the
  // counterpart of the texts read from the record above.
  const save = useChange({
    send: (body: ForecastBody) =>
      withVersion(
        (ifMatch) =>
          api<RepairForecastRecord>(at("requests", id, "repair-forecast"), {
            method: "PATCH",
            body,
            ifMatch,
          }),
        savedForm(body, forecast),
      ),
    // Compares the record with the body and with the forecast from before the change.
    taken: (body) => holds(repairForecast(id), (now) => showsForecast(now.forecast, body, forecast)),
    refresh: [["requests"]],
    refused: "here",
    done: close,
  });
  // The deadline is shown only once a decision is chosen, and is demanded under the same
  // condition.
  const hasDecision = useRule(form, ({ action }) => !!action);
  // The same rule decides in lacks whether a reason is required, so the field is on the screen
  // whenever it is asked for. Changing one use without the other could demand a text that can't be
  // entered.
  const moves = useRule(form, (typed) => movesDay(typed, forecast));
  return (
    <Form
      of={form}
      body={(typed) => forecastBody(typed, forecast, decides)}
      lacks={(typed) => [
        decides && !!typed.action && !typed.dueOn.trim() && "срок решения",
        !typed.expectedOn.trim() && "дата готовности",
        tooShort(typed.nextStep, NEXT_STEP_MIN, "следующий шаг"),
        movesDay(typed, forecast) && !typed.changeReason.trim() && "причина переноса",
      ]}
      change={save}
      save={decides ? "Сохранить решение" : "Сохранить прогноз"}
      cancel={close}
    >
      {decides && <FormChoice of={form} name="action" label="Решение" options={DECISION_CHOICES} />}
      {decides && hasDecision && <DateField of={form} name="dueOn" label="Срок решения" />}
      <DateField of={form} name="expectedOn" label="Дата готовности" />
      <FormField of={form} name="blocker" label="Что мешает завершить ремонт" {...LONG} />
      <FormChoice of={form} name="nextParty" label="Кто делает следующий шаг" options={PARTY_CHOICES} />
      <FormField of={form} name="nextStep" label="Следующий шаг" {...LONG} />
      {moves && <FormField of={form} name="changeReason" label="Причина переноса" {...LONG} />}
    </Form>
  );
}

/**
 * Standing below its use is fine: it is read only when ForecastForm renders, after the whole
 * module has run.
 */
const LONG = { multiline: true, maxLength: 500 } as const;
