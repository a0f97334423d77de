/*
 * Shows a visit's deadline and pending or answered move, then splits by side. The service gets
 * buttons for its own steps, while the factory or the fleet gets an answer form, if it may answer.
 * All of the service's steps run through one shared change, so while one is under way the others
 * show as busy, and a failure appears once, under them all.
 */
import { router } from "expo-router";
import { useState } from "react";
import { at } from "@/core/at";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { dateTimeError } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import { WARRANTY_VISIT_LIMITS } from "@/model/warranty/visitCodes";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import type { WarrantyVisit } from "../warrantyVisit";
import { MoveAnswer, MoveInfo } from "./MoveAnswer";
import { useServiceStep } from "./useServiceStep";
import { VisitDeadline } from "./VisitDeadline";
import { moveStep, type VisitStep } from "./visitForms";
import { type ServiceSide, STAGES, type VisitSide } from "./visitSides";

/**
 * Generic, so that the service's part accepts only a service side; the check of side.view narrows
 * the type before it is passed on.
 */
interface Props<Side> {
  visit: WarrantyVisit;
  side: Side;
}

/** A new time for the visit, with what each party says to it, and the service's way to take the visit back. */
export function MoveAndWithdraw({ visit, side }: Props<VisitSide>) {
  const { move, canAnswerMove, version } = visit;
  return (
    <>
      <VisitDeadline visit={visit} />
      {move && <MoveInfo move={move} />}
      {side.view === "service" ? (
        <ServiceSteps visit={visit} side={side} />
      ) : (
        canAnswerMove && (
          <MoveAnswer
            path={side.path + at("move")}
            version={version}
            party={STAGES[side.view]}
            becomes={side.becomes}
          />
        )
      )}
    </>
  );
}

function ServiceSteps({ visit, side }: Props<ServiceSide>) {
  const { requestId, crewRequestId, previousAttempts, move } = visit;
  // Whether the move form is unfolded in place of its button.
  const [moves, setMoves] = useState(false);
  // What is typed outlasts the folded form.
  const form = useForm({ startsAt: "", note: "" });
  // The callback folds the move form. It belongs to the shared step, not to the move alone.
  const step = useServiceStep(visit, side, () => setMoves(false));
  // For the steps that carry nothing but their action. A plain function, not a component, so it
  // has no state of its own.
  const button = (title: string, action: "WITHDRAW" | "REQUEST_CREW" | "CANCEL_MOVE") => (
    <PrimaryButton secondary title={title} busy={step.busy} onPress={() => step.run({ action })} />
  );
  // Most parts appear by the visit's own flags. Taking a move back has no flag here: it is offered
  // while the move is PENDING. Editing the request is offered once the proposal is withdrawn, and
  // it only opens another screen.
  return (
    <>
      {visit.canWithdraw && button("Отозвать предложение", "WITHDRAW")}
      {visit.withdrawnAt && (
        <PrimaryButton
          secondary
          title="Исправить заявку перед повторной отправкой"
          onPress={() => router.push(requestScreenPath(requestId, "edit"))}
        />
      )}
      {previousAttempts.length > 0 && (
        <Lines
          of={[
            { text: "История предложений", kind: "heading" },
            ...previousAttempts.map(
              ({ startsAt, withdrawnAt, work }) =>
                `${formatDateTime(startsAt)} · отозвано ${formatDateTime(withdrawnAt)} · ${work}`,
            ),
          ]}
        />
      )}
      {visit.canRequestCrew && button("Запросить внешнюю бригаду", "REQUEST_CREW")}
      {visit.canMove &&
        (moves ? (
          <MoveForm form={form} step={step} ofCrew={!!crewRequestId} />
        ) : (
          <PrimaryButton
            secondary
            title={crewRequestId ? "Предложить перенос" : "Изменить время выезда"}
            onPress={() => setMoves(true)}
          />
        ))}
      {move?.status === "PENDING" && button("Отозвать перенос", "CANCEL_MOVE")}
      <Failure of={[step]} />
    </>
  );
}

interface MoveFormProps {
  form: FormStore<"startsAt" | "note">;
  /**
   * The parent's step, not a new one, so sending a move also holds back the other buttons.
   */
  step: Change<VisitStep>;
  /** A crew from outside goes, and has to agree. */
  ofCrew: boolean;
}

function MoveForm({ form, step, ofCrew }: MoveFormProps) {
  // moveStep gives null until the typed time and reason make a step, and the button stays off
  // until then.
  const ready = useRule(form, (typed) => moveStep(typed) !== null);
  const send = () => {
    // Built again from what is in the form at the press; the null check also satisfies the type.
    const move = moveStep(form.get());
    if (move) step.run(move);
  };
  // The date field explains a wrong time, while Missing names what is still to be filled in. The
  // form is the same with or without a crew; only the button's title tells that a crew still has
  // to agree.
  return (
    <>
      <DateField
        withTime
        of={form}
        name="startsAt"
        label="Новое время"
        error={({ startsAt }) => dateTimeError(startsAt)}
      />
      <FormField of={form} name="note" label="Причина переноса" maxLength={WARRANTY_VISIT_LIMITS.TEXT_MAX} />
      <Missing
        of={form}
        names={({ startsAt, note }) => [
          !startsAt.trim() && "новое время",
          tooShort(note, WARRANTY_VISIT_LIMITS.TEXT_MIN, "причина переноса"),
        ]}
      />
      <PrimaryButton
        title={ofCrew ? "Отправить перенос" : "Сохранить время и уведомить"}
        busy={step.busy}
        disabled={!ready}
        onPress={send}
      />
    </>
  );
}
