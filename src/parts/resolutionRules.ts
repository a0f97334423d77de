/*
 * Works out what buyer and seller may do about a discrepancy, describes its state, and turns typed
 * forms into request bodies. The flags follow the record: no resolution allows a claim, an
 * undecided one an answer, and a promise a report, a reminder or a confirmation. A body builder
 * that returns null means the form can't be sent yet.
 */
import type {
  SupplierDecisionInput,
  SupplierPromiseAction,
  SupplierResolutionInput,
} from "@/model/parts/quoteBodies";
import {
  SUPPLIER_PROMISE_LABELS,
  SUPPLIER_RESOLUTION_LABELS,
  type SupplierResolutionChoice,
  type SupplierResolutionOutcome,
} from "@/model/parts/quoteCodes";
import type { DiscrepancyResolution } from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";
import { parseDateInput } from "@/model/time/dateInput";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

type Resolution = DiscrepancyResolution | null | undefined;

/** What the viewer may do about a discrepancy now. */
export function resolutionSteps(
  resolution: Resolution,
  { seller, editable }: { seller: boolean; editable: boolean },
) {
  // The buyer acts for a supplier who is not on the platform.
  const isSupplier = editable && (seller || !!resolution?.external);
  // With no resolution the fields are all undefined, so the flags that depend on a promise turn
  // false without checks of their own.
  const { promiseStatus, decidedAt, fulfilledAt, canRemind } = resolution ?? {};
  // `editable` is part of every flag, directly or through `isSupplier`, so a viewer without it
  // gets no steps. For an external supplier the buyer passes `isSupplier` too, and can then both
  // report and remind.
  return {
    mayClaim: editable && !seller && !resolution,
    mayDecide: isSupplier && !!resolution && !decidedAt,
    mayReport: isSupplier && !!promiseStatus && !fulfilledAt,
    mayConfirm: editable && !seller && promiseStatus === "VERIFY",
    mayRemind: editable && !!promiseStatus && !!canRemind,
  };
}

export function resolutionLines(resolution: DiscrepancyResolution): Line[] {
  const { requested, note, outcome, promiseOn, response, decidedAt } = resolution;
  // Both fields are needed: the date marks the decision, and the outcome is the key for its label.
  const isDecided = decidedAt && outcome;
  return [
    dots("Обращение к поставщику", SUPPLIER_RESOLUTION_LABELS[requested]),
    !!note && { text: note, kind: "caption" },
    dots(
      isDecided ? dots("Решение", SUPPLIER_RESOLUTION_LABELS[outcome]) : "Ожидаем ответ поставщика",
      promiseOn && `до ${formatIsoDate(promiseOn)}`,
    ),
    response,
  ];
}

export function promiseLines({ promiseStatus, fulfillmentNote, remindedOn }: DiscrepancyResolution): Line[] {
  // Without a promise status nothing is shown, not even a fulfilment note or reminder date that
  // happens to be set.
  if (!promiseStatus) return [];
  return [
    {
      text: SUPPLIER_PROMISE_LABELS[promiseStatus],
      tone: promiseStatus === "OVERDUE" ? "warn" : undefined,
    },
    fulfillmentNote,
    remindedOn && `Напомнили ${formatIsoDate(remindedOn)}`,
  ];
}

/** The supplier's answer as typed; nothing while it can't be sent. */
export function decisionBody({
  outcome,
  promiseOn: typedDay,
  response,
}: Typed<"outcome" | "promiseOn" | "response">): SupplierDecisionInput | null {
  // A refusal needs a reason that isn't just spaces but no date. The typed day is ignored here, so
  // an invalid one doesn't block the refusal. The response is sent as typed, not trimmed.
  if (outcome === "DECLINED") return response.trim() ? { outcome, promiseOn: null, response } : null;
  // Any other outcome needs a real day: "10.03.2027" becomes "2027-03-10", while "31.02.2027"
  // gives null and with it no body.
  const promiseOn = parseDateInput(typedDay);
  return promiseOn ? { outcome: outcome as SupplierResolutionOutcome, promiseOn, response } : null;
}

/**
 * The cast checks nothing at run time, so `requested` must already hold a valid choice when this
 * is called.
 */
export const claimBody = ({ requested, note }: Typed<"requested" | "note">): SupplierResolutionInput => ({
  requested: requested as SupplierResolutionChoice,
  note,
});

export const reportBody = ({ note }: Typed<"note">): SupplierPromiseAction | null =>
  tooShort(note) ? null : { action: "REPORT", note };
