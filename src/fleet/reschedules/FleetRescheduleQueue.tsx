import { useQuery, useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readAgain } from "@/core/readAgain";
import { type Taken, taken } from "@/core/taken";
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
import { fieldWorkPath, fleetFieldWork } from "../fieldWork/queries";
import { type RescheduleQueueRow, rescheduleQueue } from "./rescheduleQueries";
import { isReminded, isWithdrawn } from "./rescheduleRules";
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
  row: RescheduleQueueRow;
  action: VisitRescheduleAction["action"];
}

function Queue() {
  const queries = useQueryClient();
  const queue = useQuery(rescheduleQueue());
  // One for the whole list: one press at a time.
  const act = useChange<Press, unknown>({
    ask: ({ action }) =>
      action === "WITHDRAW" && {
        title: "Отозвать предложение?",
        text: "Действующее окно сохранится.",
        yes: "Отозвать",
      },
    send: async ({ row, action }) => {
      const body: VisitRescheduleAction = { action, previousVersion: row.version };
      await api(fieldWorkPath(row.requestId) + at("visit", "reschedule-action"), { method: "PUT", body });
      // The next press has to know the visit's new version.
      await readAgain(queries, rescheduleQueue().queryKey);
    },
    taken: ({ row, action }): Taken<unknown> =>
      action === "REMIND"
        ? taken(rescheduleQueue(), (now) => isReminded(row, now) || undefined)
        : taken(fleetFieldWork(row.requestId), (now) => isWithdrawn(row, now) || undefined),
    refresh: [rescheduleQueue().queryKey, ["fleet", "field-work"]],
    refused: "here",
  });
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
                      onPress={() => act.run({ row, action: "REMIND" })}
                    />
                    <PrimaryButton
                      secondary
                      title="Отозвать предложение"
                      disabled={act.busy}
                      onPress={() => act.run({ row, action: "WITHDRAW" })}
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
