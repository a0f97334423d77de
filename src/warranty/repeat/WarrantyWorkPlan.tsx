/*
 * Shows the plan of warranty works and offers each side its steps: the service plans, proposes a
 * move and marks works done, the customer confirms a time or asks for another. Which path is given
 * decides the side, and both sides write through the same source. A single state says which form
 * is open, and the buttons that open forms or send a step hide while one is. Windows on offer are
 * buttons for the customer, as long as the plan is open and no form is, and plain lines for
 * others.
 */
import { useState } from "react";
import { formatDateTime } from "@/model/time/dates";
import type { WarrantyWorkPlan as Plan } from "@/model/warranty/repeatRecords";
import { Failure } from "@/ui/Failure";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import type { CaseSource } from "./caseQueries";
import { MoveForm, PlanForm } from "./PlanForm";
import { ReasonForm } from "./ReasonForm";
import { type PlanSide, usePlanStep } from "./usePlanStep";
import { bookingLines, dateLines, isDone, isOpenPlan, lastMoveLine, progressLine } from "./workPlanRules";

interface Props<Data> {
  source: CaseSource<Data>;
  /** Where the service's steps go. */
  path?: string;
  /** Where those of a customer go who may answer. With neither, the plan is only read. */
  customerPath?: string | undefined;
  /**
   * Null until the service has planned something. The customer then has no steps, and the service
   * gets the button that starts a plan.
   */
  plan: Plan | null;
  /** The works of the accepted conclusion. */
  coveredWork: string;
}

/** The one form that is open: that of a plan, of a move by either side, or of a work, by its id. */
type Open = "plan" | "move" | "reschedule" | { taskId: string } | null;

/** What is done under warranty and when: the service plans it, the customer agrees to the time. */
export function WarrantyWorkPlan<Data>({ source, path, customerPath, plan, coveredWork }: Props<Data>) {
  // One value for all forms, so opening one can't leave another open. A work is held as an object
  // with its id; since typeof null is "object" too, the form of a work tests open itself before
  // its type. Each form also needs the path of its own side.
  const [open, setOpen] = useState<Open>(null);
  const close = () => setOpen(null);
  const isOpen = !!plan && isOpenPlan(plan);
  // Planning is free in two cases: there is no plan, or there is one with work left. With plan
  // null, isOpen is false but the button still shows, as a first plan; with a finished plan both
  // tests fail and it is gone.
  const mayPlan = !!path && !open && (!plan || isOpen);
  return (
    <>
      <Lines
        of={[
          { text: "План гарантийных работ", kind: "heading" },
          !plan && "Дата гарантийных работ ещё не предложена",
          ...(plan ? dateLines(plan) : []),
        ]}
      />
      {plan && customerPath ? (
        <CustomerSteps
          side={{ path: customerPath, source }}
          plan={plan}
          isFree={!open && isOpen}
          reschedule={() => setOpen("reschedule")}
        />
      ) : (
        plan && (
          <Lines
            of={[
              ...bookingLines(plan),
              ...(plan.move?.windows ?? []).map(({ startsAt }) => `Новое окно · ${formatDateTime(startsAt)}`),
              lastMoveLine(plan),
            ]}
          />
        )
      )}
      {path && plan?.booking && isOpen && !open && (
        <PrimaryButton secondary title="Предложить перенос окна" onPress={() => setOpen("move")} />
      )}
      {plan && (
        <Lines
          of={[
            ...(customerPath || plan.dateResponse ? [] : (plan.windows ?? [])).map(
              ({ startsAt }) => `Предложено · ${formatDateTime(startsAt)}`,
            ),
            progressLine(plan),
          ]}
        />
      )}
      {plan?.tasks.map((task) => (
        <Group key={task.id} gap="sm">
          <Lines of={[`${isDone(task) ? "Выполнено" : "Запланировано"} · ${task.title}`, task.result]} />
          {path && !open && !isDone(task) && (
            <PrimaryButton
              secondary
              title="Отметить выполнение"
              spoken={`Отметить выполнение: ${task.title}`}
              onPress={() => setOpen({ taskId: task.id })}
            />
          )}
        </Group>
      ))}
      {mayPlan && (
        <PrimaryButton
          secondary
          title={plan ? "Уточнить план работ" : "Запланировать работы"}
          onPress={() => setOpen("plan")}
        />
      )}
      {path && open === "plan" && (
        <PlanForm side={{ path, source }} plan={plan} coveredWork={coveredWork} close={close} />
      )}
      {path && plan && open === "move" && <MoveForm side={{ path, source }} plan={plan} close={close} />}
      {customerPath && open === "reschedule" && (
        <ReasonForm
          side={{ path: customerPath, source }}
          label="Причина переноса"
          save="Запросить перенос"
          body={(reason) => ({ action: "REQUEST_RESCHEDULE", reason })}
          close={close}
        />
      )}
      {path && open && typeof open === "object" && (
        <ReasonForm
          side={{ path, source }}
          taskId={open.taskId}
          label="Результат гарантийной работы"
          save="Подтвердить выполнение"
          body={(result) => ({ action: "DONE", taskId: open.taskId, result })}
          close={close}
        />
      )}
    </>
  );
}

