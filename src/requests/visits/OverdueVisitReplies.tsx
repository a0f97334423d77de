/*
 * Lists visits with an overdue reply, each with its number linked to the request and the deadline
 * below it. No time is compared here: what counts as overdue is settled by the query.
 */
import { useQuery } from "@tanstack/react-query";
import { requestPath } from "@/model/requests/requestLinks";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { overdueReplies } from "./visitQueries";

/** Visits whose engineers have not said in time whether they will come. */
export function OverdueVisitReplies() {
  // While loading, or after a failure without data, the list is empty and the section stays
  // hidden.
  const { data: overdue = [] } = useQuery(overdueReplies());
  if (overdue.length === 0) return null;
  return (
    <Section title="Требует внимания">
      <Entries of={overdue}>
        {({ requestId, number, replyDueAt }) => (
          <Lines
            of={[
              { text: `Просрочено подтверждение выезда · ${number}`, to: requestPath(requestId) },
              { text: `Срок ${formatDateTime(replyDueAt)}`, kind: "caption" },
            ]}
          />
        )}
      </Entries>
    </Section>
  );
}
