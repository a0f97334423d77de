import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { becomes } from "@/core/taken";
import type { GroupedVisit } from "@/model/fleet/fieldVisits";
import { numberError } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { dateTimeError } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { useChange } from "@/ui/useChange";
import { fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { groupCandidates, groupPath, type VisitGroupCandidate } from "./groupQueries";
import { groupBody, MOST_JOINED } from "./groupRules";

interface Props {
  /** The request's that the others join. */
  id: string;
  form: FormStore<"startsAt" | "minutes">;
  /** In the order in which they are served. */
  chosen: readonly string[];
  choose(ids: string[]): void;
  close(): void;
}

/** Joins other requests of the same engineer on the same site to one visit. */
export function GroupProposal(props: Props) {
  const candidates = useQuery(groupCandidates(props.id));
  return (
    <Loaded
      of={candidates}
      failed={({ message }) => message}
      empty="На объекте нет других заявок этого инженера без окна выезда"
    >
      {(known) => <ProposalForm {...props} candidates={known} />}
    </Loaded>
  );
}

function ProposalForm({
  id,
  form,
  chosen,
  choose,
  close,
  candidates,
}: Props & { candidates: readonly VisitGroupCandidate[] }) {
  // One that has got a window of its own since is no longer on the screen.
  const joined = chosen.filter((one) => candidates.some((candidate) => candidate.id === one));
  const propose = useChange({
    send: (body: GroupedVisit, { key }) => api(groupPath(id), { method: "POST", body, idempotencyKey: key }),
    taken: ({ requestIds }) =>
      becomes(fleetFieldWork(id), ({ visitGroup }) =>
        requestIds.every((one) => visitGroup?.requests.some((request) => request.id === one)),
      ),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    done: () => {
      choose([]);
      close();
    },
  });
  return (
    <Form of={form} body={(typed) => groupBody(typed, joined)} change={propose} save="Предложить общий выезд">
      <Group gap="sm">
        {candidates.map(({ id: one, number, title }) => {
          const isJoined = joined.includes(one);
          return (
            <OptionRow
              key={one}
              many
              title={dots(isJoined ? "Убрать" : "Добавить", number, title)}
              selected={isJoined}
              disabled={!isJoined && joined.length >= MOST_JOINED}
              onPress={() => choose(isJoined ? joined.filter((other) => other !== one) : [...joined, one])}
            />
          );
        })}
      </Group>
      <DateField
        withTime
        of={form}
        name="startsAt"
        label="Начало общего выезда"
        error={({ startsAt }) => dateTimeError(startsAt)}
      />
      <FormField
        of={form}
        name="minutes"
        label="Минут на заявку, от 30 до 240 с шагом 30"
        keyboardType="number-pad"
        error={({ minutes }) => numberError(minutes)}
      />
    </Form>
  );
}
