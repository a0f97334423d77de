import { canReadRepairCosts } from "@/finance/repairCosts";
import { can, type Permission } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { readNumber } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { parseDateInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import type { Estimate, EstimateRefresh, StoredEstimateLine } from "../estimateRecords";
import {
  canApproveEstimate,
  ESTIMATE_STATUS_LABELS,
  type EstimateStatus,
  estimateAgreementBudgetLabel,
  estimateChangeLines,
  estimateLineBreakdown,
  estimateVersionDiff,
} from "../estimateRules";

type Deal = Pick<RequestDetail, "status" | "contractor" | "agreement" | "assignedTo" | "source">;

/** What the user has to do with a request's estimates; nothing where there are none to be. */
export function estimateAccess(
  request: Deal,
  { role, companyMode }: Pick<SessionUser, "role" | "companyMode">,
) {
  const { status, contractor, agreement, assignedTo, source } = request;
  const may = (permission: Permission) => can(role, permission, companyMode);
  const isContractor = !!source?.estimateExpected;
  /** The contractor works outside the platform, so the customer enters his estimates. */
  const isOutside = !!agreement?.external && !assignedTo;
  const isCustomer = companyMode === "FLEET_OWNER" && (!!contractor || isOutside);
  if (!isContractor && !isCustomer) return null;
  const isFinished = status === "COMPLETED_BY_ENGINEER" || status === "CLOSED" || status === "CANCELLED";
  const composes = isContractor ? may("estimate:write") : isOutside && may("estimate:approve");
  return {
    isContractor,
    isOutside,
    isFinished,
    mayCompose: composes && !isFinished,
    /** Sees what an estimate leaves of its revenue. */
    mayPlan: isContractor && !isFinished && canReadRepairCosts(role, companyMode),
    mayDecide: !isContractor && may("estimate:approve"),
    role,
  };
}
export type EstimateAccess = NonNullable<ReturnType<typeof estimateAccess>>;

/** The button that opens the form of a new one. */
export function newEstimateTitle(access: EstimateAccess, estimates: readonly Estimate[]): string | null {
  const { mayCompose, mayPlan, isOutside, isContractor } = access;
  if (!mayCompose && !mayPlan) return null;
  if (estimates.some(({ status }) => status === "SENT")) return "Новая смета вместо отправленной";
  if (isOutside && !isContractor) return "Внести смету";
  return mayCompose ? "Составить смету" : "Рассчитать плановую маржу";
}

const TONES = {
  SENT: "warn",
  APPROVED: "safe",
  REJECTED: "crit",
  REVISED: "smoke",
} as const satisfies Record<EstimateStatus, string>;

const optionTerms = ({ leadDays, warrantyMonths }: NonNullable<Estimate["option"]>) =>
  `${leadDays} дн. · гарантия ${warrantyMonths} мес.`;

export function headLines({ total, status, expired, contractor, createdAt, option }: Estimate): Line[] {
  const state = expired ? "Срок действия истёк" : ESTIMATE_STATUS_LABELS[status];
  return [
    { text: formatRub(total), kind: "heading" },
    {
      text: dots(state, contractor?.name ?? "внешний подрядчик", formatDateTime(createdAt)),
      kind: "caption",
      tone: TONES[status],
    },
    option && dots(option.name, optionTerms(option)),
  ];
}

export function termLines(estimate: Estimate): Line[] {
  const { validUntil, option, refreshRequestedAt, refreshRequestNote } = estimate;
  return [
    validUntil && `Смета действует до ${formatIsoDate(validUntil)}`,
    refreshRequestedAt && {
      text: dots(
        option ? "Запрошена правка варианта" : "Запрошена новая смета",
        formatDateTime(refreshRequestedAt),
        refreshRequestNote,
      ),
      tone: "warn",
    },
  ];
}

/** What the customer wrote to one line. */
export const lineNotes = ({ refreshLineNotes }: Pick<Estimate, "refreshLineNotes">, index: number) =>
  (refreshLineNotes ?? [])
    .filter(({ lineIndex }) => lineIndex === index)
    .map(({ note }) => ({ text: `Замечание: ${note}`, kind: "caption" as const }));

export function workLines(estimate: Pick<Estimate, "lines" | "refreshLineNotes">): Line[] {
  return estimate.lines.flatMap((line, index) => {
    const amount = line.kind === "WORK" ? `${line.hours} ч` : `${line.quantity} ${line.unit}`;
    return [`${line.name} — ${amount}, ${formatRub(line.total)}`, ...lineNotes(estimate, index)];
  });
}

export function endLines({ comment, status, rejectReason, agreementBudget }: Estimate): Line[] {
  return [
    comment,
    status === "REJECTED" && !!rejectReason && { text: `Причина: ${rejectReason}`, tone: "crit" },
    agreementBudget && {
      text: estimateAgreementBudgetLabel(agreementBudget),
      tone: agreementBudget.remainingAfter < 0 ? "warn" : undefined,
    },
  ];
}

/** What a version changes in the one before it. */
export function changeLines(previous: Estimate, next: Estimate): Line[] {
  const diff = estimateVersionDiff(previous, next);
  const changes = estimateChangeLines(diff);
  const [before, after] = [previous.option, next.option];
  const dayOf = ({ validUntil }: Estimate) => (validUntil ? formatIsoDate(validUntil) : "—");
  return [
    { text: `Изменения к смете от ${formatDateTime(previous.createdAt)}`, kind: "secondary" },
    previous.refreshRequestNote && `Причина правки: ${previous.refreshRequestNote}`,
    `${formatRub(previous.total)} → ${formatRub(next.total)} · разница ${formatRub(diff.totalDelta)}`,
    previous.vatRate !== next.vatRate && `НДС ${previous.vatRate ?? "—"} → ${next.vatRate ?? "—"}`,
    before &&
      after &&
      `Срок ${before.leadDays} → ${after.leadDays} дн. · Гарантия ${before.warrantyMonths} → ${after.warrantyMonths} мес.`,
    previous.validUntil !== next.validUntil && `Срок действия ${dayOf(previous)} → ${dayOf(next)}`,
    ...(changes.length > 0 ? changes : ["Состав работ и запчастей прежний."]),
  ];
}

export function versionLines({ createdAt, total, lines, comment }: Estimate): Line[] {
  return [
    { text: dots(`Смета от ${formatDateTime(createdAt)}`, formatRub(total)), kind: "secondary" },
    ...lines.map((line: StoredEstimateLine) => dots(line.name, estimateLineBreakdown(line))),
    comment,
  ];
}

/**
 * How the customer's user may answer an estimate. `limit`: up to which sum the company's dispatchers approve;
 * undefined while it is not known.
 */
export function decisionsOn(
  estimate: Estimate,
  { mayDecide, isFinished, role }: EstimateAccess,
  limit: number | null | undefined,
) {
  const { status, expired, option, external, total, refreshRequestedAt, refreshLineNotes } = estimate;
  if (!mayDecide || status !== "SENT") return null;
  const isBeingRevised = !!refreshRequestedAt && (!!option || !!refreshLineNotes?.length);
  const isLimitKnown = role !== "DISPATCHER" || limit !== undefined;
  const approves = canApproveEstimate(role, total, limit ?? null);
  return {
    approval: expired || isBeingRevised || !isLimitKnown ? null : approves ? "OWN" : "ABOVE_LIMIT",
    mayAskAnew: (!!option || !external) && !isFinished && !refreshRequestedAt,
  } as const;
}

/** The texts of the request for a new version: a general one, and one for each line under its place. */
export const refreshForm = ({ lines }: Pick<Estimate, "lines">): Typed<string> => ({
  note: "",
  ...Object.fromEntries(lines.map((_, index) => [String(index), ""])),
});

/** The notes that are too short to go by. */
export function refreshLacks(typed: Typed<string>, { lines, option }: Pick<Estimate, "lines" | "option">) {
  const notes = lines.map((_, index) => typed[index] ?? "");
  const isNoted = notes.some((note) => note.trim());
  return [
    !!option && !isNoted && tooShort(typed.note, 3, "замечание"),
    ...notes.map((note, index) => !!note.trim() && tooShort(note, 3, `замечание к строке ${index + 1}`)),
  ];
}

/** Nothing while the notes are too short to go by. */
export function refreshBody(typed: Typed<string>, estimate: Estimate): EstimateRefresh | null {
  if (refreshLacks(typed, estimate).some(Boolean)) return null;
  const lineNotes = estimate.lines
    .map((_, lineIndex) => ({ lineIndex, note: typed[lineIndex]?.trim() ?? "" }))
    .filter(({ note }) => note);
  return { note: typed.note ?? "", lineNotes };
}

/** An empty text is no number here: nothing was typed where a price stood. */
const typedNumber = (text = "") => readNumber(text) ?? Number.NaN;

/** Of an hour or of a piece. */
export const priceOf = (line: StoredEstimateLine): number => (line.kind === "WORK" ? line.rate : line.price);

/** What the revised option still needs. What is typed and wrong is told at its field. */
export const revisionLacks = (typed: Typed<string>, { lines }: Pick<Estimate, "lines">) => [
  lines.some((_, index) => !typed[index]?.trim()) && "цена",
  !typed.leadDays?.trim() && "срок работ",
  !typed.warrantyMonths?.trim() && "гарантия",
];

/** The revised option as typed, for its record format to judge. */
export function revisionOf(typed: Typed<string>, { lines }: Pick<Estimate, "lines">) {
  const { leadDays, warrantyMonths, validUntil = "" } = typed;
  return {
    prices: lines.map((_, index) => typedNumber(typed[index])),
    leadDays: typedNumber(leadDays),
    warrantyMonths: typedNumber(warrantyMonths),
    // What can't be read as a day stays, so that it is refused.
    validUntil: validUntil === "" ? null : (parseDateInput(validUntil) ?? validUntil),
  };
}
