/*
 * Sends an engineer's refusal of a proposed visit window, with a reason and, if he likes, another
 * window. The typed texts go through rejectionBody, which gives null while the reason is too short
 * or the other window is incomplete; the change then adds the version and PUTs the body. To tell
 * whether the refusal has been recorded, holdsRejection looks for it among the request's
 * rejections.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { PendingVisitReschedule } from "@/model/fleet/fieldVisits";
import { dateTimeError, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { fieldWorkPath, fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { useVisitVersion } from "../useVisitVersion";
import {
  agreedWindow,
  endError,
  holdsRejection,
  type Rejection,
  rejectionBody,
  rejectionLacks,
} from "./windowRules";

interface Props {
  /** The request's. */
  id: string;
  proposal: PendingVisitReschedule;
  close(): void;
}

/** Why the agreed window can't be moved as proposed, and when it could be. */
export function VisitRejectionForm({ id, proposal, close }: Props) {
  const form = useForm({ reason: "", startsAt: "", endsAt: "" });
  // The version covers what agreedWindow picks: the visit's span, its confirmation and the pending
  // span. Other fields of the record play no part in it.
  const withVersion = useVisitVersion(id, agreedWindow);
  const reject = useChange({
    send: (body: Rejection) =>
      withVersion((previousVersion) =>
        api(fieldWorkPath(id) + at("visit", "reject"), { method: "PUT", body: { ...body, previousVersion } }),
      ),
    // The proposal's proposedAt is compared too, so an earlier refusal of another proposal with
    // the same words doesn't pass for this one.
    taken: (body) => becomes(fleetFieldWork(id), (now) => holdsRejection(now, proposal, body)),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    done: close,
  });
  return (
    <Form
      of={form}
      body={rejectionBody}
      lacks={rejectionLacks}
      change={reject}
      save="Отправить отказ"
      cancel={close}
    >
      <FormField of={form} name="reason" label="Причина отказа" multiline maxLength={500} />
      <DateField
        withTime
        of={form}
        name="startsAt"
        label={`Другой вариант, начало${zoneHint()}`}
        error={({ startsAt }) => dateTimeError(startsAt)}
      />
      <DateField
        withTime
        of={form}
        name="endsAt"
        label={`Другой вариант, конец${zoneHint()}`}
        error={endError}
      />
    </Form>
  );
}
