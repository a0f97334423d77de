/*
 * Shows the manager's task on an escalated settlement and lets the viewer move it on.
 * followUpSteps decides which buttons the viewer gets. APPROVE is sent straight from its button,
 * while the other actions put TaskForm in place of the buttons until it is closed. Both ways end
 * in a PUT to the same path, with a previousVersion and an idempotency key, and both take their
 * common options from useShipmentOptions. What a form starts with and what it sends is worked out
 * in followUpRules.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useSession } from "@/core/session";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { canManageSupplierFollowUp } from "@/model/parts/supplierSettlements";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useShipmentOptions } from "../returns/useReturnChange";
import {
  type FollowUpBody,
  type FollowUpForm,
  type FollowUpTexts,
  followUpBody,
  followUpSteps,
  followUpTexts,
  taskLines,
} from "./followUpRules";

interface Props {
  /** The follow-up's own. */
  path: string;
  shipment: SupplierReturnShipment;
}

/**
 * Takes no shipment and has a fixed key, so React Query keeps one staff list for the forms of
 * different shipments.
 */
const followUpStaff = () =>
  read<{ id: string; fullName: string }[]>(
    ["stock", "supplier-follow-up-staff"],
    at("stock", "supplier-follow-up-staff"),
  );

/** A manager's instruction on a supplier who did not keep his word, from its assignment to its approval. */
export function SupplierFollowUp({ path, shipment }: Props) {
  const { user } = useSession();
  // Null while the buttons are shown; otherwise the action whose form has taken their place.
  const [form, setForm] = useState<FollowUpForm | null>(null);
  // Has to stay below the hooks: React needs the same hooks in the same order on each render, with
  // or without a user.
  if (!user) return null;
  const task = shipment.settlement?.followUp;
  // The id matters as much as the role: an assignee who is no manager can still record the result
  // of his own task.
  const viewer = { userId: user.id, isManager: canManageSupplierFollowUp(user.role) };
  return (
    <>
      {task && <Lines of={taskLines(task)} />}
      {form ? (
        <TaskForm path={path} shipment={shipment} action={form} close={() => setForm(null)} />
      ) : (
        followUpSteps(shipment, viewer).map(({ action, title }) =>
          action === "APPROVE" ? (
            <Approval key={action} title={title} path={path} shipment={shipment} />
          ) : (
            <PrimaryButton key={action} secondary title={title} onPress={() => setForm(action)} />
          ),
        )
      )}
    </>
  );
}

function Approval({ title, path, shipment }: Props & { title: string }) {
  const approve = useChange({
    ...useShipmentOptions(shipment),
    // followUpSteps offers nothing for a shipment without a version, so shipment.version is set
    // whenever this button is on the screen.
    send: (body: FollowUpBody, { key }) =>
      api(path, {
        method: "PUT",
        idempotencyKey: key,
        body: { ...body, previousVersion: shipment.version },
      }),
  });
  return (
    <>
      <PrimaryButton
        secondary
        title={title}
        busy={approve.busy}
        onPress={() => approve.run({ action: "APPROVE" })}
      />
      <Failure of={[approve]} />
    </>
  );
}

/**
 * A null day means that the action has no date: TaskForm then leaves out the date field and
 * doesn't name a date as lacking. The lacks word is handed to tooShort to say what the text should
 * have been.
 */
const LABELS = {
  ASSIGN: {
    day: "Срок поручения",
    text: "Решение руководителя",
    save: "Назначить поручение",
    lacks: "решение",
  },
  REWORK: { day: "Новый срок", text: "Что нужно доделать", save: "Вернуть поручение", lacks: "что доделать" },
  DONE: { day: null, text: "Что сделано по поручению", save: "Сохранить результат", lacks: "результат" },
};

function TaskForm({ path, shipment, action, close }: Props & { action: FollowUpForm; close(): void }) {
  // Filled from the task where there is one, so a manager who clarifies an instruction edits the
  // old person, day and decision instead of typing them again.
  const form = useForm(followUpTexts(action, shipment.settlement?.followUp));
  const labels = LABELS[action];
  const change = useChange({
    ...useShipmentOptions(shipment),
    // Here the version comes from useChange along with the key, and is sent under the name
    // previousVersion.
    send: (body: FollowUpBody, { version: previousVersion, key }) =>
      api(path, {
        method: "PUT",
        body: { ...body, previousVersion },
        idempotencyKey: key,
      }),
    done: close,
  });
  // The day is checked in two places. The lacks list asks just whether it is blank, so "20.05" is
  // not named there, but followUpBody can't parse it and gives null instead of a body.
  return (
    <Form
      of={form}
      body={(typed) => followUpBody(action, typed)}
      lacks={({ assigneeId, dueOn, text }) => [
        action === "ASSIGN" && !assigneeId && "ответственный",
        !!labels.day && !dueOn.trim() && "срок",
        tooShort(text, 3, labels.lacks),
      ]}
      change={change}
      save={labels.save}
      cancel={close}
    >
      {action === "ASSIGN" && <Assignee of={form} />}
      {labels.day && <DateField of={form} name="dueOn" label={labels.day} />}
      <FormField of={form} name="text" label={labels.text} multiline maxLength={500} />
    </Form>
  );
}

/**
 * A component of its own so that the staff is asked for when an ASSIGN form opens; hooks can't be
 * called conditionally inside TaskForm.
 */
function Assignee({ of: form }: { of: FormStore<keyof FollowUpTexts> }) {
  const staff = useQuery(followUpStaff());
  return (
    <Loaded of={staff} wait={<Spinner />} failed={({ message }) => message} retry="Повторить">
      {(people) => (
        <FormChoice
          marked
          of={form}
          name="assigneeId"
          label="Ответственный за поручение"
          options={people.map(({ id, fullName }) => ({ value: id, label: fullName }))}
        />
      )}
    </Loaded>
  );
}
