/*
 * Shows the form that gives a request to an engineer, or moves it to another one, with a planned
 * time. Data runs in one direction: the agreed warranty visit or the request's own time prefills
 * the date, the date as typed decides which suggestions are read, and these feed the choice of
 * engineer. On saving, assignBody turns the typed values and the context into a body, which is
 * posted with the version of the request the form is based on. The form closes after success and
 * after refusals that mean the request has moved on.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { FleetCalendarWarning } from "@/fleet/FleetCalendarWarning";
import { HANDOVER_NOTE_MAX } from "@/model/requests/assignment";
import type { AssignPayload } from "@/model/requests/requestBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { StaffUser } from "@/model/staff/userBodies";
import { dots } from "@/model/text/texts";
import { formatDateTimeInput } from "@/model/time/dateInput";
import { displayTimeZone } from "@/model/time/timeZones";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Lines } from "@/ui/Lines";
import { Spinner } from "@/ui/Spinner";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { warrantyVisit } from "@/warranty/warrantyVisit";
import { requestDetail } from "../queries";
import { codeOf, tellRefusal } from "../steps/refusals";
import { actionDoneMessage } from "../steps/stepRules";
import {
  assignBody,
  isAssigned,
  NOTHING_TYPED,
  plannedText,
  readPlannedAt,
  standingVisit,
  visitLine,
} from "./assignRules";
import { EngineerChoice } from "./EngineerChoice";
import { OverlapHint } from "./OverlapHint";
import { PermitSources } from "./PermitSources";
import { PlannedTime } from "./PlannedTime";
import { assignSuggestions } from "./queries";
import { RequiredPermits } from "./RequiredPermits";
import type { AssignSuggestion } from "./suggestions";

/** Stands for suggestions that could not be read. */
const UNREAD: AssignSuggestion[] = [];

interface Props {
  request: RequestDetail;
  /** Those who may get the request. */
  engineers: StaffUser[];
}

