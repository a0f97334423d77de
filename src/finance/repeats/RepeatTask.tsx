/*
 * Shows a repeat's review task with its check and offers the steps open to the user. Choosing a
 * step replaces the buttons with one form, whose fields depend on the action. The form starts from
 * texts derived from the task, turns them into a step and sends it with the task's version.
 * Success is judged by reading the report again, and closing the form brings the buttons back.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { REPAIR_VERIFICATION_CHOICES } from "@/model/finance/repeatCodes";
import { requestPath } from "@/model/requests/requestLinks";
import { dayError } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import {
  type RepeatPeriod,
  type RepeatReportRow,
  repeatReport,
  repeatReportStaff,
  repeatReports,
} from "./repeatRecords";
import {
  checkLines,
  isTaken,
  outcomeLines,
  TASK_FORMS,
  type TaskAction,
  type TaskStep,
  TEXT_MIN,
  taskLines,
  taskStep,
  taskSteps,
  taskTexts,
} from "./repeatTaskRules";

interface Props {
  row: RepeatReportRow;
  canManage: boolean;
  /** Of the report that the row stands in. */
  period: RepeatPeriod;
}

/** Who finds out why a repair did not hold, what he decided, and whether that has helped. */
export function RepeatTask({ row, canManage, period }: Props) {
  // The task may be null, and so may its check and the check's related repair; each part below is
  // drawn only when its own record exists.
  const { task } = row;
  const check = task?.verification;
  const related = check?.related;
  // Null means that no form is open. It holds the action, not the button's title, since the form
  // depends on the action alone.
  const [action, open] = useState<TaskAction | null>(null);
  return (
    <>
      {task && <Lines of={taskLines(task)} />}
      {check && <Lines of={checkLines(check)} />}
      {related && (
        <PrimaryButton
          secondary
          title={`Следующий ремонт ${related.number}`}
          onPress={() => router.push(requestPath(related.id))}
        />
      )}
      {check && <Lines of={outcomeLines(check)} />}
      {action ? (
        <TaskForm action={action} row={row} period={period} close={() => open(null)} />
      ) : (
        <SideBySide buttons>
          {taskSteps(task, canManage).map(({ title, action }) => (
            <PrimaryButton key={title} secondary title={title} onPress={() => open(action)} />
          ))}
        </SideBySide>
      )}
    </>
  );
}

interface FormProps {
  action: TaskAction;
  row: RepeatReportRow;
  /**
   * Must be the period of the report on screen: the form finds its row there to learn the version
   * and to confirm the change.
   */
  period: RepeatPeriod;
  close(): void;
}

function TaskForm({ action, row: { id, previousId, task }, period, close }: FormProps) {
  // Only the actions with a deadline have a day label, so day also decides whether the date field
  // is shown and demanded.
  const { day, text, most, save } = TASK_FORMS[action];
  // Worked out once, when the form opens, so a report that is read again while the user types
  // makes no new starting texts.
  const [first] = useState(() => taskTexts(action, task));
  const form = useForm(first);
  // Finds the row by id in the report instead of using the prop, and gives its version together
  // with the texts this action would start from. A row without a task has no version.
  const withVersion = useFormVersion(repeatReport(period), ({ rows }) => {
    const now = rows.find((row) => row.id === id)?.task ?? null;
    return { version: now?.version, sent: taskTexts(action, now) };
  });
  const change = useChange({
    // The step lacks the pair previousId and previousVersion, which is added here. A first
    // assignment has no version, and null is sent in its place.
    send: (step: TaskStep) => {
      const typed = form.get();
      return withVersion(
        (version) =>
          api(at("requests", "repeat-report", id, "task"), {
            method: "PUT",
            body: { ...step, previousId, previousVersion: version ?? null },
          }),
        { ...typed, text: typed.text.trim() },
      );
    },
    taken: (step) =>
      taken(repeatReport(period), ({ rows }, before) => {
        // The task counts as changed by this step only if it exists, its version differs from the
        // one known before, and it holds what was sent. The version alone could have moved through
        // somebody else's edit, and equal fields alone could have been there already.
        const now = rows.find((row) => row.id === id)?.task;
        // With no earlier report this is undefined, so the version of an existing task then
        // differs and the fields decide.
        const known = before?.rows.find((row) => row.id === id)?.task;
        return now && now.version !== known?.version && isTaken(step, now) ? now : undefined;
      }),
    refresh: [repeatReports],
    refused: "here",
    done: close,
  });
  // An incomplete form yields a null body, and lacks names what is still to fill in. A date that
  // is filled in but unreadable is not listed there: the date field shows its own error, and
  // taskStep still returns null.
  return (
    <Form
      of={form}
      body={(typed) => taskStep(action, typed)}
      lacks={(typed) => [
        action === "ASSIGN" && !typed.assigneeId && "ответственный",
        !!day && !typed.dueOn.trim() && "срок",
        tooShort(typed.text, TEXT_MIN, text.toLowerCase()),
      ]}
      change={change}
      save={save}
      cancel={close}
    >
      {action === "ASSIGN" && <Assignee of={form} />}
      {action === "CHECK_RESULT" && (
        <FormChoice of={form} name="outcome" label="Итог проверки" options={REPAIR_VERIFICATION_CHOICES} />
      )}
      {day && <DateField of={form} name="dueOn" label={day} error={({ dueOn }) => dayError(dueOn)} />}
      <FormField of={form} name="text" label={text} multiline maxLength={most} />
      {action === "PLAN_CHECK" && (
        <FormField
          of={form}
          name="relatedNumber"
          label="Номер следующего ремонта, если есть"
          maxLength={60}
        />
      )}
    </Form>
  );
}

/**
 * Mounted only for ASSIGN, so the staff list isn't asked for by the other steps. The options carry
 * ids as values, which is what the form keeps and sends.
 */
function Assignee({ of: form }: { of: FormStore<"assigneeId"> }) {
  const staff = useQuery(repeatReportStaff());
  return (
    <Loaded of={staff} wait={<Spinner />} failed={({ message }) => message} retry="Повторить">
      {(people) => (
        <FormChoice
          of={form}
          name="assigneeId"
          label="Ответственный за разбор"
          marked
          options={people.map(({ id, fullName }) => ({ value: id, label: fullName }))}
        />
      )}
    </Loaded>
  );
}
