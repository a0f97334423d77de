/*
 * Shows follow-up visits in one of two ways: without a request id, the engineer's own list; with
 * one, that request's board, cut down by the mode flags to a planning button or to finished
 * reports. Both lists go through VisitList, which holds the single piece of shared state: which
 * form is open, for which visit. Rows only set that state, and the form itself is drawn below the
 * entries. Whether an action is offered follows from the board and from each visit's edit.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { FollowUpReplacement, FollowUpVisitBoard } from "@/model/requests/followUpVisits";
import { Entries } from "@/ui/Entries";
import { InPlace } from "@/ui/InPlace";
import { Section } from "@/ui/Section";
import { CancelVisit } from "./CancelVisit";
import { PlanForm } from "./PlanForm";
import { Replacements } from "./Replacements";
import { ReportedVisit, Visit } from "./Visit";
import { ownVisits, visitBoard } from "./visitQueries";

interface Props {
  /** The request's. Without it the list holds the engineer's own visits. */
  id?: string;
  /** Only what the visits have brought. */
  completedOnly?: boolean;
  /** Only the button that plans one, for parts that have come. */
  planOnly?: boolean;
}

/** The further trips to a machine after its main works. */
export function FollowUpVisits({ id, ...mode }: Props) {
  return id === undefined ? <OwnVisits /> : <RequestVisits id={id} {...mode} />;
}

function OwnVisits() {
  // The empty default hides the section while the query loads and also when it has failed without
  // data.
  const { data: visits = [] } = useQuery(ownVisits());
  if (visits.length === 0) return null;
  // The list is wrapped as a board that cannot be edited and has no engineers. As no requestId is
  // passed either, preparing, moving and planning are not offered; cancelling still is for a visit
  // that has an edit.
  return <VisitList title="Мои повторные выезды" board={{ editable: false, engineers: [], visits }} />;
}

function RequestVisits({ id, completedOnly, planOnly }: Props & { id: string }) {
  const { data: board } = useQuery(visitBoard(id));
  if (!board) return null;
  // planOnly is tested first, so it wins when completedOnly is set as well.
  if (planOnly) {
    return <NewVisit title="Запланировать работы с полученными запчастями" requestId={id} board={board} />;
  }
  if (!completedOnly) {
    // For a board without visits the whole section is left out, its planning button included.
    return board.visits.length > 0 && <VisitList title="Выезды по заявке" board={board} requestId={id} />;
  }
  // A visit that was reported and then cancelled does not count as a result.
  const reported = board.visits.filter(({ report, cancelledAt }) => report && !cancelledAt);
  if (reported.length === 0) return null;
  return (
    <Section title="Отчёты по выездам">
      <Entries of={reported}>{(visit) => <ReportedVisit visit={visit} />}</Entries>
    </Section>
  );
}

interface NewVisitProps {
  title: string;
  requestId: string;
  board: FollowUpVisitBoard;
}

function NewVisit({ title, requestId, board }: NewVisitProps) {
  // Planning needs somebody to send, so an editable board without engineers shows no button
  // either.
  if (!board.editable || board.engineers.length === 0) return null;
  return (
    <InPlace title={title}>
      {(close) => <PlanForm requestId={requestId} board={board} close={close} />}
    </InPlace>
  );
}

/** The one form that is open for a visit of the list. */
interface OpenForm {
  visitId: string;
  kind: "move" | "prepare" | "cancel";
  replacement?: FollowUpReplacement;
}

interface ListProps {
  title: string;
  board: FollowUpVisitBoard;
  requestId?: string;
}

function VisitList({ title, board, requestId }: ListProps) {
  // Each press stores a new object, and close compares by identity. Opening "move" twice for one
  // visit makes two objects, so a close made for the first leaves the second open.
  const [open, setOpen] = useState<OpenForm | null>(null);
  // A late answer must not close the form that was opened meanwhile.
  const close = () => setOpen((now) => (now === open ? null : now));
  // Looked up afresh on each render, so the form gets the refetched visit, and it disappears when
  // the visit has left the board.
  const visit = board.visits.find(({ id }) => id === open?.visitId);
  const mayMove = board.engineers.length > 0;
  return (
    <Section title={title}>
      <Entries of={board.visits}>
        {(shown) => {
          const { id, edit, needsReplacement } = shown;
          const opens = (kind: OpenForm["kind"]) => () => setOpen({ visitId: id, kind });
          return (
            <Visit
              visit={shown}
              listOf={requestId}
              prepare={edit && requestId ? opens("prepare") : undefined}
              move={edit && requestId && mayMove ? opens("move") : undefined}
              cancel={edit && opens("cancel")}
            >
              {edit && needsReplacement && requestId && open?.visitId !== id && (
                <Replacements
                  visit={shown}
                  pick={(replacement) => setOpen({ visitId: id, kind: "move", replacement })}
                />
              )}
            </Visit>
          );
        }}
      </Entries>
      {open && visit && open.kind === "cancel" && (
        <CancelVisit key={visit.id} visit={visit} listOf={requestId} close={close} />
      )}
      {open && visit && requestId && open.kind !== "cancel" && (
        <PlanForm
          // Each visit, each way to change it and each engineer who goes instead starts a form of its own.
          key={[visit.id, open.kind, open.replacement?.engineerId].join(" ")}
          requestId={requestId}
          board={board}
          visit={visit}
          replacement={open.replacement}
          prepareOnly={open.kind === "prepare"}
          close={close}
        />
      )}
      {requestId && <NewVisit title="Назначить повторный выезд" requestId={requestId} board={board} />}
    </Section>
  );
}
