import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { vanishes } from "@/core/taken";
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
import { EMPTY_COVER } from "./coverForm";
import { dispatcherCovers } from "./coverQueries";
import type { FleetDispatcherCover, FleetDispatcherCoverList } from "./coverRecords";

/** Dispatchers who stand in for those of other branches. */
export function FleetDispatcherCovers() {
  const { data: covers } = useQuery(dispatcherCovers());
  if (!covers || !(covers.canManage || covers.items.length > 0)) return null;
  return covers.canManage ? <ManagedCovers covers={covers} /> : <OwnCovers covers={covers} />;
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

function OwnCovers({ covers }: { covers: FleetDispatcherCoverList }) {
  const { text } = useTheme();
  const { user, reloadBranch } = useSession();
  // The server may have switched while the app could not follow: what counts is the branch that the app shows.
  const branch = user?.fleetBranchName;
  const covered = branch && branch === user.fleetCoverBranchName ? branch : null;
  const move = useChange({
    send: async (coverId: string | null, { user: owner }) => {
      const body = { coverId };
      await api(at("fleet", "dispatcher-covers", "select"), { method: "PUT", body, user: owner });
      await reloadBranch();
    },
    // Only the user's own profile tells whether the app has followed.
    taken: "repeatable",
    refresh: [["fleet", "dispatcher-covers"]],
    refused: "here",
  });
  return (
    <Section title={TITLE}>
      <Text style={text.body}>{dots("Текущий филиал", branch ?? "Все доступные филиалы")}</Text>
      {covered && (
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
            {cover.active && cover.branchName !== covered && (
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
