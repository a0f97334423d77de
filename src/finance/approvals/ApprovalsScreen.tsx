/*
 * Lists the decisions and corrected acts that wait for the user, behind a check of role and
 * company mode. ApprovalsScreen makes the check, Approvals reads the queue and holds the filter,
 * and Waiting draws the cards. The filter works on the queue already loaded, so switching it asks
 * the server for nothing. Reminders for all the acts go through one change that Waiting hands to
 * each Revision.
 */
import { useQuery } from "@tanstack/react-query";
import { useFocusEffect } from "expo-router";
import { Activity, useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { canUseApprovalQueue } from "@/finance/roleGates";
import { requestPath } from "@/model/requests/requestLinks";
import { Card } from "@/ui/Card";
import { Chips } from "@/ui/Chips";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { LinkLines } from "@/ui/LinkLines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { type Change, useChange } from "@/ui/useChange";
import { ApprovalSchedule } from "./ApprovalSchedule";
import { type ApprovalQueue, approvalQueue, type WaitingRevision } from "./approvalRecords";
import {
  APPROVAL_FILTERS,
  type ApprovalFilter,
  filteredQueue,
  itemLines,
  revisionLines,
} from "./approvalRules";

/** All that waits for this user's decision. Each is taken on the card of its request. */
export function ApprovalsScreen() {
  const { user } = useSession();
  // This has to come before the role check, which reads fields of the user.
  if (!user) return null;
  if (!canUseApprovalQueue(user.role, user.companyMode)) {
    return (
      <Screen>
        <Lines of={["Раздел недоступен"]} />
      </Screen>
    );
  }
  // The query sits in a component of its own because hooks can't be called after the early returns
  // above. This way a user who fails the checks never starts it.
  return <Approvals />;
}

function Approvals() {
  const queue = useQuery(approvalQueue());
  const [filter, setFilter] = useState<ApprovalFilter>("ALL");
  // On the way back from a card its decision has been taken.
  const { refetch } = queue;
  // With `cancelRefetch: false` a read already under way is joined and not restarted, as on first
  // opening, when useQuery is loading too. `void` drops the promise, since whatever an effect
  // returns is taken for its cleanup.
  useFocusEffect(() => void refetch({ cancelRefetch: false }));
  return (
    <Screen refresh={[queue]}>
      <Chips<ApprovalFilter> label="Решения" value={filter} options={APPROVAL_FILTERS} onChange={setFilter} />
      <Loaded of={queue} wait="Загрузка…" retry="Повторить загрузку">
        {(known) => <Waiting queue={known} filter={filter} />}
      </Loaded>
    </Screen>
  );
}

function Waiting({ queue, filter }: { queue: ApprovalQueue; filter: ApprovalFilter }) {
  // `items` only decides which cards are visible; the cards themselves are mapped from
  // `queue.items`. The `includes` test below compares by identity and works because filtering
  // returns the same objects, so copying them in filteredQueue would hide every card.
  const { items, revisions } = filteredQueue(queue, filter);
  // One change serves all the rows: while one reminder is being sent, every reminder button is
  // busy, and a failure shows once, below the acts.
  const remind = useChange({
    send: ({ requestId, id }: WaitingRevision) =>
      api(at("requests", requestId, "repair-record", "act-revisions", id, "remind"), {
        method: "POST",
        body: {},
      }),
    // The reminder counts as taken once the queue lists the same revision with `canRemind` off. A
    // revision missing from the queue does not satisfy this test.
    taken: ({ id }) =>
      becomes(approvalQueue(), ({ actRevisions }) =>
        actRevisions.some((known) => known.id === id && !known.canRemind),
      ),
    refresh: [["act-revisions"]],
    refused: "here",
  });
  return (
    <>
      <Lines
        of={[
          queue.hasMore && { text: "Показаны первые 100 решений по ближайшему сроку", kind: "caption" },
          items.length + revisions.length === 0 && {
            text: "В этой выборке решений нет",
            kind: "secondary",
          },
        ]}
      />
      {revisions.map((revision) => (
        <Revision key={revision.id} revision={revision} remind={remind} />
      ))}
      <Failure of={[remind]} />
      {queue.items.map((item) => (
        // Filtered out, a decision keeps the day and the deputy that are being typed for it.
        <Activity key={`${item.kind} ${item.id}`} mode={items.includes(item) ? "visible" : "hidden"}>
          <Card>
            <LinkLines of={itemLines(item)} to={requestPath(item.requestId, { approval: item.kind })} />
            <ApprovalSchedule item={item} delegates={queue.delegates} />
          </Card>
        </Activity>
      ))}
    </>
  );
}

/**
 * The button depends on `canRemind` from the queue, so it goes away when a fresh read turns that
 * off. The link names REVISION as the approval, where the cards of decisions pass their own kind.
 */
function Revision({ revision, remind }: { revision: WaitingRevision; remind: Change<WaitingRevision> }) {
  return (
    <Card>
      <LinkLines
        of={revisionLines(revision)}
        to={requestPath(revision.requestId, { approval: "REVISION" })}
      />
      {revision.canRemind && (
        <PrimaryButton
          secondary
          title="Напомнить заказчику"
          busy={remind.busy}
          onPress={() => remind.run(revision)}
        />
      )}
    </Card>
  );
}
