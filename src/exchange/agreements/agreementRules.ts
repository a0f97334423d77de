/*
 * Holds the decisions and wordings of agreements apart from the screens that show them: who may
 * edit, which agreements can take a request, what range a typed number has, and how terms, budgets
 * and deadlines read. These are functions of their arguments and constant tables, with no state,
 * so they can be tested without a screen.
 */
import { can } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import {
  AGREEMENT_DEADLINE_LABELS,
  AGREEMENT_DEADLINE_STATES,
  AGREEMENT_LIMITS,
} from "@/model/exchange/agreements";
import { formatRub } from "@/model/money/roubles";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { Palette } from "@/ui/palettes";
import type { Agreement, AgreementBudget, AgreementDeadlineCheck } from "./agreementRecords";

/** Branches read the fleet's agreements and change nothing about them. */
export const mayEditAgreements = (user: SessionUser | null): boolean =>
  !!user && !user.fleetBranchName && !!can(user.role, "agreement:write", user.companyMode);

/** Those whose contractor can take a request on the platform now. */
export const openForRequests = (all: readonly Agreement[]): Agreement[] =>
  all.filter(({ contractor, isActive, expired }) => contractor && isActive && !expired);

/**
 * The rate is compared with null, so a rate of 0 would still be shown, while the number and the
 * hours are left out when empty or zero.
 */
export const agreementTerms = ({ number, laborRate, responseHours }: Agreement): string =>
  dots(
    number && `№ ${number}`,
    laborRate !== null && `${formatRub(laborRate)}/ч`,
    responseHours && `выезд за ${formatNumber(responseHours)} ч`,
  );

/**
 * Lines that don't apply come out as `false` and keep their place in the array, so a caller that
 * needs only real lines has to filter. A remainder of 0 still gets its line. A negative one
 * changes its sign with its wording: -20 reads "Превышение 20 ₽".
 */
export function agreementBudgetLabels(budget: AgreementBudget): Line[] {
  const { limit, accepted, openCommitted, remaining, openUnpriced } = budget;
  return [
    limit === null ? "Лимит не задан" : `Лимит ${formatRub(limit)}`,
    `Принято ${formatRub(accepted)}`,
    `Согласовано в открытых заявках ${formatRub(openCommitted)}`,
    remaining !== null &&
      (remaining < 0
        ? { text: `Превышение ${formatRub(-remaining)}`, tone: "crit" }
        : `Остаток ${formatRub(remaining)}`),
    openUnpriced !== 0 && `Открытых заявок без суммы: ${openUnpriced}`,
  ];
}

export const BUDGET_LIMITS = { hundredths: true, most: AGREEMENT_LIMITS.MAX_BUDGET };
export const REPAIR_HOURS_LIMITS = { positive: true, whole: true, most: AGREEMENT_LIMITS.MAX_REPAIR_HOURS };

/**
 * States without an entry get no tone, so their lines keep the ordinary look.
 */
const TONES: Partial<Record<AgreementDeadlineCheck["state"], keyof Palette>> = {
  OVERDUE: "crit",
  LATE: "crit",
  SOON: "warn",
};

/**
 * `doneAt` adds its part only once there is such a time; until then the line ends with the state.
 */
export const deadlineLine = ({ kind, dueAt, state, doneAt }: AgreementDeadlineCheck): Line => ({
  text: dots(
    AGREEMENT_DEADLINE_LABELS[kind],
    `до ${formatDateTime(dueAt)}`,
    AGREEMENT_DEADLINE_STATES[state],
    doneAt && `факт ${formatDateTime(doneAt)}`,
  ),
  kind: "secondary",
  tone: TONES[state],
});
