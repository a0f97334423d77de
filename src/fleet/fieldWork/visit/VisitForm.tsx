/*
 * Shows the visit's window and offers the steps that the current user may take: confirm it,
 * propose another, or reject a proposed move. Confirming and proposing share one change and
 * therefore one busy state and one failure, while rejection has a form of its own. The rights come
 * with each read of the field work, and an open form is closed as soon as its right is gone.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { type FleetFieldWork, fieldWorkPath, fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { useVisitVersion } from "../useVisitVersion";
import { VisitProposalForm } from "./VisitProposalForm";
import { VisitRejectionForm } from "./VisitRejectionForm";
import {
  agreedWindow,
  holdsProposal,
  isAgreedOn,
  leftBy,
  type Proposal,
  proposeTitle,
  rejectionText,
  visitLines,
} from "./windowRules";

interface Props {
  /** The request's. */
  id: string;
  work: FleetFieldWork;
}

/**
 * Stands in for a body, so that the shared change can tell a confirmation from a proposal.
 */
const CONFIRM = "CONFIRM";

/** Where the engineer and the dispatcher agree on when the engineer comes. */
export function VisitForm({ id, work }: Props) {
  const { visit, canPropose, canConfirm, pendingReschedule, rescheduleRejections = [], visitGroup } = work;
  const [proposes, setProposes] = useState(false);
  const [rejects, setRejects] = useState(false);
  // What a form was about is over: the next one starts empty.
  if (proposes && !canPropose) setProposes(false);
  // A first window can't be rejected here: there has to be a visit and a pending move of it.
  const mayReject = canConfirm && visit && pendingReschedule;
  // Setting state while rendering makes React render again at once. The check of the flag itself
  // ends this after one round, as it is false by then.
  if (rejects && !mayReject) setRejects(false);

  // Both watch the agreed window and differ only in the last argument: a confirmation has no typed
  // form behind it, while a proposal counts as one for as long as its form is open.
  const withShown = useVisitVersion(id, agreedWindow, false);
  const withOpened = useVisitVersion(id, agreedWindow, proposes);
  const path = fieldWorkPath(id) + at("visit");
  // A pending move takes precedence, so confirming is about the move and not about the window it
  // would replace.
  const asked = pendingReschedule ?? visit;
  const step = useChange({
    // Only a proposal states what it will leave behind, and only a proposal turns a missing
    // version into an explicit null.
    send: (body: Proposal | typeof CONFIRM) =>
      body === CONFIRM
        ? withShown((previousVersion) =>
            api(path + at("confirm"), { method: "PUT", body: { previousVersion } }),
          )
        : withOpened(
            (previousVersion) =>
              api(path, { method: "PUT", body: { ...body, previousVersion: previousVersion ?? null } }),
            leftBy(body, work),
          ),
    taken: (body) =>
      becomes(fleetFieldWork(id), (now) =>
        body === CONFIRM ? !!asked && isAgreedOn(now, asked) : holdsProposal(now, body),
      ),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    done: () => setProposes(false),
  });
  // The change is cleared on opening and on closing, so that the failure of a confirmation doesn't
  // turn up in the proposal form, or the other way round.
  const toggle = (opens: boolean) => {
    step.clear();
    setProposes(opens);
  };
  const openRejection = () => {
    step.clear();
    setRejects(true);
  };
  // If the whole group can be confirmed, this request asks for no confirmation of its own: the
  // button and the section's mark both go. Rejecting a move isn't affected.
  const isAsked = canConfirm && !visitGroup?.canConfirm;
  // The failure appears at the bottom only while the proposal form is closed, since the open form
  // receives the change itself.
  return (
    <Section title="Окно выезда" awaits={isAsked}>
      <Lines of={visitLines(work)} />
      {isAsked && !rejects && (
        <PrimaryButton
          title={pendingReschedule ? "Подтвердить перенос" : "Подтвердить окно"}
          busy={step.busy}
          onPress={() => step.run(CONFIRM)}
        />
      )}
      {canPropose && !proposes && (
        <PrimaryButton
          secondary
          title={proposeTitle(work)}
          disabled={step.busy}
          onPress={() => toggle(true)}
        />
      )}
      <Lines of={rescheduleRejections.map((one) => ({ text: rejectionText(one), kind: "caption" }))} />
      {mayReject &&
        (rejects ? (
          <VisitRejectionForm id={id} proposal={pendingReschedule} close={() => setRejects(false)} />
        ) : (
          <PrimaryButton secondary title="Отклонить перенос" onPress={openRejection} />
        ))}
      {canPropose && proposes ? (
        <VisitProposalForm
          id={id}
          work={work}
          propose={step}
          withVersion={withOpened}
          close={() => toggle(false)}
        />
      ) : (
        <Failure of={[step]} />
      )}
    </Section>
  );
}
