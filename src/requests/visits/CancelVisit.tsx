/*
 * Lets the user cancel one follow-up visit by giving a reason. The typed reason and the visit's
 * revision go out in one PATCH; then the visit and fleet calendar queries are refreshed and the
 * form closes. The button works only once the reason is long enough and a revision is known, and
 * the reason is trimmed just before it is sent.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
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

interface Props {
  visit: FollowUpVisit;
  listOf: string | undefined;
  close(): void;
}

export function CancelVisit({ visit, listOf, close }: Props) {
  const form = useForm({ reason: "" });
  // Held from the first render, so a refetch while the user types does not swap in a newer
  // revision than the one he opened the form on. Without an edit it stays undefined and the button
  // stays disabled.
  const [revision] = useState(visit.edit?.revision);
  const ready = useRule(form, ({ reason }) => revision !== undefined && !tooShort(reason));
  const cancel = useChange<string, unknown>({
    send: (reason) =>
      api(at("requests", visit.requestId, "follow-up-visits", visit.id), {
        method: "PATCH",
        body: { action: "CANCEL", revision, reason },
      }),
    taken: () => visitBecomes(listOf, visit, (now) => !now || !!now.cancelledAt),
    refresh: [VISITS, ["fleet", "calendar"]],
    refused: "here",
    done: close,
  });
  return (
    <>
      <FormField of={form} name="reason" label="Причина отмены выезда" maxLength={500} />
      <Missing of={form} names={({ reason }) => [tooShort(reason, 3, "причина отмены")]} />
      <Failure of={[cancel]} />
      <PrimaryButton
        title="Подтвердить отмену выезда"
        busy={cancel.busy}
        disabled={!ready}
        onPress={() => cancel.run(form.get().reason.trim())}
      />
      <PrimaryButton secondary title="Назад" onPress={close} />
    </>
  );
}
