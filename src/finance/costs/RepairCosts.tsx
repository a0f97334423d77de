/*
 * Shows the costs of one repair on demand and lets them be edited in place. Pressing the button
 * enables the query; its record feeds the lines of text and, once opened, the form. The form turns
 * the stored inputs into texts, reads them back through costBody and sends them together with the
 * record's version. A refusal stays inside the form, where the record can be read again.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { readNow } from "@/core/readNow";
import { hasKept, holds } from "@/core/taken";
import { repairCosts } from "@/estimates/queries";
import { REPAIR_COST_FIELDS, type RepairCostInput } from "@/model/finance/repairCosts";
import { ChangeButton } from "@/ui/ChangeButton";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import type { RepairCostsRecord } from "../repairCosts";
import {
  baselineLines,
  COST_FIELDS,
  costBody,
  costError,
  costLines,
  costTexts,
  hoursLine,
  totalLines,
} from "./costRules";

/** What a repair was planned to cost and did cost the service. Read only when somebody asks for it. */
export function RepairCosts({ id }: { id: string }) {
  // Starts false on every mount, so the query stays disabled until the button is pressed. Nothing
  // sets it back.
  const [isAsked, ask] = useState(false);
  const costs = useQuery({ ...repairCosts(id), enabled: isAsked });
  return (
    <Section title="Себестоимость ремонта">
      {isAsked ? (
        <Loaded of={costs} wait="Загрузка…" failed={({ message }) => message} retry="Обновить">
          {(record) => (
            <>
              <Lines of={[hoursLine(record)]} />
              {record.lines.map((line) => (
                <Lines key={line.kind} of={costLines(line)} />
              ))}
              <Lines of={totalLines(record)} />
              <Lines of={baselineLines(record)} />
              <InPlace title="Внести затраты и план">
                {(close) => <CostForm id={id} record={record} close={close} />}
              </InPlace>
            </>
          )}
        </Loaded>
      ) : (
        <PrimaryButton secondary title="Показать затраты" onPress={() => ask(true)} />
      )}
    </Section>
  );
}

/**
 * The form calls close in two cases: when it is cancelled and when a save is done.
 */
interface FormProps {
  id: string;
  record: RepairCostsRecord;
  close(): void;
}

/**
 * Works on the inputs of the record only; the lines and totals shown above it are not edited here.
 */
function CostForm({ id, record, close }: FormProps) {
  const queries = useQueryClient();
  const costs = repairCosts(id);
  // A cost without data starts as an empty field and a stored zero as a written one, so saving an
  // untouched form doesn't turn one into the other.
  const form = useForm(costTexts(record.inputs));
  // Picks the version and the inputs from the record. The inputs go through costTexts, as the body
  // does when it is sent, so useFormVersion gets both in the same form.
  const withVersion = useFormVersion(costs, ({ version, inputs }) => ({ version, sent: costTexts(inputs) }));
  // The version goes along as ifMatch, in the manner of the HTTP condition that ties a write to
  // the state it was based on. Whether the costs were taken is judged by the inputs alone, since
  // the body has no totals to compare.
  const save = useChange({
    send: (body: RepairCostInput) =>
      withVersion(
        (ifMatch) =>
          api<RepairCostsRecord>(at("requests", id, "repair-costs"), { method: "PUT", body, ifMatch }),
        costTexts(body),
      ),
    taken: (body) => holds(costs, ({ inputs }) => hasKept(inputs, body)),
    refresh: [["requests", "detail", id], ["repair-margin"]],
    refused: "here",
    done: close,
  });
  // Form gets the change with its error blanked, because Failure below shows the real one;
  // otherwise both would be given it. The button for reading the record again appears only for an
  // ApiError, and once that reading is done it clears the refusal.
  return (
    // The refusal stands in the form, above the button that gets over it.
    <Form of={form} body={costBody} change={{ ...save, error: null }} save="Сохранить затраты" cancel={close}>
      <Lines
        of={[
          {
            text: "Пустое поле означает, что данных пока нет. Укажите 0, если расходов не было.",
            kind: "caption",
          },
        ]}
      />
      {COST_FIELDS.map((name) => (
        <FormField
          key={name}
          of={form}
          name={name}
          label={REPAIR_COST_FIELDS[name]}
          keyboardType="decimal-pad"
          error={(typed) => costError(typed[name])}
        />
      ))}
      <Failure of={[save]} />
      {save.error instanceof ApiError && (
        <ChangeButton
          secondary
          title="Обновить данные"
          send={() => readNow(queries, costs)}
          taken="onPhone"
          done={save.clear}
        />
      )}
    </Form>
  );
}
