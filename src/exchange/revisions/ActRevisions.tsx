/*
 * Lists the revisions of an issued act and runs the steps on them: the contractor proposes, and
 * each side acts on what is there. A single change object, act, sends all steps and is shared by
 * the list and the proposal form. The draft state decides whether that form is open and what fills
 * it. Everything offered depends on the loaded list, the user's right to close requests and his
 * side of the deal.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { appears, type Taken, taken } from "@/core/taken";
import { openPdf } from "@/media/documents";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { ChangeButton } from "@/ui/ChangeButton";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { dealSide } from "../deal/dealSide";
import { actRevisionBasis, actRevisions } from "./queries";
import { Revision } from "./Revision";
import { RevisionForm } from "./RevisionForm";
import type { ActRevision } from "./revisionRecords";
import { isProposedSo, type RevisionStep, showsStep } from "./revisionRules";

/** The act of a deal after it was issued: the contractor corrects its sums, and the customer decides. */
export function ActRevisions({ request }: { request: RequestDetail }) {
  const { user } = useSession();
  const can = useCan();
  const { contractor, source, act } = request;
  // A customer's request finds the act on the contractor's linked request, while a contractor's
  // request carries its own. A request with neither side isn't a deal and gives no act.
  const dealAct = contractor ? contractor.request?.act : source && act;
  const isField = user?.role === "ENGINEER" || user?.role === "OPERATOR";
  // Engineers and operators are kept out whatever their other rights. Splitting the component here
  // also means the list isn't queried for those who may not see it.
  if (!dealAct || isField || !can("act:download")) return null;
  return <Revisions request={request} />;
}

function Revisions({ request }: { request: RequestDetail }) {
  const { id } = request;
  const mayAct = useCan()("request:close");
  const list = useQuery(actRevisions(id));
  /** The revision that the open form was filled from, if any. */
  const [draft, setDraft] = useState<{ from: ActRevision | null } | null>(null);
  // Loaded once a form is open. A draft whose from is null counts as open too: it is a proposal
  // started from no earlier revision.
  const basis = useQuery({ ...actRevisionBasis(id), enabled: !!draft });
  const decision = useForm({ note: "" });
  const act = useChange({
    send: (step: RevisionStep, { key }) => {
      // Proposing posts to the collection; any other step adds the revision's id and the step's
      // name to the path. Just the proposal creates a record, so it alone carries an idempotency
      // key.
      const path = at("requests", id, "repair-record", "act-revisions");
      const isNew = step.name === "propose";
      return api(isNew ? path : path + at(step.id, step.name), {
        method: "POST",
        body: step.body,
        ...(isNew && { idempotencyKey: key }),
      });
    },
    // A new proposal has no id to look for, so it is recognised by a revision whose content
    // matches the body. Other steps are judged by comparing the list with its earlier state, and
    // without that state they aren't confirmed.
    taken: (step): Taken =>
      step.name === "propose"
        ? appears(
            "revision",
            actRevisions(id),
            (all) => all,
            (revision) => isProposedSo(revision, step.body),
          )
        : taken(actRevisions(id), (now, before) =>
            before && showsStep(step, now, before) ? now : undefined,
          ),
    refresh: [["requests"], ["approvals"], actRevisionBasis(id).queryKey],
    refused: "here",
    // Closes the form and clears the decision note, so it can't slip into the next decision.
    done: () => {
      setDraft(null);
      decision.fill({ note: "" });
    },
  });
  const revisions = list.data ?? [];
  // Without the right to close requests the user has no side, which leaves him reading: no
  // proposing and no call to decide.
  const side = mayAct ? dealSide(request) : null;
  const isPending = revisions.some(({ status }) => status === "PENDING");
  // Checks list.data and not just revisions, because a list that hasn't loaded looks empty and
  // would hide a pending revision. One pending revision blocks further proposals.
  const mayPropose = side === "contractor" && !!list.data && !draft && !isPending;
  // While a draft is open, the basis query's failure is listed here in place of the change's,
  // which is handed to the form. The retry button appears only if the list failed with nothing
  // loaded; a failed refresh keeps the old revisions on screen.
  return (
    <Section title="Редакции акта" awaits={side === "customer" && isPending}>
      <ChangeButton
        secondary
        title="Исходный PDF"
        taken="onPhone"
        send={() => openPdf(at("requests", id, "act"), `act-source-${id}.pdf`, "Исходный акт")}
      />
      <Entries of={revisions}>
        {(revision) => (
          <Revision
            revision={revision}
            all={revisions}
            side={side}
            act={act}
            decision={decision}
            prepare={mayPropose ? () => setDraft({ from: revision }) : undefined}
          />
        )}
      </Entries>
      {mayPropose && (
        <PrimaryButton secondary title="Предложить исправление" onPress={() => setDraft({ from: null })} />
      )}
      {draft && <RevisionForm from={draft.from} basis={basis} act={act} close={() => setDraft(null)} />}
      <Failure of={[list, ...(draft ? [basis] : [act])]} />
      {list.error && !list.data && (
        <PrimaryButton secondary title="Повторить" busy={list.isFetching} onPress={() => list.refetch()} />
      )}
    </Section>
  );
}
