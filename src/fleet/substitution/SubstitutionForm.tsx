/*
 * Lets the user choose a machine, a site and a time window, and sends them as one substitution.
 * The typed values live in a form store that the parent owns, and the parent's change does the
 * sending. The pickers store ids, while their titles are looked up again in the current lists, so
 * the form shows only what can still be chosen.
 */
import type { FleetSubstitutionInput } from "@/model/fleet/machineBodies";
import { dateTimeError, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import type { FormStore } from "@/ui/formStore";
import { Picker } from "@/ui/Picker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import type { Change } from "@/ui/useChange";
import { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import { windowLacks } from "../fieldWork/visit/windowRules";
import type { FleetSubstitutions } from "./substitutionRecords";
import { endsTooEarly, type SubstitutionTexts, substitutionBody } from "./substitutionRules";

interface Props {
  state: FleetSubstitutions;
  /**
   * Kept by the parent, so closing the form loses nothing that was chosen.
   */
  form: FormStore<keyof SubstitutionTexts>;
  assign: Change<FleetSubstitutionInput>;
  close(): void;
}

/** Sends a working machine to the site of one that stands. */
export function SubstitutionForm({ state, form, assign, close }: Props) {
  const { candidates, sites } = state;
  // Shared by both pickers, which are told apart by their names.
  const pickers = useOneOpen();
  // Undefined when nothing is chosen or the chosen machine has left the candidates. The title then
  // falls back to "Выбрать машину" and the machine is listed as lacking, in step with
  // substitutionBody, which gives null for the same case.
  const machine = useRule(form, (typed) => candidates.find((one) => one.id === typed.equipmentId)?.number);
  const site = useRule(form, (typed) => sites.find((one) => one.id === typed.siteId)?.name);
  // The end is checked twice: by itself as a date, and against the start, which only warns and
  // waits until both times can be read. The close button is off during a send.
  return (
    <>
      <Form
        of={form}
        body={(typed) => substitutionBody(typed, state)}
        lacks={(typed) => [!machine && "машина", !site && "объект", ...windowLacks(typed)]}
        change={assign}
        save="Проверить и назначить"
      >
        <Picker
          of={pickers}
          name="machine"
          title={machine ?? "Выбрать машину"}
          options={candidates.map(({ id: value, number }) => ({ value, label: number }))}
          choose={(equipmentId) => form.fill({ equipmentId })}
        />
        <Picker
          of={pickers}
          name="site"
          title={site ?? "Выбрать объект"}
          options={sites.map(({ id: value, name }) => ({ value, label: name }))}
          choose={(siteId) => form.fill({ siteId })}
        />
        <DateField
          withTime
          of={form}
          name="startsAt"
          label={`Начало${zoneHint()}`}
          error={({ startsAt }) => dateTimeError(startsAt)}
        />
        <DateField
          withTime
          of={form}
          name="endsAt"
          label={`Окончание${zoneHint()}`}
          error={({ endsAt }) => dateTimeError(endsAt)}
          warning={(typed) => (endsTooEarly(typed) ? "Окончание должно быть позже начала." : undefined)}
        />
      </Form>
      <PrimaryButton secondary title="Закрыть" disabled={assign.busy} onPress={close} />
    </>
  );
}
