/*
 * Shows a machine's downtimes and offers the step that fits its state: closing the open one, or
 * reporting that the machine stands. The downtimes query drives it all: it decides which button
 * appears, and both changes look in it for proof that they were taken. Rights narrow the choice
 * further, as an operator may close a downtime here but not open one. Both changes refresh the
 * same two groups of queries.
 */
import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { appears, hasKept, taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { RepairCheckScheduleEditor } from "@/fleet/RepairCheckScheduleEditor";
import { DOWNTIME_CATEGORIES, DOWNTIME_CATEGORY_LABELS } from "@/model/operator/downtimes";
import { ChangeButton } from "@/ui/ChangeButton";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useOneOpen } from "@/ui/useOneOpen";
import { closeDowntime, tellWorking } from "./closeDowntime";
import {
  downtimeLabel,
  downtimeLines,
  type EquipmentDowntime,
  equipmentDowntimes,
  openDowntime,
} from "./downtimeRules";

interface Props {
  equipmentId: string;
}

/** Whether the machine works or stands, since when, and at what cost. */
export function EquipmentDowntimeSection({ equipmentId }: Props) {
  const downtimes = useQuery(equipmentDowntimes(equipmentId));
  const mayClose = useCan()("downtime:write");
  // An operator with the right to write is still kept from opening. Both hooks run on every
  // render, since mayClose is worked out beforehand and the session is read first.
  const mayOpen = useSession().user?.role !== "OPERATOR" && mayClose;
  return (
    <Loaded
      of={downtimes}
      title="Простой"
      wait="Загрузка…"
      missing="Не удалось загрузить. Проверьте связь и откройте экран заново"
    >
      {(all) => {
        const open = openDowntime(all);
        // The first downtime that can have a repair check scheduled or already has one. Its id is
        // the editor's key, so another downtime gets a fresh editor and not the old one's state.
        const checked = all.find((one) => one.canScheduleRepairCheck || one.repairCheckSchedule);
        return (
          <>
            <Lines of={downtimeLines(all)} />
            {open && mayClose && <BackToWork downtime={open} isOperator={!mayOpen} />}
            {!open && mayOpen && (
              <>
                {checked && <RepairCheckScheduleEditor key={checked.id} item={checked} />}
                <Stop equipmentId={equipmentId} />
              </>
            )}
          </>
        );
      }}
    </Loaded>
  );
}

/** The home of a machine's operators, and what the fleet's office sees at one glance. */
const TOUCHED = [["operator"], ["fleet"]];

/**
 * The caller passes !mayOpen as isOperator. That holds only because the button is shown to those
 * who may close, for whom the role is all that can forbid opening.
 */
function BackToWork({ downtime, isOperator }: { downtime: EquipmentDowntime; isOperator: boolean }) {
  const { id, equipmentId } = downtime;
  const told = isOperator ? "диспетчер парка получит уведомление" : "операторам машины придёт уведомление";
  // The downtime is in the list before the change too, so finding its id proves nothing; it must
  // also have an end.
  return (
    <ChangeButton
      secondary
      title="Снова в работе"
      ask={() => ({
        title: "Машина снова в работе?",
        text: `Простой закроется сейчас, ${told}`,
        yes: "Снова в работе",
      })}
      first={(user) => tellWorking(user, equipmentId)}
      send={(_, { user }) => closeDowntime(id, user)}
      taken={() =>
        taken(equipmentDowntimes(equipmentId), (now) => now.find((one) => one.id === id && one.endedAt))
      }
      refresh={TOUCHED}
      done={(ended) => void tell("Снова в работе", `Простой: ${downtimeLabel(ended)}`)}
    />
  );
}

type StopName = "category" | "reason";

/** "Машина стоит", and the form behind it. */
function Stop({ equipmentId }: Props) {
  const open = useOneOpen();
  // The form is kept here and not in StopForm, so what was typed survives when the form is closed
  // and opened again. A repair is chosen at first.
  const form = useForm<StopName>({ category: "REPAIR", reason: "" });
  if (open.isOpen(equipmentId)) {
    return <StopForm equipmentId={equipmentId} form={form} close={open.close} />;
  }
  return <PrimaryButton secondary title="Машина стоит" onPress={() => open.toggle(equipmentId)} />;
}

const CATEGORIES = DOWNTIME_CATEGORIES.map((value) => ({ value, label: DOWNTIME_CATEGORY_LABELS[value] }));

function StopForm({ equipmentId, form, close }: Props & { form: FormStore<StopName>; close(): void }) {
  const stop = useChange({
    // The key lets a repeated send of the same report be recognised and not open a second
    // downtime.
    send: (body: Record<StopName, string>, { key }) =>
      api(at("equipment", equipmentId, "downtime"), { method: "POST", body, idempotencyKey: key }),
    // Only a running downtime with the sent values counts, because an earlier one that has ended
    // may have the same category and reason.
    taken: (body) =>
      appears(
        "downtime",
        equipmentDowntimes(equipmentId),
        (all) => all,
        (one) => !one.endedAt && hasKept(one, body),
      ),
    refresh: TOUCHED,
    // Runs after success only, so a failed send keeps the form open with its text.
    done: () => {
      close();
      // The category stays for the next time.
      form.fill({ reason: "" });
    },
  });
  // While the reason is too short the body is null and there is nothing to send; the list of what
  // is lacking tells the user why. Blanks around the reason are cut before sending.
  return (
    <Form
      of={form}
      body={({ category, reason }) => (tooShort(reason) ? null : { category, reason: reason.trim() })}
      lacks={({ reason }) => [tooShort(reason, 3, "что случилось")]}
      change={stop}
      save="Открыть простой"
    >
      <FormChoice of={form} name="category" label="Причина" options={CATEGORIES} />
      <FormField of={form} name="reason" label="Что случилось" placeholder="Течь гидравлики" />
    </Form>
  );
}
