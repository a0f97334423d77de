/*
 * Lists the parts asked for on one request and, for a user with `stock:write`, lets each need be
 * decided. Needs that the server holds come from the `partNeeds` query, while those still queued
 * on the phone are derived from the user's own steps and stand above them. A single `decide`
 * change serves all the needs: the button row runs it directly and the refusal form submits
 * through it, so its busy flag is shared. `refusal` keeps track of the need whose form is open,
 * and that form takes the place of the need's buttons.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { becomes, hasKept } from "@/core/taken";
import { PhotoStrip } from "@/media/PhotoStrip";
import { Entries } from "@/ui/Entries";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { tooShort } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useOneOpen } from "@/ui/useOneOpen";
import { useOwnSteps } from "../steps/ownItems";
import type { PartNeed } from "./partNeedRecords";
import { decidesAlone, partNeedTexts, queuedNeeds } from "./partNeedRules";
import { partNeeds } from "./queries";

interface Decision {
  id: string;
  /**
   * Doubles as the last segment of the path that the decision is posted to.
   */
  step: "issued" | "reject";
  /**
   * Filled by the refusal form; the "issued" button runs without it.
   */
  comment?: string;
}

/** The parts that engineers have asked for, and what the stock decides about them. */
export function PartNeedsSection({ requestId }: { requestId: string }) {
  const needs = useQuery(partNeeds(requestId));
  const mayDecide = useCan()("stock:write");
  // Changes wording only: an owner's pending need isn't described as waiting for a dispatcher.
  // Whether the buttons appear depends on `mayDecide`.
  const isAlone = decidesAlone(useSession().user);
  const waiting = queuedNeeds(useOwnSteps(requestId), isAlone);
  const refusal = useOneOpen();
  const decide = useChange<Decision, unknown>({
    // The id and step go into the path and the rest becomes the body, so a refusal posts `{
    // comment }` to part-needs/id/reject.
    send: ({ id, step, ...body }) => api(at("part-needs", id, step), { method: "POST", body }),
    // Describes how the list looks once the decision has been kept: the need with this id has the
    // new status and comment. Steps and statuses are spelled differently, so "reject" has to be
    // turned into "REJECTED" before comparing.
    taken: ({ id, step, comment }) => {
      const status = step === "issued" ? "ISSUED" : "REJECTED";
      return becomes(partNeeds(requestId), (all) =>
        all.some((need) => hasKept(need, { id, status, decisionComment: comment })),
      );
    },
    // The id is that of the decision sent, not of whichever form happens to be open when the
    // answer comes.
    done: (_, { id }) => refusal.closeOne(id),
  });
  // Until the query has data this is an empty list, so a section with nothing queued stays hidden
  // while loading and after a failed first load.
  const asked = needs.data ?? [];
  if (asked.length === 0 && waiting.length === 0) return null;
  return (
    <Section title="Запчасти по запросу">
      <Lines of={waiting} />
      <Entries of={asked}>
        {(need) => (
          <>
            <Lines of={partNeedTexts(need, isAlone).what} />
            {need.photos.length > 0 && (
              <PhotoStrip photos={need.photos} label={(number) => `Фото ${number} к запросу запчастей`} />
            )}
            <Lines of={[partNeedTexts(need, isAlone).state]} />
            {mayDecide && refusal.isOpen(need.id) && (
              <Refusal needId={need.id} decide={decide} close={refusal.close} />
            )}
            {mayDecide && !refusal.isOpen(need.id) && (
              <Decisions
                requestId={requestId}
                need={need}
                decide={decide}
                refuse={() => refusal.toggle(need.id)}
              />
            )}
          </>
        )}
      </Entries>
    </Section>
  );
}

interface DecisionsProps {
  requestId: string;
  need: PartNeed;
  decide: Change<Decision>;
  refuse(): void;
}

function Decisions({ requestId, need: { id, status }, decide, refuse }: DecisionsProps) {
  // Issued and rejected needs are final here. A quoted one can still be issued, but asking for
  // prices and refusing are offered only while it is pending.
  if (status !== "PENDING" && status !== "QUOTED") return null;
  return (
    <SideBySide buttons>
      {status === "PENDING" && (
        <PrimaryButton
          secondary
          title="Запросить цены"
          onPress={() => router.push({ pathname: "/part-quotes/new", params: { requestId, needId: id } })}
        />
      )}
      <PrimaryButton
        secondary
        title="Выдано / заказано"
        busy={decide.busy}
        onPress={() => decide.run({ id, step: "issued" })}
      />
      {status === "PENDING" && <PrimaryButton secondary title="Отказать" onPress={refuse} />}
    </SideBySide>
  );
}

interface RefusalProps {
  needId: string;
  decide: Change<Decision>;
  close(): void;
}

/**
 * `body` yields null for a reason that is too short, and otherwise trims it as
 * `partNeedRejectSchema` does. The comment that `taken` looks for is therefore the same text that
 * the schema produces.
 */
function Refusal({ needId, decide, close }: RefusalProps) {
  const form = useForm({ reason: "" });
  return (
    <Form
      of={form}
      body={({ reason }): Decision | null =>
        tooShort(reason) ? null : { id: needId, step: "reject", comment: reason.trim() }
      }
      lacks={({ reason }) => [tooShort(reason, 3, "причина отказа")]}
      change={decide}
      save="Отказать"
      cancel={close}
    >
      <FormField
        of={form}
        name="reason"
        label="Причина отказа"
        placeholder="Деталь есть в машине у Зуева, возьмите у него"
        multiline
        numberOfLines={3}
      />
    </Form>
  );
}
