/*
 * Edits the hours a contractor has for a repair, starting from a deadline group and not from the
 * agreement itself. Typed text is read into a number or null, sent as a PATCH if it differs from
 * the known hours, and written back into the field afterwards. The deadlines query is refreshed,
 * since the group shown here comes from it.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import type { AgreementDeadlineGroup } from "./agreementRecords";
import { readRepairHours } from "./agreementRules";
import { agreementDeadlines } from "./queries";

/**
 * Only null turns into an empty field; a zero would show as "0".
 */
const hoursText = (hours: number | null) => String(hours ?? "");

/** How long a contractor may take for a repair once he has arrived. */
export function RepairHoursEditor({ group }: { group: AgreementDeadlineGroup }) {
  const { agreementId, repairHours: known } = group;
  const form = useForm({ repairHours: hoursText(known) });
  const save = useChange({
    send: (body: { repairHours: number | null }) =>
      api(at("agreements", agreementId), { method: "PATCH", body }),
    refresh: [agreementDeadlines().queryKey],
    refused: ["Срок не сохранён", "Проверьте связь"],
    done: (_, { repairHours }) => form.fill({ repairHours: hoursText(repairHours) }),
  });
  return (
    <Form
      of={form}
      body={(typed) => {
        // Undefined and null differ here: the first is unreadable text and stops the sending, the
        // second is a value that goes to the server.
        const repairHours = readRepairHours(typed.repairHours);
        return repairHours === undefined || repairHours === known ? null : { repairHours };
      }}
      change={save}
      save="Сохранить срок"
    >
      <FormField
        of={form}
        name="repairHours"
        label="Сдача ремонта после прибытия, часов"
        keyboardType="number-pad"
        maxLength={4}
        error={(typed) => (readRepairHours(typed.repairHours) === undefined ? "Введите число" : undefined)}
      />
    </Form>
  );
}
