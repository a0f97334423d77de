/*
 * Lists the proposed moves of visits that still wait for an answer, and lets those who may
 * withdraw one also remind the engineer. The list is a query that is polled; both buttons of each
 * row go through one shared change, which sends the action with the visit's version and then
 * recognises its effect in the list itself. The query record made in Queue ties these together: it
 * is read, searched and compared under the same key.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, taken } from "@/core/taken";
import type { VisitRescheduleAction } from "@/model/fleet/fieldVisits";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";
import { fieldWorkPath } from "../fieldWork/queries";
import { type RescheduleQueueRow, rescheduleQueue } from "./rescheduleQueries";
import { queueLines } from "./rescheduleTexts";

/** Moves of agreed visits that their engineers have not answered yet. */
export function FleetRescheduleQueue() {
  return (
    <Section title="Согласование выездов">
      <Fold title="Переносы ждут подтверждения">
        <Queue />
      </Fold>
    </Section>
  );
}

interface Press {
  requestId: string;
  action: VisitRescheduleAction["action"];
}

/**
 * Takes the id first, so that the result fits find and some alike.
 */
const isOf = (requestId: string) => (row: RescheduleQueueRow) => row.requestId === requestId;

function Queue() {
  const queries = useQueryClient();
  const record = rescheduleQueue();
  const queue = useQuery(record);
  // One for the whole list: one press at a time.
  const act = useChange<Press, unknown>({
    // Only a withdrawal has a question to confirm; for a reminder this yields false.
    ask: ({ action }) =>
      action === "WITHDRAW" && {
        title: "Отозвать предложение?",
        text: "Действующее окно сохранится.",
        yes: "Отозвать",
      },
    send: ({ requestId, action }) => {
      // As it was last read: an own reminder without an answer has changed the visit.
      const row = queries.getQueryData(record.queryKey)?.find(isOf(requestId));
      // Looked up when sending, not taken from the pressed row, whose version may be older. If the
      // row has left the cache, the version is undefined.
      const body = { action, previousVersion: row?.version };
      return api(fieldWorkPath(requestId) + at("visit", "reschedule-action"), { method: "PUT", body });
    },
    taken: ({ requestId, action }) => {
      // A withdrawal has worked once no row of that request is left in the list.
      if (action === "WITHDRAW")
        return { ...becomes(record, (rows) => !rows.some(isOf(requestId))), removes: true };
      const reminded = (rows: RescheduleQueueRow[] = []) => rows.find(isOf(requestId))?.proposal.remindedAt;
      // A reminder leaves the row in place, so its time is the evidence: from null to a time
      // counts, the same time as before doesn't, and neither does a row that is gone.
      return taken(record, (now, before) => (reminded(now) !== reminded(before) ? reminded(now) : undefined));
    },
    refresh: [["fleet", "field-work"]],
    refused: "here",
  });
  // While the queue itself has an error, only that is shown, not the failure of a press. A retry
  // button is offered only as long as there is no data; after that the polling asks again.
  return (
    <>
      {!queue.error && <Failure of={[act]} />}
      <Loaded
        of={queue}
        wait="Загрузка…"
        failed={({ message }) => message}
        retry={queue.data ? undefined : "Повторить"}
        empty="Предложений, ожидающих ответа, нет."
      >
        {(rows) => (
          <Entries of={rows} by={(row) => row.requestId}>
            {(row) => (
              <>
                <Lines of={queueLines(row)} />
                {row.canWithdraw && (
                  <SideBySide buttons>
                    <PrimaryButton
                      secondary
                      title="Напомнить инженеру"
                      disabled={!row.canRemind || act.busy}
                      onPress={() => act.run({ requestId: row.requestId, action: "REMIND" })}
                    />
                    <PrimaryButton
                      secondary
                      title="Отозвать предложение"
                      disabled={act.busy}
                      onPress={() => act.run({ requestId: row.requestId, action: "WITHDRAW" })}
                    />
                  </SideBySide>
                )}
              </>
            )}
          </Entries>
        )}
      </Loaded>
    </>
  );
}
