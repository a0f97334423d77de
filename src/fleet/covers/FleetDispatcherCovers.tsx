import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { holds, vanishes } from "@/core/taken";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { CoverForm } from "./CoverForm";
import { branchOf, chosenCover, EMPTY_COVER } from "./coverForm";
import { dispatcherCovers } from "./coverQueries";
import type { FleetDispatcherCover, FleetDispatcherCoverList } from "./coverRecords";

/** Dispatchers who stand in for those of other branches. */
export function FleetDispatcherCovers() {
  const { data: covers, dataUpdatedAt } = useQuery(dispatcherCovers());
  if (!covers) return null;
  return covers.canManage ? (
    <ManagedCovers covers={covers} />
  ) : (
    <OwnCovers covers={covers} readAt={dataUpdatedAt} />
  );
}

const TITLE = "Замещение диспетчера";

const coverLines = ({ branchName, dispatcher, startsAt, endsAt }: FleetDispatcherCover) => [
  dots(branchName, dispatcher),
  { text: `${formatDateTime(startsAt)} — ${formatDateTime(endsAt)}`, kind: "secondary" as const },
];

function ManagedCovers({ covers }: { covers: FleetDispatcherCoverList }) {
  // What is typed outlasts the folded form.
  const form = useForm(EMPTY_COVER);
  const cancel = useChange({
    send: (id: string) => api(at("fleet", "dispatcher-covers", id), { method: "DELETE" }),
    taken: (id) => vanishes(dispatcherCovers(), ({ items }) => items, id),
    refused: "here",
  });
  return (
    <Section title={TITLE}>
      <Entries of={covers.items}>
        {(cover) => (
          <>
            <Lines of={coverLines(cover)} />
            <PrimaryButton
              secondary
              title="Отменить замещение"
              disabled={cancel.busy}
              onPress={() => cancel.run(cover.id)}
            />
          </>
        )}
      </Entries>
      <Failure of={[cancel]} />
      <Fold title="Назначить заместителя">
        {(close) => <CoverForm covers={covers} form={form} close={close} />}
      </Fold>
    </Section>
  );
}

/** The server's answers are those of the branch in which it has the user work, and the app follows it there. */
function OwnCovers({ covers, readAt }: { covers: FleetDispatcherCoverList; readAt: number }) {
  const { text } = useTheme();
  const { reloadBranch } = useSession();
  const chosen = chosenCover(covers);
  const move = useChange<string | null, unknown>({
    send: async (coverId, { user: owner }) => {
      const body = { coverId };
      await api(at("fleet", "dispatcher-covers", "select"), { method: "PUT", body, user: owner });
      await reloadBranch();
    },
    taken: (coverId) => holds(dispatcherCovers(), (now) => (chosenCover(now)?.id ?? null) === coverId),
    refused: "here",
  });
  useFollow(covers, readAt, move.busy);
  if (covers.items.length === 0) return null;
  return (
    <Section title={TITLE}>
      <Text style={text.body}>{dots("Текущий филиал", branchOf(covers) ?? "Все доступные филиалы")}</Text>
      {chosen && (
        <PrimaryButton
          secondary
          title="Вернуться в свой филиал"
          busy={move.busy}
          onPress={() => move.run(null)}
        />
      )}
      <Entries of={covers.items}>
        {(cover) => (
          <>
            <Lines of={coverLines(cover)} />
            {cover.active && !cover.selected && (
              <PrimaryButton
                secondary
                title="Переключиться на филиал замещения"
                busy={move.busy}
                onPress={() => move.run(cover.id)}
              />
            )}
          </>
        )}
      </Entries>
      <Failure of={[move]} />
    </Section>
  );
}

/**
 * Takes the profile's branch over once it is no longer the one that the app works in. That closes the open screens, so
 * an answer counts only while its user is here, and does not switch himself.
 */
function useFollow(covers: FleetDispatcherCoverList, readAt: number, isMoving: boolean): void {
  const { user, reloadBranch } = useSession();
  const own = user?.fleetBranchName ?? null;
  const isElsewhere = !!user && own !== branchOf(covers);
  const endsAt = chosenCover(covers)?.endsAt;
  useEffect(() => {
    if (!readAt || !isElsewhere || isMoving) return;
    // By the phone's clock it is over: the profile would be left again at once.
    if (endsAt && Date.parse(endsAt) <= Date.now()) return;
    let isHere = true;
    // After a failure the next answer tries again.
    reloadBranch(({ fleetBranchName = null }) => isHere && fleetBranchName !== own).catch(() => {});
    return () => {
      isHere = false;
    };
  }, [readAt, own, isElsewhere, endsAt, isMoving, reloadBranch]);
}