export function AssignForm({ request, engineers }: Props) {
  const { id, number, title, assignedTo, plannedAt, inheritedPermits = [], requiredPermits = [] } = request;
  const { user } = useSession();
  const can = useCan();
  const leave = useLeave();
  const form = useForm(NOTHING_TYPED);
  // True while the required permits are being edited. The form then has no body to send and names
  // the unsaved requirements as lacking, so nobody is assigned against permits that are about to
  // change.
  const [permitsTyped, setPermitsTyped] = useState(false);
  // The same zone formats the prefilled time and reads the typed one back; two different zones
  // would shift a time that nobody touched.
  const timeZone = user?.companyTimeZone ?? displayTimeZone();

  const isUnderWarranty = request.type === "WARRANTY" && !request.source;
  const mayHaveVisit = isUnderWarranty && user?.companyMode === "SERVICE_CENTER";
  const agreed = useQuery({ ...warrantyVisit(id), enabled: mayHaveVisit });
  // An agreed time is not sent back as the user's own. On a bad line only the first try is waited for.
  const awaitsVisit = agreed.isLoading && agreed.failureCount === 0;
  // What was read while the request could have a visit outlives the claim.
  const visit = standingVisit(mayHaveVisit ? agreed.data?.visit : undefined);
  // Known at once where no visit is possible, otherwise only when an answer has been read. After a
  // failed first try the form can be sent, and assignBody then gets an undefined visit.
  const isVisitKnown = !mayHaveVisit || agreed.data !== undefined;
  // The start of an agreed visit goes before the time planned in the request.
  const prefilled = formatDateTimeInput(visit?.startsAt ?? plannedAt, timeZone);
  const context = {
    prefilled,
    timeZone,
    visit: isVisitKnown ? visit : undefined,
    currentId: assignedTo?.id,
  };

  const engineerId = useRule(form, (typed) => typed.engineerId);
  // The typed time, or the prefilled one while nothing is typed. What cannot be read as a time
  // becomes null, and OverlapHint is then not shown.
  const planned = useRule(form, (typed) => readPlannedAt(plannedText(typed, prefilled), timeZone) ?? null);
  const suggestions = useQuery(assignSuggestions(request, planned));
  // Those for the last date stand there while others are first tried for: nobody moves under the finger.
  const [shown, setShown] = useState(suggestions.data);
  const isAwaited = suggestions.isLoading && suggestions.failureCount === 0;
  // While the first try for a new date runs, the previous list stays. After that the data is
  // taken, or UNREAD once a try has failed without any, so the engineers can be chosen even when
  // the suggestions are unavailable.
  const next = isAwaited ? shown : (suggestions.data ?? UNREAD);
  // Setting state while rendering makes React render again at once, and the comparison ends that.
  // It works because UNREAD is one constant array: a new [] on every render would differ from
  // `shown` each time and loop.
  if (next !== shown) setShown(next);

  // `sent` picks the fields that assigning sets. Their order must match the array passed to
  // withVersion below: status, engineer, time.
  const withVersion = useFormVersion(requestDetail(id), (read) => ({
    version: read.updatedAt,
    sent: [read.status, read.assignedTo?.id, read.plannedAt],
  }));
  const assign = useChange({
    // An undefined plannedAt in the body leaves the time as it is, so the request's own is
    // expected back; null is a value in its own right and is expected as null.
    send: (body: AssignPayload) =>
      withVersion(
        (ifMatch) => api<RequestDetail>(at("requests", id, "assign"), { method: "POST", body, ifMatch }),
        ["ASSIGNED", body.engineerId, body.plannedAt === undefined ? plannedAt : body.plannedAt],
      ),
    taken: (body) => becomes(requestDetail(id), (read) => isAssigned(read, body)),
    refresh: [["requests"], ["fleet"], ["warranty-visits"]],
    // After these two codes the form stands on a state of the request that no longer holds, so it
    // closes. Other refusals keep it open with what was typed.
    refused: (failure, title) => {
      void tellRefusal(failure, "Заявка не назначена", title);
      if (["STALE_VERSION", "INVALID_TRANSITION"].includes(codeOf(failure))) leave();
    },
    done: (_, body) => {
      // The engineer is looked up among those offered; if he is not there, the message goes
      // without his name.
      const engineer = engineers.find((one) => one.id === body.engineerId);
      const notified = engineer ? `: ${engineer.fullName} получит уведомление` : "";
      void tell("Готово", actionDoneMessage("ASSIGN", number) + notified);
      leave();
    },
  });

  // A null body keeps the form from being sent, and `lacks` names the reasons. Choosing the
  // engineer who already has the request counts as choosing nobody, and an agreed visit makes the
  // time compulsory. The spinner stands only until the first suggestions arrive or fail; the
  // warning about permits appears only if the request has some.
  return (
    <FormScreen
      of={form}
      body={(typed) => (permitsTyped || awaitsVisit ? null : assignBody(typed, context))}
      lacks={(typed) => [
        permitsTyped && "сохранённые требования",
        (!typed.engineerId || typed.engineerId === assignedTo?.id) &&
          (assignedTo ? "новый инженер" : "инженер"),
        !!visit && !plannedText(typed, prefilled).trim() && "время выезда",
      ]}
      change={assign}
      save={assignedTo ? "Переназначить" : "Назначить"}
      cancel={leave}
    >
      <Lines
        of={[
          { text: number, kind: "mono" },
          { text: title, kind: "heading" },
          assignedTo && { text: `Сейчас: ${assignedTo.fullName}`, kind: "secondary" },
          inheritedPermits.length > 0 && {
            text: dots("По объекту и шаблонам", ...inheritedPermits),
            kind: "secondary",
          },
        ]}
      />
      {!user?.fleetBranchName && can("catalog:write") && <PermitSources request={request} />}
      <RequiredPermits request={request} isEditing={permitsTyped} onEditing={setPermitsTyped} />
      <Lines
        of={[
          requiredPermits.length + inheritedPermits.length > 0 &&
            (suggestions.isError || shown === UNREAD) && {
              text: "Не удалось проверить допуски на выбранную дату.",
              kind: "secondary",
              tone: "warn",
            },
        ]}
      />
      {shown ? (
        <EngineerChoice
          engineers={engineers}
          suggestions={shown}
          currentId={assignedTo?.id}
          chosenId={engineerId}
          choose={(chosen) => form.fill({ engineerId: chosen })}
        />
      ) : (
        <Spinner />
      )}
      {assignedTo && (
        <FormField
          of={form}
          name="note"
          label="С чего продолжить новому инженеру"
          multiline
          maxLength={HANDOVER_NOTE_MAX}
        />
      )}
      <Lines of={[visit && { text: visitLine(visit, timeZone), kind: "secondary" }]} />
      <PlannedTime of={form} prefilled={prefilled} timeZone={timeZone} visit={visit} />
      {engineerId && planned && <OverlapHint requestId={id} engineerId={engineerId} plannedAt={planned} />}
      <FleetCalendarWarning equipmentId={request.equipment.id} plannedAt={planned} requestId={id} />
    </FormScreen>
  );
}
