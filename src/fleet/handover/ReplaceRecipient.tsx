/*
 * Passes a handed-over shift to another recipient, with a new time to confirm. The form opens in
 * place and holds the chosen id and the typed minutes; both have to be valid before a body is made
 * of them. It is sent with the due time that marks the version being replaced, and the handover's
 * detail then shows whether the change was taken.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { FleetHandoverReplaceInput } from "@/model/fleet/dispatchBodies";
import { DEFAULT_FLEET_ACK_MINUTES } from "@/model/fleet/fleetCodes";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { OptionRow } from "@/ui/OptionRow";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { handoverDetail } from "./handoverQueries";
import type { FleetHandoverDetail } from "./handoverRecords";
import { ACK_MINUTES, ackError, minutesToAck, readNewAckMinutes } from "./handoverRules";

interface Props {
  /** Of the handover. */
  id: string;
  /** Until when the present recipient has to confirm: the version that is changed. */
  dueAt: string;
  candidates: FleetHandoverDetail["replacementCandidates"];
}

/** Hands the same shift to somebody else. */
export function ReplaceRecipient(props: Props) {
  return <InPlace title="Сменить получателя">{(close) => <ReplaceForm {...props} close={close} />}</InPlace>;
}

function ReplaceForm({ id, dueAt, candidates, close }: Props & { close(): void }) {
  const { text } = useTheme();
  const form = useForm({ recipientId: "", minutes: String(DEFAULT_FLEET_ACK_MINUTES) });
  const chosen = useRule(form, (typed) => typed.recipientId);
  const replace = useChange({
    version: dueAt,
    // The due time comes from the version handed to send, and the current prop only fills in when
    // there is none. The body type leaves previousDueAt out because it is added here.
    send: (body: Omit<FleetHandoverReplaceInput, "previousDueAt">, { version: previousDueAt = dueAt }) =>
      api(at("fleet", "handovers", id, "recipient"), { method: "PUT", body: { ...body, previousDueAt } }),
    taken: ({ recipientId, ackMinutes }) => {
      // The body has the recipient's id but the record is compared by full name, so the id is
      // looked up among the candidates first.
      const name = candidates.find((candidate) => candidate.id === recipientId)?.fullName;
      return becomes(handoverDetail(id), (now) => {
        // The last entry is treated as the newest change. On an empty list it is undefined, and
        // the check below fails before reading its time.
        const change = now.recipientChanges.at(-1);
        // The name alone would not do: the time from the last change to the deadline has to match
        // the minutes asked for as well, so a change to the same person with other minutes isn't
        // mistaken for this one.
        return now.recipient === name && !!change && minutesToAck(change.at, now) === ackMinutes;
      });
    },
    refresh: [["fleet"], ["notifications"]],
    refused: "here",
  });
  return (
    <Form
      of={form}
      body={({ recipientId, minutes }) => {
        const ackMinutes = readNewAckMinutes(minutes);
        // Whoever has just taken over is no candidate any more.
        const isThere = candidates.some((candidate) => candidate.id === recipientId);
        // Null as long as either check fails. The list under lacks repeats both checks to name
        // what is missing, so the two have to be changed together, or the form could refuse to
        // send without saying why.
        return isThere && ackMinutes !== null ? { recipientId, ackMinutes } : null;
      }}
      lacks={({ recipientId, minutes }) => [
        !candidates.some(({ id: one }) => one === recipientId) && "новый получатель",
        readNewAckMinutes(minutes) === null && "минуты на подтверждение",
      ]}
      change={replace}
      save="Передать другому"
      cancel={close}
    >
      <Text style={text.secondary}>Новый получатель</Text>
      <Group gap="sm">
        {candidates.map((candidate) => (
          <OptionRow
            key={candidate.id}
            selected={candidate.id === chosen}
            title={candidate.fullName}
            onPress={() => form.fill({ recipientId: candidate.id })}
          />
        ))}
      </Group>
      <FormField
        of={form}
        name="minutes"
        label="Подтвердить в течение, мин"
        keyboardType="number-pad"
        hint={ACK_MINUTES}
        error={({ minutes }) => ackError(minutes)}
      />
    </Form>
  );
}
