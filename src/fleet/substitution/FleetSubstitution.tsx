import { useQuery, useQueryClient } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { readAgain } from "@/core/readAgain";
import { becomes } from "@/core/taken";
import { PhotoStrip } from "@/media/PhotoStrip";
import { formatDateTime } from "@/model/time/dates";
import { Entry } from "@/ui/Entry";
import { Failure } from "@/ui/Failure";
import { InPlace } from "@/ui/InPlace";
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
  substitutionLines,
} from "./substitutionRules";

/** The machines that are sent to work in place of one that stands. */
export function FleetSubstitution({ id }: { id: string }) {
  const { data: state } = useQuery(machineSubstitutions(id));
  if (!state || (!state.downtimeId && state.substitutions.length === 0)) return null;
  return <Substitutions id={id} state={state} />;
}

function Substitutions({ id, state }: { id: string; state: FleetSubstitutions }) {
  const { downtimeId, editable, candidates, substitutions } = state;
  const { text } = useTheme();
  const queries = useQueryClient();
  const query = machineSubstitutions(id);
  // What is chosen outlasts the closed form.
  const form = useForm(EMPTY_SUBSTITUTION);
  const cancel = useChange<string, unknown>({
    send: async (one) => {
      await api(substitutionPath(id, one, "cancel"), { method: "PUT" });
      // Until the list is read again, it must not be offered once more.
      await readAgain(queries, query.queryKey);
    },
    taken: (one) =>
      becomes(query, (now) => now.substitutions.some((known) => known.id === one && !!known.cancelledAt)),
    refresh: [query.queryKey],
    refused: "here",
  });
  return (
    <Section title="Подменная техника">
      {substitutions.map((substitution) => (
        <Entry key={substitution.id}>
          <Lines of={substitutionLines(substitution)} />
          {substitution.events.map((event) => [
            <Lines key={event.phase} of={eventLines(event)} />,
            <PhotoStrip key={event.photo.id} photos={[event.photo]} label="Фото состояния машины" />,
          ])}
          {isOnSite(substitution) && (
            <Lines
              of={[{ text: `На объекте · вернуть до ${formatDateTime(substitution.endsAt)}`, tone: "warn" }]}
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
        </Entry>
      ))}
      {editable && downtimeId && candidates.length === 0 && (
        <Text style={text.secondary}>Нет работающих машин этого типа.</Text>
      )}
      {editable && downtimeId && candidates.length > 0 && (
        <InPlace title="Назначить подмену">
          {(close) => <SubstitutionForm id={id} state={state} form={form} close={close} />}
        </InPlace>
      )}
      <Failure of={[cancel]} />
    </Section>
  );
}
