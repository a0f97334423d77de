/*
 * Shows when a repair is to be checked and, to those who may, offers a form that sets the time.
 * The time is either days after the return or engine hours from a baseline. The editor owns the
 * typed texts and the open state, while `ScheduleForm` exists only when open and owns the saving.
 * `bodyOf` is the one place where texts become a request body, and the error text relies on it
 * too.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, holds } from "@/core/taken";
import {
  LATEST_CHECK,
  type RepairCheckSchedule,
  type RepairCheckScheduleInput,
  repairCheckScheduleSchema,
} from "@/model/fleet/repairCheckSchedule";
import { equipmentDowntimes } from "@/operator/downtime/downtimeRules";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useOneOpen } from "@/ui/useOneOpen";

interface Downtime {
  id: string;
  equipmentId: string;
  /** Its user may set or change the schedule. */
  canScheduleRepairCheck: boolean;
  /**
   * Null while no check is set; the form then starts with days and an empty interval.
   */
  repairCheckSchedule: RepairCheckSchedule | null;
}

const CONDITIONS = [
  { value: "DAYS", label: "Дни после возврата" },
  { value: "HOURS", label: "Моточасы от текущего показания" },
];

/**
 * Hours are stored as a distance from the baseline but shown as the meter reading to wait for: a
 * baseline of 1200 and a value of 50 read as 1250. Days are shown as stored.
 */
const whenText = (schedule: RepairCheckSchedule): string =>
  schedule.kind === "DAYS"
    ? `через ${schedule.value} сут. после возврата`
    : `при ${schedule.baselineHours + schedule.value} моточасах`;

/**
 * `safeParse` does not throw, so input that the schema refuses gives undefined. `Number` turns
 * "abc" into NaN and leaves the judgement to the schema.
 */
const bodyOf = (typed: { kind: string; value: string }): RepairCheckScheduleInput | undefined =>
  repairCheckScheduleSchema.safeParse({ kind: typed.kind, value: Number(typed.value) }).data;

/**
 * An empty field gets no message, so a form just opened does not complain. The upper limit follows
 * the chosen kind, so a number may become wrong when only the kind is switched.
 */
const intervalError = (typed: { kind: string; value: string }): string | undefined =>
  typed.value.trim() && !bodyOf(typed)
    ? `Целое число от 1 до ${LATEST_CHECK[typed.kind === "HOURS" ? "HOURS" : "DAYS"]}`
    : undefined;

/** When the operator is to say whether the repair has held, and the form that sets it. */
export function RepairCheckScheduleEditor({ item }: { item: Downtime }) {
  // The permission comes with each downtime and hides only the button and the form; the schedule
  // line is drawn for everyone.
  const { id, canScheduleRepairCheck, repairCheckSchedule: schedule } = item;
  const open = useOneOpen();
  // What was typed stays when the form is closed and opened again.
  const form = useForm({ kind: schedule?.kind ?? "DAYS", value: schedule ? String(schedule.value) : "" });
  return (
    <>
      <Lines of={[schedule && `Контроль после ремонта · ${whenText(schedule)}`]} />
      {canScheduleRepairCheck &&
        (open.isOpen(id) ? (
          <ScheduleForm item={item} form={form} close={open.close} />
        ) : (
          <PrimaryButton
            secondary
            title={schedule ? "Изменить срок контроля" : "Назначить контроль после ремонта"}
            onPress={() => open.toggle(id)}
          />
        ))}
    </>
  );
}

interface FormProps {
  item: Downtime;
  form: FormStore<"kind" | "value">;
  close(): void;
}

function ScheduleForm({ item: { id, equipmentId }, form, close }: FormProps) {
  // The machine's list of downtimes shows whether a change was taken: it must hold the downtime
  // with this id, with a schedule that matches the body sent. Both the operator's and the fleet's
  // queries are refreshed.
  const save = useChange({
    send: (body: RepairCheckScheduleInput) =>
      api(at("downtimes", id, "repair-check-schedule"), { method: "PUT", body }),
    taken: (body) =>
      holds(equipmentDowntimes(equipmentId), (all) =>
        all.some((downtime) => downtime.id === id && hasKept(downtime.repairCheckSchedule, body)),
      ),
    refresh: [["operator"], ["fleet"]],
    refused: "here",
    done: close,
  });
  // Cancelling and a successful save share `close`, so either way the editor returns to its
  // button.
  return (
    <Form of={form} body={bodyOf} change={save} save="Сохранить контроль" cancel={close}>
      <FormChoice of={form} name="kind" label="Условие контроля" options={CONDITIONS} />
      <FormField
        of={form}
        name="value"
        label="Интервал контроля"
        keyboardType="number-pad"
        error={intervalError}
      />
    </Form>
  );
}
