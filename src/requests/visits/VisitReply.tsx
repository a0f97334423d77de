/*
 * Lets the engineer confirm a visit or report an obstacle with a reason. Confirming is sent at
 * once; an obstacle first switches to a small form, whose text must be long enough. Both answers
 * go through the same change, so they share one busy state and one failure message, which stands
 * below either view.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept } from "@/core/taken";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { VISITS, visitBecomes } from "./visitQueries";

/** Where the engineer says whether he will come. */
export function VisitReply({ visit, listOf }: { visit: FollowUpVisit; listOf: string | undefined }) {
  // Read from the visit on each render, so after a refetch the next answer carries the new
  // replyRevision.
  const { requestId, id, replyRevision: revision } = visit;
  // Created outside the branch that shows the field, so a typed reason is still there when the
  // user goes back and opens the obstacle form again.
  const form = useForm({ reason: "" });
  const [blocked, setBlocked] = useState(false);
  const ready = useRule(form, ({ reason }) => !tooShort(reason));
  // The union ties the reason to BLOCKED: a confirmation cannot carry one, and an obstacle cannot
  // go without it.
  const reply = useChange<{ action: "CONFIRMED" } | { action: "BLOCKED"; reason: string }, unknown>({
    send: (answer) =>
      api(at("requests", requestId, "follow-up-visits", id, "reply"), {
        method: "PUT",
        body: { ...answer, revision },
      }),
    // Compares the visit's reply with the answer alone; the revision is added only in the request
    // body and takes no part in this.
    taken: (answer) => visitBecomes(listOf, visit, (now) => hasKept(now?.reply, answer)),
    refresh: [VISITS],
    refused: "here",
    // Returns to the two buttons after an obstacle was sent. After a confirmation the value is
    // already false and nothing changes.
    done: () => setBlocked(false),
  });
  return (
    <>
      {blocked ? (
        <>
          <FormField of={form} name="reason" label="Что мешает выехать" multiline maxLength={500} />
          <Missing of={form} names={({ reason }) => [tooShort(reason, 3, "что мешает выехать")]} />
          <PrimaryButton
            title="Сообщить диспетчеру"
            busy={reply.busy}
            disabled={!ready}
            onPress={() => reply.run({ action: "BLOCKED", reason: form.get().reason.trim() })}
          />
          <PrimaryButton secondary title="Назад" onPress={() => setBlocked(false)} />
        </>
      ) : (
        <>
          <PrimaryButton
            title="Подтвердить выезд"
            busy={reply.busy}
            onPress={() => reply.run({ action: "CONFIRMED" })}
          />
          <PrimaryButton
            secondary
            title="Есть препятствие"
            disabled={reply.busy}
            onPress={() => setBlocked(true)}
          />
        </>
      )}
      <Failure of={[reply]} />
    </>
  );
}
