/*
 * Lets several requests be joined to the visit of one request, with a common start and a length
 * for each. GroupProposal holds the form, the choice and the running change; Candidates loads the
 * requests that may join, and ProposalForm shows them as rows to pick. Picks travel back up
 * through choose, and the body is built by groupBody from the typed texts and those picks that are
 * still candidates. When the change is done, the choice is emptied and the list folds.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { becomes } from "@/core/taken";
import type { GroupedVisit } from "@/model/fleet/fieldVisits";
import { dots } from "@/model/text/texts";
import { dateTimeError } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { groupCandidates, groupPath, type VisitGroupCandidate } from "./groupQueries";
import { groupBody, groupLacks, holdsGroup, lengthError, MOST_JOINED } from "./groupRules";

/** Joins other requests of the same engineer on the same site to one visit. `id`: of the request that they join. */
export function GroupProposal({ id }: { id: string }) {
  const [isOpen, setOpen] = useState(false);
  // What is typed, chosen and under way outlasts the folded list: opened again, it must not send a second time.
  const form = useForm({ startsAt: "", minutes: "60" });
  // May keep ids that are no longer candidates; ProposalForm filters them before use.
  const [chosen, choose] = useState<string[]>([]);
  const propose = useChange<GroupedVisit, unknown>({
    // The idempotency key goes along because a POST creates something: it marks a repeat of the
    // same proposal as a repeat and not as a second one.
    send: (body, { key }) => api(groupPath(id), { method: "POST", body, idempotencyKey: key }),
    // Both the common window and the joined requests have to be in the field work, which
    // holdsGroup checks.
    taken: (body) => becomes(fleetFieldWork(id), (work) => holdsGroup(work, body)),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    done: () => {
      // The chosen requests belong to the visit now, so a later proposal starts from an empty
      // choice.
      choose([]);
      setOpen(false);
    },
  });
  // A failure is shown here only while the list is folded; when it is open, the form inside is
  // handed the same change.
  return (
    <>
      <PrimaryButton
        secondary
        title={isOpen ? "Свернуть" : "Добавить заявки к выезду"}
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen ? (
        <Candidates id={id} form={form} chosen={chosen} choose={choose} propose={propose} />
      ) : (
        <Failure of={[propose]} />
      )}
    </>
  );
}

/**
 * State that belongs to GroupProposal and is handed down, so that folding the list can unmount
 * everything below without losing it.
 */
interface Props {
  form: FormStore<"startsAt" | "minutes">;
  /** In the order in which they are served. */
  chosen: readonly string[];
  /**
   * Takes the whole new choice in its order, not a single id to add or remove.
   */
  choose(ids: string[]): void;
  propose: Change<GroupedVisit>;
}

/**
 * Mounted only while the list is open, so a folded proposal doesn't use the candidates query.
 */
function Candidates({ id, ...props }: Props & { id: string }) {
  const candidates = useQuery(groupCandidates(id));
  return (
    <Loaded
      of={candidates}
      wait={<Spinner />}
      failed={({ message }) => message}
      retry="Повторить"
      empty="На объекте нет других заявок этого инженера без окна выезда"
    >
      {(known) => <ProposalForm {...props} candidates={known} />}
    </Loaded>
  );
}

function ProposalForm({
  form,
  chosen,
  choose,
  propose,
  candidates,
}: Props & { candidates: readonly VisitGroupCandidate[] }) {
  // One that has got a window of its own since is no longer on the screen.
  const joined = chosen.filter((one) => candidates.some((candidate) => candidate.id === one));
  // Body and lacks are built from joined, not from chosen; otherwise a request that is off the
  // screen would still be sent and would count towards the limit.
  return (
    <Form
      of={form}
      body={(typed) => groupBody(typed, joined)}
      lacks={(typed) => groupLacks(typed, joined)}
      change={propose}
      save="Предложить общий выезд"
    >
      <Group gap="sm">
        {candidates.map(({ id: one, number, title }) => {
          // A press appends to the end, so the order of presses is the order of service: with A
          // and B joined, taking A out and adding it again gives B, A. Every press also writes the
          // filtered list back, which drops vanished ids from the choice. At the limit of seven
          // the joined rows stay enabled, as removing one is the only way to make room.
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
      <Lines
        of={[
          joined.length >= MOST_JOINED && {
            text: `Можно добавить до ${MOST_JOINED} заявок`,
            kind: "secondary",
          },
        ]}
      />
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
        error={({ minutes }) => lengthError(minutes)}
      />
    </Form>
  );
}
