/*
 * Reports, changes or removes what keeps one machine of a group visit from being worked on. A
 * single change serves all three: a text sets the reason, null removes it, and both go by PUT to
 * the same path with the version that useVisitVersion supplies. The form is mounted only while
 * open and shares that change with the button that removes the reason.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { holds } from "@/core/taken";
import type { VisitMachineBlock } from "@/model/fleet/fieldVisits";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { tooShort } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { useVisitVersion } from "../useVisitVersion";
import { groupPath } from "./groupQueries";

type Reason = VisitMachineBlock["reason"];

/**
 * The form in which a reason is compared: trimmed, so " Нет ключей " becomes "Нет ключей", with
 * null staying null and not turning into undefined.
 */
const keptAs = (reason: Reason) => reason?.trim() ?? null;

interface Props {
  /** The request's. */
  id: string;
  /** Why its machine can't be worked on; null when it can. */
  reason: Reason;
}

/** What keeps one machine of a group visit from being worked on. */
export function MachineBlock({ id, reason }: Props) {
  const [isOpen, setOpen] = useState(false);
  // The version is tied to the block reason, the one value that this change replaces, and to
  // whether the form is open.
  const withVersion = useVisitVersion(id, ({ visitGroup }) => visitGroup?.blockReason, isOpen);
  const block = useChange({
    send: (body: Reason) =>
      withVersion(
        (previousVersion) =>
          api(groupPath(id, "machine-block"), { method: "PUT", body: { reason: body, previousVersion } }),
        keptAs(body),
      ),
    // Without a group the left side is undefined, which equals neither a text nor null, so a group
    // that is gone doesn't pass for a removed reason.
    taken: (body) => holds(fleetFieldWork(id), ({ visitGroup }) => visitGroup?.blockReason === keptAs(body)),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    // Removing the reason closes the form too, because its button stays on the screen beside an
    // open form.
    done: () => setOpen(false),
  });
  return (
    <>
      <SideBySide buttons>
        {!isOpen && (
          <PrimaryButton
            secondary
            title={reason ? "Изменить препятствие" : "Отметить препятствие по этой машине"}
            onPress={() => setOpen(true)}
          />
        )}
        {reason && (
          <PrimaryButton
            secondary
            title="Снять препятствие"
            busy={block.busy}
            onPress={() => block.run(null)}
          />
        )}
      </SideBySide>
      {isOpen ? <BlockForm reason={reason} change={block} /> : <Failure of={[block]} />}
    </>
  );
}

/**
 * A null body means here that the text can't be sent yet, although null is also the value that
 * removes a reason. Removal therefore goes through the button above and not through an emptied
 * field.
 */
function BlockForm({ reason, change }: Pick<Props, "reason"> & { change: Change<Reason> }) {
  const form = useForm({ reason: reason ?? "" });
  return (
    <Form
      of={form}
      body={(typed) => (tooShort(typed.reason) ? null : typed.reason)}
      lacks={(typed) => [tooShort(typed.reason, 3, "что мешает работе")]}
      change={change}
      save="Сохранить препятствие"
    >
      <FormField of={form} name="reason" label="Что мешает работе по машине" multiline maxLength={500} />
    </Form>
  );
}
