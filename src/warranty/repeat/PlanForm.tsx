/*
 * Gives the service two forms over one work plan: a full one with person, works, date and offered
 * windows, and a shorter one that puts other windows forward with a reason. Typed text lives in
 * the form store and picked windows in useWindowChoice, and the two meet when the body is built.
 * That body goes to a step from usePlanStep, which is handed close as its done. Picked windows
 * belong to one person and one starting day, so a change of either has to drop them.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useSession } from "@/core/session";
import type { WarrantyWindow, WarrantyWorkPlan } from "@/model/warranty/repeatRecords";
import { engineers } from "@/staff/queries";
import { Choice } from "@/ui/Choice";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { type PlanSide, usePlanStep } from "./usePlanStep";
import { useWindowChoice, WindowFields } from "./WindowFields";
import {
  candidates,
  firstTexts,
  firstWindows,
  isDone,
  planBody,
  sendablePlan,
  worksError,
} from "./workPlanRules";

interface Props<Data> {
  side: PlanSide<Data>;
  plan: WarrantyWorkPlan | null;
  close(): void;
}

/** The service names who does the works under warranty, when, and which they are. */
export function PlanForm<Data>({ side, plan, coveredWork, close }: Props<Data> & { coveredWork: string }) {
  const { user } = useSession();
  const staff = useQuery(engineers());
  const form = useForm(firstTexts(plan, coveredWork, user?.id ?? ""));
  const assigneeId = useRule(form, (typed) => typed.assigneeId);
  // Kept apart from the form store, so the body and the save title read choice.windows directly:
  // with one window or more the title offers the chosen windows, with none it saves the plan.
  const choice = useWindowChoice(firstWindows(plan));
  const step = usePlanStep(side, { done: close });
  return (
    <Form
      of={form}
      body={(typed) => planBody(typed, choice.windows)}
      lacks={(typed) => [
        !typed.assigneeId && "ответственный",
        !typed.works.trim() && "гарантийные работы",
        !typed.date.trim() && "дата работ",
      ]}
      change={step}
      save={choice.windows.length > 0 ? "Предложить выбранные окна" : "Сохранить план работ"}
      cancel={close}
    >
      <Choice
        label="Ответственный за работы"
        value={assigneeId}
        options={candidates(user, staff.data, plan)}
        onChange={(chosen) => {
          form.fill({ assigneeId: chosen });
          // The picked windows were found for the previous person and would otherwise go out with
          // the new assigneeId.
          choice.forget();
        }}
      />
      <WindowFields of={form} planPath={side.path} assigneeId={assigneeId} choice={choice} />
      <FormField
        of={form}
        name="works"
        label="Гарантийные работы, по одной в строке"
        multiline
        maxLength={6275}
        editable={!plan?.tasks.some(isDone)}
        error={worksError}
      />
      {!step.error && <Failure of={[staff]} />}
    </Form>
  );
}

/**
 * A move starts with nothing picked, even when the plan already carries windows, so the form names
 * them as lacking until the user picks at least one.
 */
const NONE: readonly WarrantyWindow[] = [];

/** The service proposes other windows in place of the agreed one. */
export function MoveForm<Data>({ side, plan, close }: Props<Data> & { plan: WarrantyWorkPlan }) {
  const { date, reason } = firstTexts(plan, "", "");
  // The date only says where the window search starts: the body of a move carries the windows and
  // the reason, not the date.
  const form = useForm({ date, reason });
  // Held from the first render, so a plan refreshed while the form is open doesn't switch the
  // search to another person under windows already picked.
  const [assigneeId] = useState(plan.assigneeId);
  const choice = useWindowChoice(NONE);
  const step = usePlanStep(side, { done: close });
  return (
    <Form
      of={form}
      body={(typed) =>
        sendablePlan({ action: "PROPOSE_MOVE", windows: choice.windows, reason: typed.reason })
      }
      lacks={({ date, reason }) => [
        !date.trim() && "дата работ",
        choice.windows.length === 0 && "окна на выбор",
        tooShort(reason, 3, "причина переноса"),
      ]}
      change={step}
      save="Отправить варианты переноса"
      cancel={close}
    >
      <WindowFields
        of={form}
        planPath={side.path}
        assigneeId={assigneeId}
        booking={plan.booking}
        choice={choice}
      />
      <FormField of={form} name="reason" label="Причина переноса" multiline maxLength={500} />
    </Form>
  );
}
