/*
 * Sends a handover of one branch's shift: a picker sets the recipient in the shared form, and the
 * rest of the form shows once a recipient or a note is there. The form's text becomes a request
 * body only when the recipient is still in the list and the minutes parse. That body goes through
 * `useChange`, which posts it, can look it up in the branch's list of handovers, and at the end
 * empties the fields that were sent. The form and the picker's state come from the parent, so what
 * was typed is not held here.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears } from "@/core/taken";
import type { FleetHandoverInput } from "@/model/fleet/dispatchBodies";
import { newUuid } from "@/model/server/ids";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Picker } from "@/ui/Picker";
import { useChange } from "@/ui/useChange";
import type { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import type { AskedBranch } from "../branches";
import { handovers } from "./handoverQueries";
import type { FleetHandoverList } from "./handoverRecords";
import { ackError, minutesToAck, readAckMinutes } from "./handoverRules";

interface Props {
  list: FleetHandoverList;
  /** For which the list was asked. */
  branch: AskedBranch;
  form: FormStore<"recipientId" | "note" | "minutes">;
  pickers: ReturnType<typeof useOneOpen>;
}

/** Hands the shift in a branch over to another dispatcher. */
export function SendHandover({ list, branch, form, pickers }: Props) {
  const { recipients, branchName } = list;
  // Undefined for an id that the list lacks, as for the empty one: the picker then shows its
  // prompt again and no body is built.
  const nameOf = (chosen: string) => recipients.find(({ id }) => id === chosen)?.fullName;
  const recipient = useRule(form, ({ recipientId }) => nameOf(recipientId));
  // The shift is handed over once in many hours: until somebody is chosen, the form takes no room.
  const isBegun = useRule(form, ({ recipientId, note }) => recipientId !== "" || note !== "");
  // One map for as long as the component is mounted, changed in place, since nothing drawn depends
  // on it.
  const [ids] = useState(() => new Map<string, string>());
  const send = useChange({
    send: (body: Omit<FleetHandoverInput, "id">, { key }) => {
      // The same handover sent again keeps its id, by which the server knows it.
      const id = ids.get(key) ?? newUuid();
      // Stored before the request leaves, so that a repeat under the same key finds this id even
      // when the first try failed.
      ids.set(key, id);
      return api(at("fleet", "handovers"), { method: "POST", body: { id, ...body }, idempotencyKey: key });
    },
    // Items of the list hold names and a due time, not the recipient's id or the minutes, so both
    // are worked out before comparing: created at 10:00 and due at 10:30 matches a body with 30.
    // The note is compared trimmed.
    taken: ({ recipientId, note = "", ackMinutes }) =>
      appears(
        "handover",
        handovers(branch),
        ({ items }) => items,
        (item) =>
          item.recipient === nameOf(recipientId) &&
          item.note === note.trim() &&
          minutesToAck(item.createdAt, item) === ackMinutes,
      ),
    refresh: [["fleet"]],
    refused: "here",
    // The minutes stay for the next handover. With the recipient and the note both emptied,
    // `isBegun` turns false and the form folds away.
    done: (_, sent) => {
      // What was entered since is for the next handover.
      const { recipientId, note } = form.get();
      // Each field is compared by itself: a note rewritten while the request ran stays, though the
      // recipient is emptied.
      if (recipientId === sent.recipientId) form.fill({ recipientId: "" });
      if (note === sent.note) form.fill({ note: "" });
    },
  });
  return (
    <>
      <Picker
        of={pickers}
        name="recipient"
        title={recipient ?? "Кому передать смену"}
        options={recipients.map(({ id, fullName }) => ({ value: id, label: fullName }))}
        choose={(recipientId) => form.fill({ recipientId })}
      />
      {isBegun && (
        <Form
          of={form}
          body={({ recipientId, note, minutes }) => {
            // Null or 5 to 240, never 0, so the plain truth test on the next line rejects nothing
            // valid.
            const ackMinutes = readAckMinutes(minutes);
            return nameOf(recipientId) && ackMinutes ? { recipientId, branchName, note, ackMinutes } : null;
          }}
          lacks={({ recipientId, minutes }) => [
            !nameOf(recipientId) && "кому передать смену",
            !readAckMinutes(minutes) && "минуты на подтверждение",
          ]}
          change={send}
          save="Передать смену"
        >
          <FormField of={form} name="note" label="Комментарий к передаче" multiline maxLength={500} />
          <FormField
            of={form}
            name="minutes"
            label="Подтвердить в течение, мин"
            keyboardType="number-pad"
            error={({ minutes }) => ackError(minutes)}
            maxLength={3}
          />
        </Form>
      )}
    </>
  );
}
