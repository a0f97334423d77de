/*
 * Holds the rules for stock lots that the components share: what can be decided on a quarantined
 * lot and how much of it, which bodies can be sent, and which lines are shown. Quantities rest on
 * `remainingInQuarantine` and `inRepair`, from which `largestQuantity` and then `openDecisions`
 * follow. The body builders return null for input that can't be sent, and `isChangedSo` compares a
 * lot before and after a change with the body sent.
 */
import { hasKept } from "@/core/taken";
import { round2 } from "@/model/money/rounding";
import type { StockLotBlockInput } from "@/model/parts/lotBodies";
import {
  QUARANTINE_ACTIONS,
  QUARANTINE_NEXT_STEPS,
  QUARANTINE_STATUS_LABELS,
  QUARANTINE_STEPS,
  type QuarantineAction,
} from "@/model/parts/quarantine";
import type { QuarantineQueue, StockLot } from "@/model/parts/stockLots";
import { requestPath } from "@/model/requests/requestLinks";
import { type CodeOf, codes } from "@/model/text/codes";
import { parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

const tasks = codes({
  overdue: { title: "Просроченные обязательства поставщиков", none: "Просроченных обязательств нет" },
  escalated: { title: "Передано руководителю", none: "Нет переданных обязательств" },
  review: { title: "Поручения на проверке", none: "Поручений нет" },
  rework: { title: "Мои поручения на доработке", none: "Поручений нет" },
});
/** What of suppliers' obligations waits for somebody. */
export const LOT_TASKS = tasks.labels;
export type LotTask = CodeOf<typeof tasks.codes>;

/**
 * Recorded progress wins, even when it is 0; without it the balances are added up. Rounding
 * removes binary residue: 0.1 + 0.2 would otherwise give 0.30000000000000004.
 */
const remainingInQuarantine = ({ quarantineProgress, balances }: StockLot): number =>
  quarantineProgress?.remaining ?? round2(balances.reduce((sum, { quantity }) => sum + quantity, 0));

/**
 * Without recorded progress a SEND_REPAIR decision is taken to cover the whole remainder, and any
 * other decision none of it.
 */
export function inRepair(lot: StockLot): number {
  if (lot.quarantineProgress) return lot.quarantineProgress.inRepair;
  return lot.quarantine?.action === "SEND_REPAIR" ? remainingInQuarantine(lot) : 0;
}

/** How much of the lot such a decision can be about. */
export function largestQuantity(action: QuarantineAction, lot: StockLot): number {
  if (action === "RESTORE") return inRepair(lot);
  const remaining = remainingInQuarantine(lot);
  // What is already in repair can't be sent there again: 5 remaining with 2 in repair leaves 3.
  // Returning or writing off may take all 5, parts in repair included.
  return action === "SEND_REPAIR" ? round2(remaining - inRepair(lot)) : remaining;
}

/**
 * Null means in quarantine with no decision yet, so a check for truthiness would lose those lots.
 */
const isInQuarantine = ({ quarantine }: StockLot) => quarantine !== undefined;

export function openDecisions(lot: StockLot): QuarantineAction[] {
  // Recorded progress can show a remainder while no warehouse holds the lot, so empty balances are
  // ruled out separately.
  if (!isInQuarantine(lot) || !lot.blockedAt || lot.balances.length === 0) return [];
  return QUARANTINE_ACTIONS.filter((action) => largestQuantity(action, lot) > 0);
}

/** Nothing while the decision can't be sent. */
export function decisionBody(
  action: QuarantineAction,
  most: number,
  { quantity: typed, reason }: Typed<"quantity" | "reason">,
): StockLotBlockInput | null {
  // Text that can't be read becomes 0 and fails the check below, just as a typed 0 does. With
  // `most` at 2.5, "2,5" passes and "2.6" gives null.
  const quantity = parseDecimal(typed) ?? 0;
  return !tooShort(reason) && quantity > 0 && quantity <= most ? { action, reason, quantity } : null;
}

/** Whether a change shows in the lot, which was `before` at the press. */
export function isChangedSo(now: StockLot, before: StockLot, body: StockLotBlockInput): boolean {
  if (body.action === "UNBLOCK") return !now.blockedAt;
  // The reason is sent as typed but compared trimmed, and it must match: a block for another
  // reason isn't this change.
  if (body.action === "BLOCK") return !!now.blockedAt && now.blockReason === body.reason.trim();
  if (body.action === "PLAN") {
    // The task has no `action` of its own, so only the remaining fields are compared with it.
    const { action: _, ...plan } = body;
    return hasKept(now.quarantineTask, plan);
  }
  const { action, quantity } = body;
  const reason = body.reason.trim();
  const decisions = ({ quarantineProgress }: StockLot) =>
    (quarantineProgress?.events ?? []).filter(
      (event) => event.action === action && event.quantity === quantity && event.reason === reason,
    ).length;
  // An equal decision may have been made earlier, so finding one isn't enough. With one such event
  // before and two now, 2 > 1 shows that this one was added.
  return decisions(now) > decisions(before);
}

/**
 * Without an action the lot is in quarantine but undecided, and gets the general label.
 */
const status = (action: QuarantineAction | undefined) =>
  action ? QUARANTINE_STATUS_LABELS[action] : "Карантин возврата";

/** What is known of the lot itself and of its quarantine. */
export function lotLines(lot: StockLot): Line[] {
  const { part, code, blockedAt, blockReason, quarantine, quarantineProgress } = lot;
  const remaining = remainingInQuarantine(lot);
  const count = (quantity: number) => `${formatNumber(quantity)} ${part.unit}`;
  // Conditions that fail leave false in the list, which `Line` allows; the recorded events follow
  // the summary in their own order.
  return [
    { text: dots(part.article, part.name, code), kind: "heading" },
    !!blockedAt && { text: dots("Выдача заблокирована", blockReason), tone: "warn" },
    isInQuarantine(lot) && dots(status(quarantine?.action), quarantine?.reason),
    isInQuarantine(lot) &&
      remaining > 0 &&
      dots(`Осталось в карантине · ${count(remaining)}`, `На восстановлении ${formatNumber(inRepair(lot))}`),
    ...(quarantineProgress?.events ?? []).map(
      ({ action, quantity, reason }): Line => ({
        text: dots(status(action), count(quantity), reason),
        kind: "secondary",
      }),
    ),
  ];
}

/** Where the parts of the lot are. */
export function placeLines({ part, balances, installations }: StockLot): Line[] {
  const count = (quantity: number) => `${formatNumber(quantity)} ${part.unit}`;
  return [
    ...balances.map(({ warehouseName, quantity }) => dots(warehouseName, count(quantity))),
    balances.length === 0 && "Остатков на складах нет",
    ...installations.map(
      ({ equipmentLabel, requestNumber, requestId, quantity }): Line => ({
        text: dots(equipmentLabel, requestNumber, count(quantity)),
        to: requestPath(requestId),
      }),
    ),
  ];
}

type Owners = QuarantineQueue["owners"];
type Task = NonNullable<StockLot["quarantineTask"]>;

export function taskLines({ step, dueOn, overdue, ownerId, requestId }: Task, owners: Owners): Line[] {
  // Undefined both when nobody is assigned and when the assigned person isn't in `owners`; the
  // fallback below looks at `ownerId` to tell the two apart.
  const owner = owners.find(({ id }) => id === ownerId)?.fullName;
  const due = dueOn ? `до ${formatDateInput(dueOn)}` : "без срока";
  return [
    {
      text: dots(QUARANTINE_NEXT_STEPS[step], due, overdue && "просрочено"),
      ...(overdue && { tone: "crit" }),
    },
    owner ?? (ownerId ? "Ответственного нужно заменить" : "Ответственный не назначен"),
    !!requestId && { text: "Исходный осмотр", to: requestPath(requestId) },
  ];
}

/**
 * Keeps the owner only if he can still be chosen, so that an id without an option never sits
 * unseen in the form.
 */
export const planTexts = ({ ownerId, dueOn, step }: Task, owners: Owners) => ({
  ownerId: owners.some(({ id }) => id === ownerId) ? (ownerId ?? "") : "",
  dueOn: dueOn ? formatDateInput(dueOn) : "",
  step: step as string,
});

/**
 * A new inspection makes sense only with something in repair, so REINSPECT is left out at 0.
 */
export const nextSteps = (lot: StockLot) =>
  QUARANTINE_STEPS.filter((step) => step !== "REINSPECT" || inRepair(lot) > 0).map((value) => ({
    value,
    label: QUARANTINE_NEXT_STEPS[value],
  }));

/**
 * An unreadable date gives no `dueOn`, and so no body, just like a missing owner.
 */
export function planBody(typed: Typed<"ownerId" | "dueOn" | "step">): StockLotBlockInput | null {
  const dueOn = parseDateInput(typed.dueOn);
  return typed.ownerId && dueOn
    ? { action: "PLAN", ownerId: typed.ownerId, dueOn, step: typed.step as Task["step"] }
    : null;
}
