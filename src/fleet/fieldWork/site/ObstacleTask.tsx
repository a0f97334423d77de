/*
 * Shows the task of removing an obstacle on the site and lets the user assign it or report it
 * done, with one form open at a time. Both forms turn what is typed into an ObstacleStep and pass
 * it to the same change, which sends a PUT below the request's field-work path together with the
 * visit's previous version. The rules for building a step, predicting its result and recognising
 * it afterwards come from siteRules, so the three have to agree on what a step changes.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { dateTimeError, formatDateTimeInput, parseDateTimeInput, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { StaffChoice } from "../../StaffChoice";
import { type FleetFieldWork, fieldWorkPath, fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { useVisitVersion } from "../useVisitVersion";
import {
  assignBody,
  holdsStep,
  type ObstacleStep,
  reportBody,
  siteAfter,
  siteState,
  taskLines,
} from "./siteRules";

interface Props {
  /** The request's. */
  id: string;
  work: FleetFieldWork;
}

interface FormProps extends Props {
  close(): void;
}

/** Who removes what keeps the engineer from working, by when, and what he did. */
export function ObstacleTask({ id, work }: Props) {
  // A missing list counts as an empty one, and both hide the assign button.
  const { siteReadiness, obstacleAssignees = [], canReportObstacle } = work;
  const task = siteReadiness?.task;
  // One value stands for both forms, so they can't be open together. Null brings the buttons back.
  const [open, setOpen] = useState<ObstacleStep["action"] | null>(null);
  const close = () => setOpen(null);
  return (
    <>
      {task && <Lines of={taskLines(task)} />}
      {open === "ASSIGN" && <AssignForm id={id} work={work} close={close} />}
      {open === "REPORT" && <ReportForm id={id} work={work} close={close} />}
      {!open && obstacleAssignees.length > 0 && (
        <PrimaryButton
          secondary
          title={task ? "Изменить поручение" : "Назначить ответственного"}
          onPress={() => setOpen("ASSIGN")}
        />
      )}
      {!open && canReportObstacle && (
        <PrimaryButton title="Сообщить об устранении" onPress={() => setOpen("REPORT")} />
      )}
    </>
  );
}

/**
 * Each form has its own instance of this change. The version wrapper gets two things: the request
 * to send, and the site state expected once the step is taken, so that the user's own step can be
 * told from somebody else's.
 */
function useObstacleStep({ id, work, close }: FormProps) {
  // Only status, note, assignee, deadline and result count here. A moved visit window changes the
  // version but not this state, unlike in the customer's answer, which also depends on the visit's
  // start.
  const withVersion = useVisitVersion(id, ({ siteReadiness }) => siteState(siteReadiness));
  return useChange({
    send: (body: ObstacleStep) =>
      withVersion(
        (previousVersion) =>
          api(fieldWorkPath(id) + at("site-obstacle"), { method: "PUT", body: { ...body, previousVersion } }),
        siteState(siteAfter(work.siteReadiness, body)),
      ),
    // A report is recognised by its trimmed text where nothing was reported before, an assignment
    // by the same person and deadline with a new assignedAt. The latter lets an unchanged
    // assignment that is saved again still be noticed. A mismatch is handed on as undefined, not
    // as false.
    taken: (body) =>
      taken(
        fleetFieldWork(id),
        (now, before) => holdsStep(now.siteReadiness, before?.siteReadiness, body) || undefined,
      ),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    done: close,
  });
}

/** With more people to choose from, one is searched for. */
const FEW = 8;

function AssignForm(props: FormProps) {
  const { siteReadiness, obstacleAssignees: people = [] } = props.work;
  const task = siteReadiness?.task;
  // The stored deadline becomes input text here, and assignBody parses it back. The search text
  // stays in the form, since assignBody picks only the assignee and the deadline.
  const form = useForm({
    assigneeId: task?.assigneeId ?? "",
    due: task ? formatDateTimeInput(task.dueAt) : "",
    search: "",
  });
  const [chooses, setChooses] = useState(false);
  // The present assignee is named from the task, so he stays valid even if the list lacks him.
  // Anyone else has to be in the current list: if "b" is picked and a later read drops him, this
  // becomes undefined and the form has no body to send.
  const chosen = useRule(form, ({ assigneeId }) =>
    assigneeId === task?.assigneeId
      ? task.assignee
      : people.find((person) => person.id === assigneeId)?.fullName,
  );
  return (
    <Form
      of={form}
      // Whoever has left the company meanwhile is no longer on the screen.
      body={(typed) => (chosen ? assignBody(typed) : null)}
      lacks={({ due }) => [!chosen && "ответственный", !parseDateTimeInput(due) && "срок"]}
      change={useObstacleStep(props)}
      save="Сохранить поручение"
      cancel={props.close}
    >
      <PrimaryButton
        secondary
        title={chosen ?? "Выбрать ответственного"}
        onPress={() => setChooses(!chooses)}
      />
      {chooses && (
        <>
          {people.length > FEW && <FormField of={form} name="search" label="Поиск сотрудника" />}
          <StaffChoice form={form} people={people} onChosen={() => setChooses(false)} />
        </>
      )}
      <DateField
        withTime
        of={form}
        name="due"
        label={`Устранить до${zoneHint()}`}
        error={({ due }) => dateTimeError(due)}
      />
    </Form>
  );
}

/**
 * The text starts empty even if the task already has a result. It is sent as typed, and only the
 * comparison afterwards trims it.
 */
function ReportForm(props: FormProps) {
  const form = useForm({ result: "" });
  return (
    <Form
      of={form}
      body={reportBody}
      lacks={({ result }) => [tooShort(result, 3, "что сделано")]}
      change={useObstacleStep(props)}
      save="Отправить отчёт"
      cancel={props.close}
    >
      <FormField of={form} name="result" label="Что сделано" multiline maxLength={500} />
    </Form>
  );
}
