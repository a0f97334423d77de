/*
 * Shows the user's own open steps and, for those it concerns, how many supplier returns wait for
 * review or rework. Steps come from one query and are completed by a shared change; the counts
 * come from two polled queries over stock lots, which run only for users with the right access.
 * The two kinds behave differently: a step is finished right here, while a count is just a button
 * that opens the stock screen with the matching filter.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { FLEET_ATTENTION_LABELS } from "@/model/fleet/fleetCodes";
import type { StockLot } from "@/model/parts/stockLots";
import { canManageSupplierFollowUp } from "@/model/parts/supplierSettlements";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { lotsToSettle } from "@/stock/lots/lotQueries";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { type Linked, LinkLines } from "@/ui/LinkLines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { eventPath } from "../attention/attentionTexts";
import { branchLabel } from "../branches";
import { isEvent, myTasks } from "./stepQueries";
import type { FleetMyTask } from "./stepRecords";

/** The next steps that the signed-in user has to do. */
export function FleetPersonalTasks() {
  const { text } = useTheme();
  const tasks = useQuery(myTasks());
  // Both are plain numbers, 0 where there is no data, so they can be added and compared without
  // further checks.
  const { review, rework } = useSupplierTasks();
  const complete = useChange({
    send: ({ kind, sourceId }: FleetMyTask) =>
      api(at("fleet", "my-tasks", kind, sourceId, "complete"), { method: "PUT" }),
    // A completed step leaves the user's list, so its absence there is what confirms the request.
    taken: (task) => ({ ...becomes(myTasks(), (all) => !all.some(isEvent(task))), removes: true }),
    refresh: [["fleet"]],
    refused: "here",
  });
  // The note that nothing is open needs a list that was read and is empty, and both counts at 0; a
  // failed first load shows the retry button instead.
  return (
    <Section title="Мои задачи">
      {tasks.isLoading && <Text style={text.secondary}>Загрузка…</Text>}
      {tasks.error && (
        <PrimaryButton
          secondary
          title="Повторить загрузку задач"
          busy={tasks.isFetching}
          onPress={tasks.refetch}
        />
      )}
      {tasks.data?.length === 0 && review + rework === 0 && (
        <Text style={text.secondary}>Нет открытых задач</Text>
      )}
      {review > 0 && (
        <PrimaryButton
          secondary
          title={`Поручения на проверке · ${review}`}
          onPress={() => router.push("/stock?supplierTasks=review")}
        />
      )}
      {rework > 0 && (
        <PrimaryButton
          secondary
          title={`Мои поручения на доработке · ${rework}`}
          onPress={() => router.push("/stock?supplierTasks=rework")}
        />
      )}
      <Failure of={[complete]} />
      <Entries of={tasks.data ?? []} by={(task) => `${task.kind}/${task.sourceId}`}>
        {(task) => (
          <>
            <LinkLines {...taskLink(task)} />
            <PrimaryButton
              secondary
              title="Шаг выполнен"
              disabled={complete.busy}
              onPress={() => complete.run(task)}
            />
          </>
        )}
      </Entries>
    </Section>
  );
}

function taskLink(task: FleetMyTask): Linked {
  const { kind, number, branchName, dueAt, overdue } = task;
  // The same time reads as a limit still ahead or, once overdue, as the start of the delay; the
  // flag also picks the tone.
  const due = `${overdue ? "Просрочено с" : "До"} ${formatDateTime(dueAt)}`;
  return {
    title: dots(FLEET_ATTENTION_LABELS[kind], number),
    of: [{ text: dots(branchLabel(branchName), due), kind: "secondary", tone: overdue ? "crit" : "smoke" }],
    to: eventPath(task),
  };
}

/** How many instructions on returns to suppliers wait for the user, where he is of the whole company. */
function useSupplierTasks() {
  const { user } = useSession();
  // A user tied to a branch gets no counts, even with the right to read stock.
  const reads = useCan()("stock:read") && !user?.fleetBranchName;
  // The cache keeps the lots themselves; select hands this component only their number, worked out
  // anew after a poll that brought changes.
  const polled = { refetchInterval: 60_000, select: countReturns };
  const manages = !!user && canManageSupplierFollowUp(user.role);
  // Review also needs a role that manages supplier follow-ups, whereas rework needs only the
  // reading right. The enabled flag comes last so that nothing spread before it can override it.
  const review = useQuery({ ...lotsToSettle("review"), ...polled, enabled: reads && manages });
  const rework = useQuery({ ...lotsToSettle("rework"), ...polled, enabled: reads });
  return { review: review.data ?? 0, rework: rework.data ?? 0 };
}

/**
 * Counts returns, not lots: lots with 2, none and 1 give 3. A lot without the field adds 0.
 */
const countReturns = (lots: readonly StockLot[]) =>
  lots.reduce((sum, { supplierReturns = [] }) => sum + supplierReturns.length, 0);
