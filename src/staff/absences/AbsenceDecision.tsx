/*
 * Gives a dispatcher's two answers to an engineer's request for time off. Confirming is sent at
 * once and, where the user may reassign, leads on to the requests of those days. Rejecting first
 * swaps the buttons for a small form with an optional reason. Both changes name the same lists to
 * refresh, and look for their result in the engineer's list.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, vanishes } from "@/core/taken";
import type { Absence } from "@/model/staff/absences";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { ABSENCE_REJECT_REASON_MAX } from "../absenceRules";
import { ABSENCE_CHANGED, absencesOf } from "./absenceQueries";
import { useCanReassign, useOpenAbsenceReassign } from "./useOpenAbsenceReassign";

/**
 * The id addresses the calls, and the user id finds the list in which the result shows.
 */
interface Props {
  absence: Pick<Absence, "id" | "userId">;
}

/** Confirms or rejects an absence that an engineer has asked for. */
export function AbsenceDecision({ absence }: Props) {
  const { id, userId } = absence;
  const openReassign = useOpenAbsenceReassign();
  const canReassign = useCanReassign();
  const [isRejecting, setRejecting] = useState(false);
  const confirm = useChange<void, unknown>({
    send: () => api(at("absences", id, "confirm"), { method: "POST" }),
    // Finding the absence in the list is not enough, since it may still be unconfirmed. Only a set
    // `confirmedAt` shows that the decision was taken.
    taken: () =>
      becomes(absencesOf(userId, false), (all) => all.some((one) => one.id === id && !!one.confirmedAt)),
    // Also after a refusal: a colleague may have decided already.
    refresh: ABSENCE_CHANGED,
    // `void` drops the promise, so the change doesn't wait for the reassignment to open.
    done: () => void (canReassign && openReassign(id)),
  });
  // Until the lists are read again and the requests of these days have opened.
  const isBusy = confirm.busy || confirm.ok;
  // The form takes the place of both buttons, so a confirmation can't be sent while a reason is
  // being typed. Cancelling brings them back.
  if (isRejecting) return <Rejection absence={absence} close={() => setRejecting(false)} />;
  return (
    <SideBySide>
      <PrimaryButton title="Подтвердить" busy={isBusy} onPress={confirm.run} />
      <PrimaryButton secondary title="Отклонить" disabled={isBusy} onPress={() => setRejecting(true)} />
    </SideBySide>
  );
}

function Rejection({ absence: { id, userId }, close }: Props & { close(): void }) {
  const form = useForm({ reason: "" });
  const reject = useChange({
    // The reason is trimmed before it gets here, and one of nothing but spaces goes as null.
    send: (body: { reason: string | null }) => api(at("absences", id, "reject"), { method: "POST", body }),
    // Here the sign of success is the opposite of the confirmation's: the id is no longer in the
    // list.
    taken: () => vanishes(absencesOf(userId, false), (all) => all, id),
    refresh: ABSENCE_CHANGED,
  });
  return (
    <Form
      of={form}
      body={({ reason }) => ({ reason: reason.trim() || null })}
      // It goes with its absence, once the lists are read again.
      change={{ ...reject, busy: reject.busy || reject.ok }}
      save="Отклонить"
      cancel={close}
    >
      <FormField
        of={form}
        name="reason"
        label="Причина — необязательно, придёт инженеру"
        placeholder="Пик сезона, нужен на ТО"
        multiline
        maxLength={ABSENCE_REJECT_REASON_MAX}
      />
    </Form>
  );
}
