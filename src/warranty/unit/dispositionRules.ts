/*
 * Keeps the rules for a unit whose examination is published: which steps each side may take, which
 * lines describe the state, and how typed input becomes a step. The functions hold no state and
 * work from their arguments. Components pick their controls by the rights and use the step
 * builders as form bodies, where null means that the input cannot be sent.
 */
import { dots } from "@/model/text/texts";
import { isoDayError } from "@/model/time/dateInput";
import { formatDate } from "@/model/time/dates";
import { SHIPMENT_DISPOSITION_LABELS, type ShipmentDisposition } from "@/model/warranty/claimCodes";
import type { ReturnProgress, ShipmentInspection } from "@/model/warranty/claimRecords";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import { shipmentReturnText } from "../unitRules";
import { SAID_MIN, type UnitStep } from "./unitSteps";

/**
 * Undefined as long as nothing has been decided, which the functions below accept.
 */
export type Disposition = ShipmentInspection["disposition"];

/** What the user can do about a unit whose examination is published. */
export function dispositionRights(
  value: Disposition,
  progress: ReturnProgress | null,
  { incoming, writable }: { incoming: boolean; writable: boolean },
) {
  // Present once the return has been shipped; from then on the decision can no longer be changed.
  const returned = value?.returned;
  const issue = returned?.issue;
  // True only on the service side, between dispatch and receipt. Without an issue both confirm and
  // dispute are open; an unanswered issue closes both, and an answer reopens confirm alone.
  const awaits = !incoming && writable && !!returned && !returned.receivedAt;
  return {
    /** A disposal is final; a unit that was kept can still go back. */
    decide: incoming && writable && !returned && value?.decision !== "DISPOSE",
    remind:
      writable && !!progress && !progress.reminded && progress.stage === (incoming ? "RECEIVE" : "SHIP"),
    answer: incoming && writable && !!issue && !issue.answer,
    confirm: awaits && (!issue || !!issue.answer),
    dispute: awaits && !issue,
  };
}

/** What was decided, and how far the way back is. */
export function dispositionLines(value: Disposition, progress: ReturnProgress | null): Line[] {
  // On receipt, the date of receipt replaces the date of dispatch in the last line, while carrier
  // and track number stay. Entries that do not apply remain as falsy values in the list.
  const returned = value?.returned;
  return [
    "Судьба снятого узла",
    progress && { text: shipmentReturnText(progress), tone: progress.overdue ? "crit" : undefined },
    value && {
      text: dots(SHIPMENT_DISPOSITION_LABELS[value.decision], formatDate(value.at), value.text),
      kind: "caption",
    },
    returned && {
      text: dots(
        returned.receivedAt
          ? `Получен ${formatDate(returned.receivedAt)}`
          : `Возврат отправлен ${formatDate(returned.shippedAt)}`,
        returned.carrier,
        returned.trackNumber,
      ),
      kind: "caption",
    },
  ];
}

/** A decision that differs from the one that stands. */
export function decisionStep(
  { decision, text, sendBy }: Typed<"decision" | "text" | "sendBy">,
  saved: Disposition,
): UnitStep | null {
  // With nothing saved, any choice counts as new. A text of " узел " is refused: without the
  // blanks it has four characters, one below SAID_MIN.
  if (decision === saved?.decision || tooShort(text, SAID_MIN)) return null;
  const isReturn = decision === "RETURN";
  // Checked for a return only, so a malformed day cannot hold back the other decisions.
  if (isReturn && isoDayError(sendBy)) return null;
  // Spreading false or an empty string adds no key, so sendBy is left out instead of being sent
  // blank.
  return {
    action: "DISPOSITION",
    decision: decision as ShipmentDisposition,
    text,
    ...(isReturn && sendBy.trim() && { sendBy: sendBy.trim() }),
  };
}

export function returnStep({
  carrier,
  trackNumber,
  receiveBy,
}: Typed<"carrier" | "trackNumber" | "receiveBy">): UnitStep | null {
  // Carrier and track number are required, so a track number of "4" gives null. The day may stay
  // empty, and its key is then dropped as in decisionStep.
  if (tooShort(carrier, 2) || tooShort(trackNumber, 2) || isoDayError(receiveBy)) return null;
  return {
    action: "RETURN_SHIP",
    carrier,
    trackNumber,
    ...(receiveBy.trim() && { receiveBy: receiveBy.trim() }),
  };
}
