/*
 * Holds the rules of a supplier's settlement as pure functions: its wording, the steps open now,
 * and the way from a form to the fields sent. settlementSteps offers an action, settlementTexts
 * fills its form, settlementLacks names what is still missing and settlementFields builds the
 * request or gives null. The last two judge the same texts separately, so a change to what an
 * action requires has to be made in both.
 */
import type {
  SupplierReturnSettlement,
  SupplierReturnShipment,
  SupplierSettlementInstallment,
} from "@/model/parts/supplierReturns";
import { SUPPLIER_SETTLEMENT_LABELS, supplierSettlementAmountLabel } from "@/model/parts/supplierSettlements";
import { readNumber, withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import { quantityError } from "../quantityError";

/** What the supplier has decided, and how far he has kept to it. */
export function settlementLines(settlement: SupplierReturnSettlement): Line[] {
  const { outcome, dueOn, completedOn, note, overdue, ownerName } = settlement;
  return [
    dots(
      SUPPLIER_SETTLEMENT_LABELS[outcome],
      dueOn && `обещано до ${formatDateInput(dueOn)}`,
      completedOn && `исполнено ${formatDateInput(completedOn)}`,
    ),
    note,
    overdue && { text: "Срок исполнения просрочен", tone: "crit" },
    !!ownerName && dots("Ответственный", ownerName),
  ];
}

/**
 * Reads the missed day from the escalation itself, so the line doesn't change when the settlement
 * gets a new dueOn.
 */
export const escalationLine = ({
  reason,
  missedDueOn,
}: NonNullable<SupplierReturnSettlement["escalation"]>) =>
  dots("Передано руководителю", reason, `срок ${formatDateInput(missedDueOn)}`);

/** The moves of the promised day, all of them for the manager who has to judge them, and what came of the promise. */
export function progressLines(settlement: SupplierReturnSettlement): Line[] {
  // Relies on changes being listed oldest first: slice(-1) keeps the latest move, and gives
  // nothing for an empty list.
  const { outcome, changes = [], escalation, promised, received, remaining, overdue } = settlement;
  // A sum that is not there counts as 0, so a promise of 2 with nothing received yet still reads
  // as 2 promised and 0 received.
  const amount = (value = 0) => supplierSettlementAmountLabel(outcome, value);
  return [
    ...(escalation ? changes : changes.slice(-1)).map(({ from, to, reason }) =>
      dots(`Срок перенесён с ${formatDateInput(from)} на ${formatDateInput(to)}`, reason),
    ),
    promised !== undefined &&
      dots(
        "Обещано",
        amount(promised),
        "Получено",
        amount(received),
        overdue ? "Просроченный остаток" : "Остаток",
        amount(remaining),
      ),
  ];
}

export const installmentLine = (
  outcome: SupplierReturnSettlement["outcome"],
  { completedOn, amount, note }: SupplierSettlementInstallment,
) => dots(formatDateInput(completedOn), supplierSettlementAmountLabel(outcome, amount), note);

export type SettlementAction = "PLAN" | "ESCALATE" | "RESCHEDULE" | "COMPLETE" | "INSTALLMENT";

/** What can be recorded now. */
export function settlementSteps(
  settlement: SupplierReturnSettlement | undefined,
): { action: SettlementAction; title: string }[] {
  if (!settlement) return [{ action: "PLAN", title: "Записать решение поставщика" }];
  const { completedOn, outcome, canEscalate, dueOn, promised } = settlement;
  // A settlement that is fulfilled or refused is closed, and not even its plan can be changed
  // here.
  if (completedOn || outcome === "REFUSED") return [];
  // The last entry is one or the other. With a promised amount, say 1500, receipts are recorded
  // one by one; without one, the fulfilment is confirmed in a single step. The check is for
  // undefined, so a promised 0 would still count as a promise.
  const steps: ({ action: SettlementAction; title: string } | false)[] = [
    { action: "PLAN", title: "Уточнить решение поставщика" },
    canEscalate === true && { action: "ESCALATE", title: "Передать руководителю" },
    !!dueOn && { action: "RESCHEDULE", title: "Перенести срок" },
    promised === undefined
      ? { action: "COMPLETE", title: "Подтвердить исполнение" }
      : { action: "INSTALLMENT", title: "Записать получение" },
  ];
  // Comparing with false also narrows the type, which the declared return type needs.
  return steps.filter((step) => step !== false);
}

export type SettlementTexts = Typed<"outcome" | "dueOn" | "amount" | "text">;

/** What the form of such a step begins with. */
export function settlementTexts(
  action: SettlementAction,
  { settlement }: SupplierReturnShipment,
): SettlementTexts {
  const plans = action === "PLAN";
  // The promised day is offered for editing where it is the thing being changed. COMPLETE and
  // INSTALLMENT use the same field for the day on which something came, so they start blank.
  const day = (plans || action === "RESCHEDULE") && settlement?.dueOn;
  return {
    outcome: settlement?.outcome ?? "REPLACEMENT",
    dueOn: day ? formatDateInput(day) : "",
    amount: plans && settlement?.promised !== undefined ? withComma(settlement.promised) : "",
    text: "",
  };
}

/** A promised sum or quantity as it is sent; nothing while it can't be. */
function amountFrom(typed: string): string | null {
  // Allows one to ten digits and up to two decimals. "1500,5" comes back as "1500,5" and "7 900"
  // as "7900"; "0" fits the pattern, but is falsy as a number and gives null.
  const amount = readNumber(typed, { form: /^\d{1,10}(\.\d{1,2})?$/ });
  return amount ? withComma(amount) : null;
}

/**
 * A blank amount is no error here, since settlementLacks already names it as missing. For one like
 * "1.234" the message of quantityError comes first, and the one about decimals is the fallback.
 */
export const amountError = ({ amount }: Pick<SettlementTexts, "amount">): string | undefined =>
  amount.trim() && !amountFrom(amount)
    ? (quantityError(amount) ?? "До двух знаков после запятой")
    : undefined;

/** What stands between the form of such a step and its button. */
export function settlementLacks(
  action: SettlementAction,
  { outcome, dueOn, amount, text }: SettlementTexts,
  settlement: SupplierReturnSettlement | undefined,
  hasFile: boolean,
): (string | false)[] {
  const plans = action === "PLAN";
  // Goes by the recorded outcome, not the typed one: an installment needs a paper whatever the
  // outcome, a completion just for a refund.
  const proves = action === "INSTALLMENT" || (action === "COMPLETE" && settlement?.outcome === "REFUND");
  // A refusal promises neither a day nor an amount, so nothing can be lacking.
  if (plans && outcome === "REFUSED") return [];
  // Blank fields are what counts here; a day or an amount that is filled in but unreadable is
  // caught by settlementFields.
  return [
    action !== "ESCALATE" && !dueOn.trim() && (proves || action === "COMPLETE" ? "дата" : "срок"),
    (plans || action === "INSTALLMENT") && !amount.trim() && (outcome === "REFUND" ? "сумма" : "количество"),
    !plans && tooShort(text, 3, proves || action === "COMPLETE" ? "результат" : "причина"),
    proves && !hasFile && "документ",
  ];
}

/** The fields to send; nothing while they can't be sent. */
export function settlementFields(
  action: SettlementAction,
  typed: SettlementTexts,
  settlement: SupplierReturnSettlement | undefined,
  hasFile: boolean,
): Record<string, string> | null {
  const { outcome, text } = typed;
  const amount = amountFrom(typed.amount);
  // One field with two meanings: the promised day for PLAN and RESCHEDULE, the day of fulfilment
  // for COMPLETE and INSTALLMENT.
  const day = parseDateInput(typed.dueOn);
  if (action === "PLAN") {
    // Comes before the check of day and amount, so that leftovers in those fields neither block a
    // refusal nor go out with it.
    if (outcome === "REFUSED") return { action, outcome };
    return day && amount ? { action, outcome, dueOn: day, promised: amount } : null;
  }
  if (tooShort(text)) return null;
  // Has to precede the check of the day, as an escalation carries a reason and no date.
  if (action === "ESCALATE") return { action, reason: text };
  if (!day) return null;
  if (action === "RESCHEDULE") return { action, dueOn: day, reason: text };
  const done = { action, completedOn: day, note: text };
  // Money and parts that came in are proved by a paper.
  if (action === "COMPLETE") return hasFile || settlement?.outcome !== "REFUND" ? done : null;
  // The paper itself is not among these fields; hasFile just tells whether there is one. An
  // installment needs its amount as well.
  return hasFile && amount ? { ...done, amount } : null;
}