interface StepsProps<Data> {
  /**
   * Holds the customer's path, so the steps run from here go there and not to the service's.
   */
  side: PlanSide<Data>;
  plan: Plan;
  /** No form is open, and there is work left. */
  isFree: boolean;
  /**
   * Only asks the parent to open the reason form, which has a step of its own.
   */
  reschedule(): void;
}

/** The customer agrees to a time in one press, or asks for another. */
function CustomerSteps<Data>({ side, plan, isFree, reschedule }: StepsProps<Data>) {
  // No windows and no answer yet gives one button that confirms the planned date, sent without
  // startsAt. Two windows give two buttons instead, each sending its own startsAt. Once
  // dateResponse is there, neither kind shows, while asking for another time stays possible unless
  // the answer is already RESCHEDULE.
  const { dateResponse, windows = [], move } = plan;
  // Each step here is a single press with nothing typed to lose. All the buttons share this one
  // step, so they turn busy together.
  const step = usePlanStep(side, { isTyped: false });
  // A proposed move is answered apart from the first date, so its windows stay on offer after
  // dateResponse is set. When isFree is false they turn into plain lines, and the customer still
  // sees what was proposed.
  const moveWindows = move?.windows ?? [];
  return (
    <>
      {isFree && !dateResponse && windows.length === 0 && (
        <PrimaryButton
          title="Подтвердить дату"
          busy={step.busy}
          onPress={() => step.run({ action: "CONFIRM_DATE" })}
        />
      )}
      {isFree &&
        !dateResponse &&
        windows.map(({ startsAt }) => (
          <PrimaryButton
            key={startsAt}
            title={`Подтвердить ${formatDateTime(startsAt)}`}
            busy={step.busy}
            onPress={() => step.run({ action: "CONFIRM_DATE", startsAt })}
          />
        ))}
      {isFree && dateResponse?.status !== "RESCHEDULE" && (
        <PrimaryButton
          secondary
          title="Попросить перенос"
          onPress={() => {
            // This component stays on screen while the reason form is open, and its Failure with
            // it. Without the clearing, an error from an earlier confirmation would stand beside
            // the new form.
            step.clear();
            reschedule();
          }}
        />
      )}
      <Lines of={bookingLines(plan)} />
      {moveWindows.map(({ startsAt }) =>
        isFree ? (
          <PrimaryButton
            key={startsAt}
            title={`Подтвердить перенос на ${formatDateTime(startsAt)}`}
            busy={step.busy}
            onPress={() => step.run({ action: "CONFIRM_MOVE", startsAt })}
          />
        ) : (
          <Lines key={startsAt} of={[`Новое окно · ${formatDateTime(startsAt)}`]} />
        ),
      )}
      <Lines of={[lastMoveLine(plan)]} />
      <Failure of={[step]} />
    </>
  );
}
