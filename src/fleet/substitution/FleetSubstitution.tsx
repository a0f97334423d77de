/*
 * Shows the substitutes of a standing machine with their handover events and photos, and lets an
 * editor assign or cancel one. The outer component loads the state and decides whether there is
 * anything to show; the inner one holds the form and the two changes. Both changes are checked
 * against the same query that fills the list, so the list tells whether a request took effect.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { appears, becomes } from "@/core/taken";
import { PhotoStrip } from "@/media/PhotoStrip";
import type { FleetSubstitutionInput } from "@/model/fleet/machineBodies";
import { formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { SubstitutionForm } from "./SubstitutionForm";
import { machineSubstitutions, substitutionPath } from "./substitutionQueries";
import type { FleetSubstitutions } from "./substitutionRecords";
import {
  EMPTY_SUBSTITUTION,
  eventLines,
  isCancellable,
  isOnSite,
  isSubstitution,
  substitutionLines,
} from "./substitutionRules";

/** The machines that are sent to work in place of one that stands. */
export function FleetSubstitution({ id }: { id: string }) {
  const { data: state } = useQuery(machineSubstitutions(id));
  // Earlier substitutions stay visible after the downtime has ended; the section is absent only
  // when there is neither a downtime nor a substitution.
  if (!state || (!state.downtimeId && state.substitutions.length === 0)) return null;
  return <Substitutions id={id} state={state} />;
}

/**
 * Mounted only once the state has loaded, so nothing below has to deal with missing data.
 */
function Substitutions({ id, state }: { id: string; state: FleetSubstitutions }) {
  const { downtimeId, editable, candidates, substitutions } = state;
  const { text } = useTheme();
  const query = machineSubstitutions(id);
  const [isOpen, setOpen] = useState(false);
  // What is chosen and sent outlasts the form, which goes with the last machine to choose from.
  const form = useForm(EMPTY_SUBSTITUTION);
  // The body carries no id of the new substitution, so it is recognised in the list by its
  // machine, site and window. The idempotency key goes along so that a repeated send can be told
  // from a second assignment.
  const assign = useChange<FleetSubstitutionInput, unknown>({
    send: (body, { key }) => api(substitutionPath(id), { method: "POST", body, idempotencyKey: key }),
    taken: (body) =>
      appears(
        "substitution",
        query,
        (now) => now.substitutions,
        (one) => isSubstitution(one, body, state),
      ),
    refused: "here",
    done: () => setOpen(false),
  });
  // One change serves all entries, so while one cancellation runs the button is busy on every
  // entry that has it. Here the id is known, and the entry counts as cancelled once it has a
  // cancelledAt.
  const cancel = useChange<string, unknown>({
    send: (one) => api(substitutionPath(id, one, "cancel"), { method: "PUT" }),
    taken: (one) =>
      becomes(query, (now) => now.substitutions.some((known) => known.id === one && !!known.cancelledAt)),
    refused: "here",
  });
  // Clears the last attempt first, so that the form doesn't open with its outcome.
  const open = () => {
    assign.clear();
    setOpen(true);
  };
  // When the last candidate goes, an open form disappears but isOpen stays true, so the form
  // returns with the next candidate. While the form is not shown, the failure of assign is listed
  // at the foot of the section, next to that of cancel.
  const isAssignable = editable && downtimeId && candidates.length > 0;
  return (
    <Section title="Подменная техника">
      <Entries of={substitutions}>
        {(substitution) => (
          <>
            <Lines of={substitutionLines(substitution)} />
            {substitution.events.map((event) => [
              <Lines key={event.phase} of={eventLines(event)} />,
              <PhotoStrip key={event.photo.id} photos={[event.photo]} label="Фото состояния машины" />,
            ])}
            {isOnSite(substitution) && (
              <Lines
                of={[
                  { text: `На объекте · вернуть до ${formatDateTime(substitution.endsAt)}`, tone: "warn" },
                ]}
              />
            )}
            {editable && isCancellable(substitution) && (
              <PrimaryButton
                secondary
                title="Отменить подмену"
                busy={cancel.busy}
                onPress={() => cancel.run(substitution.id)}
              />
            )}
          </>
        )}
      </Entries>
      {editable && downtimeId && candidates.length === 0 && (
        <Text style={text.secondary}>Нет работающих машин этого типа.</Text>
      )}
      {isAssignable &&
        (isOpen ? (
          <SubstitutionForm state={state} form={form} assign={assign} close={() => setOpen(false)} />
        ) : (
          <PrimaryButton secondary title="Назначить подмену" onPress={open} />
        ))}
      <Failure of={isAssignable && isOpen ? [cancel] : [assign, cancel]} />
    </Section>
  );
}
