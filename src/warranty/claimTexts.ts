/*
 * Builds the texts that the two sides of a claim read, from records passed in: what a draft lacks,
 * the recipient's rows, the filer's next step, routing hints, and lines on compensations.
 * claimReplyChanges returns data instead, the corrections that an answer holds. Shared rules sit
 * in small helpers: isAssessment steers the wording, deadlineDay picks the date, compensationRest
 * words the outstanding part. Zero needs care throughout, since 0 engine hours is a value while a
 * demanded amount of 0 counts as none.
 */
import { FAILURE_CAUSE_LABELS } from "@/model/requests/failures";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate, formatTime } from "@/model/time/dates";
import { DEFAULT_TIME_ZONE } from "@/model/time/timeZones";
import {
  CLAIM_DEMAND_LABELS,
  CLAIM_LIMITS,
  CLAIM_REPLY_FIELDS,
  type ClaimReplyField,
  COMPENSATION_SUMMARY_UNITS,
} from "@/model/warranty/claimCodes";
import type {
  ClaimCompensation,
  ClaimCompensationTotal,
  ClaimDetails,
  ClaimFields,
  ClaimRouting,
  ManufacturerClaim,
} from "@/model/warranty/claimRecords";
import { compensationUnit } from "@/model/warranty/claimRules";

/** Whole roubles, halves upward. */
export const roundRub = (amount: number): string => `${formatNumber(Math.round(amount))} ₽`;

interface DraftToSend extends Pick<ManufacturerClaim, "description" | "demand" | "demandAmount"> {
  photoIds: readonly string[];
  inKalvor: boolean;
  manufacturerEmail: string | null;
}

type FailureData = Pick<ClaimFields, "engineHours" | "failedUnit" | "failureCause"> & {
  equipment: Pick<ClaimFields["equipment"], "serialNumber">;
};

/** What keeps a draft from being sent. */
export function claimSendIssues(fields: FailureData, draft: DraftToSend): string[] {
  const { description, photoIds, demand, demandAmount, inKalvor, manufacturerEmail } = draft;
  // A check that passes leaves false, which the filter removes; the order here is the order the
  // user reads. Zero engine hours pass, since only null or undefined count as missing, but a
  // compensation of 0 does not. An email is needed only for a maker outside the platform.
  return [
    !fields.equipment.serialNumber && "Нет серийного номера машины",
    fields.engineHours == null && "Нет моточасов на момент отказа",
    !fields.failedUnit && "Не указан отказавший узел",
    !fields.failureCause && "Не указана причина отказа",
    description.trim().length < CLAIM_LIMITS.DESCRIPTION_MIN && "Нет описания отказа",
    photoIds.length === 0 && "Не выбрано ни одного фото",
    demand === "COMPENSATION" && !demandAmount && "Не указана сумма возмещения",
    !inKalvor && !manufacturerEmail && "Нет e-mail производителя",
  ].filter((issue) => issue !== false);
}

export const missingToSend = (issues: readonly string[]): string =>
  `Чтобы отправить, не хватает: ${issues.join("; ").toLowerCase()}`;

/** The claim to its recipient: labels with their values. */
export function claimRecipientRows(claim: ClaimDetails): [label: string, value: string][] {
  const { ownerName, owner, fields, demand, demandAmount } = claim;
  const { manufacturer, model, kind, serialNumber, commissionedAt, warrantyUntil } = fields.equipment;
  const demanded = CLAIM_DEMAND_LABELS[demand];
  // The rows keep this order. The amount is added only to a COMPENSATION demand with an amount
  // other than 0, so 1499.5 reads as 1500 roubles after the label, and 0 leaves the label alone.
  return [
    [
      "Владелец техники",
      owner.companyName === ownerName ? ownerName : `${ownerName} (подаёт ${owner.companyName})`,
    ],
    ["Машина", `${manufacturer} ${model}, ${kind}`],
    ["Заводской номер", serialNumber || "—"],
    ["Ввод в эксплуатацию", formatDate(commissionedAt)],
    ["Гарантия до", formatDate(warrantyUntil)],
    ["Дата отказа", formatDate(fields.failedAt)],
    ["Наработка", fields.engineHours == null ? "—" : `${formatNumber(fields.engineHours)} мото·ч`],
    ["Узел", fields.failedUnit || "—"],
    ["Номер детали", fields.failedPartNumber || "—"],
    ["Серийный номер детали", fields.failedPartSerial || "—"],
    ["Партия", fields.failedPartBatch || "—"],
    ["Причина по заключению инженера", fields.failureCause ? FAILURE_CAUSE_LABELS[fields.failureCause] : "—"],
    [
      "Требование",
      demand === "COMPENSATION" && demandAmount ? `${demanded}: ${roundRub(demandAmount)}` : demanded,
    ],
  ];
}

/** Only an opinion is asked for, so the texts speak of a recipient and not of a maker. */
export const isAssessment = ({ assessment, demand }: Pick<ManufacturerClaim, "assessment" | "demand">) =>
  assessment || demand === "ASSESSMENT";

type Waiting = Pick<
  ManufacturerClaim,
  "status" | "overdue" | "deadlineAt" | "assessment" | "demand" | "manufacturer"
>;

/**
 * The day by which a claim has to be answered. Such a day ends at midnight in Moscow: the sides may live in other zones,
 * and both read the same day.
 */
export function deadlineDay(deadlineAt: string | null): string {
  // Epoch milliseconds modulo a minute give the place within the minute: 20:59:59.999Z leaves
  // 59,999, which passes, and 20:30:00Z leaves 0. A null deadline parses to NaN, fails the
  // comparison and goes on to formatDate.
  const isLastSecond = Date.parse(deadlineAt ?? "") % 60_000 >= 59_000;
  // The seconds are tested separately because the formatted time shows minutes only; 23:59:10 in
  // Moscow is not taken for an end of day.
  const isEndOfDay = isLastSecond && formatTime(deadlineAt, DEFAULT_TIME_ZONE) === "23:59";
  // Undefined leaves the choice to the display zone, so an ordinary moment can read as different
  // days on the two sides.
  return formatDate(deadlineAt, isEndOfDay ? DEFAULT_TIME_ZONE : undefined);
}

/** What the filer waits for, or has to do. */
export function claimOwnerNextStep(claim: Waiting): string | null {
  const { status, overdue, deadlineAt, manufacturer } = claim;
  if (status === "INFO_REQUESTED") return "Следующий шаг за вашей организацией. Ответьте на запрос данных.";
  // Drafts, decided and withdrawn claims have no next step here.
  if (status !== "SENT") return null;
  const assessment = isAssessment(claim);
  const day = deadlineAt && deadlineDay(deadlineAt);
  // Overdue goes before the assessment text, so a late assessment gets a reminder too. Without a
  // deadline there is no day to name, and an overdue claim falls through to plain waiting.
  if (overdue && day)
    return `Срок ответа истёк ${day} — напомните ${assessment ? "получателю" : "производителю"}`;
  if (assessment) return `Ждём ответ от «${manufacturer.name}»${day ? ` до ${day}` : ""}`;
  return day ? `Ответ производителя — до ${day}` : "Ждём ответ производителя";
}

/** Where the claim of a machine's owner goes, or why it can't. */
export function fleetWarrantyRoutingHint(routing: ClaimRouting | null | undefined, brand: string): string {
  const noFactory = `Завода марки ${brand} нет в КАЛВОР.`;
  switch (routing?.status) {
    case "READY":
      return `Рекламация ещё не отправлена. Нажмите «Проверить получателя и отправить», чтобы направить её в «${routing.recipientName}».`;
    case "MULTIPLE_DEALERS":
      return `${noFactory} По марке и объекту подходит несколько дилеров. Уточните марки или объекты в договорах, чтобы подходил один дилер, и повторите отправку.`;
    case "NO_RECIPIENT":
      return `${noFactory} Действующий договор с подтверждённым дилером по марке и объекту не найден. Проверьте марку машины и договор или попросите завод подключиться к КАЛВОР.`;
    default:
      // A missing routing lands here along with any status not named above.
      return "Получатель пока не определён. Проверьте марку машины и договор с обслуживающим дилером.";
  }
}

interface ClaimReplyChange {
  key: ClaimReplyField;
  before: string | null;
  after: string;
}

interface CorrectableFields {
  equipment: Pick<ClaimFields["equipment"], "serialNumber">;
  engineHours: number | null;
}

/** What an answer would put right, compared with the claim and all earlier answers. */
export function claimReplyChanges(
  { fields, events }: Pick<ManufacturerClaim, "events"> & { fields: CorrectableFields },
  typed: { [Key in ClaimReplyField]?: string },
): ClaimReplyChange[] {
  // Starts with the claim's own values, as strings, so that they compare with typed text.
  const current: Record<ClaimReplyField, string | null> = {
    serialNumber: fields.equipment.serialNumber,
    engineHours: fields.engineHours == null ? null : String(fields.engineHours),
  };
  // Events have to run from oldest to newest, since each later correction overwrites the one
  // before. With 12500 in the claim and answers of 99 and then 125, current holds "125".
  for (const { key, after } of events.flatMap(({ materials }) => materials?.fields ?? []))
    current[key] = after;
  return CLAIM_REPLY_FIELDS.flatMap((key) => {
    const text = typed[key]?.trim() ?? "";
    // Digits alone are normalised, so "00125" equals "125" and makes no change; anything else,
    // such as "125ч", is kept as typed after trimming.
    const after = key === "engineHours" && /^\d+$/.test(text) ? String(Number(text)) : text;
    // An empty field means no correction, so an answer can't clear a value. before is the last
    // corrected value, not the one first filed.
    return after && after !== current[key] ? [{ key, before: current[key], after }] : [];
  });
}

type Outstanding = Pick<ClaimCompensation, "kind" | "description" | "received" | "fulfilment">;

/** An overdue compensation in one line. */
export function overdueCompensationText(compensation: Outstanding): string {
  const { description, fulfilment } = compensation;
  return dots(description, formatDate(fulfilment?.dueOn), compensationRest(compensation));
}

function compensationRest(compensation: Outstanding): string {
  const remaining = compensation.fulfilment?.remaining;
  // Without a known remainder the text speaks of delivery; 0 is a known remainder and is printed
  // with its unit.
  if (remaining == null) return "ожидаем поставку";
  return `осталось ${formatNumber(remaining)} ${compensationUnit(compensation)}`;
}

/** Asks the maker for a new day for what is overdue. */
export function claimFulfilmentDraft({
  number,
  compensations,
}: {
  number: string;
  compensations: readonly Outstanding[];
}): string {
  return [
    `Рекламация ${number}. Просроченное возмещение`,
    "",
    "Добрый день. Просим сообщить новый срок возмещения.",
    "",
    ...compensations
      .filter(({ fulfilment }) => fulfilment?.overdue)
      .map(
        (one) =>
          `• ${one.description} · срок ${formatDate(one.fulfilment?.dueOn)} · ${compensationRest(one)}`,
      ),
  ].join("\n");
}

/** What one maker owes of one kind. */
export function claimCompensationTotalsText(total: ClaimCompensationTotal): string {
  const { kind, agreed, received, overdue, unknown, overdueUnknown, inTransit, disputed, confirmed } = total;
  const amount = (value: number) => `${formatNumber(value)} ${COMPENSATION_SUMMARY_UNITS[kind]}`;
  // The first three parts are strings by now and show even at 0; the others are dropped by dots
  // when 0 or absent. The two counts without a quantity carry no unit.
  return dots(
    `Согласовано ${amount(agreed)}`,
    `получено ${amount(received)}`,
    `просрочено ${amount(overdue)}`,
    unknown && `без количества ${unknown}`,
    overdueUnknown && `просрочено без количества ${overdueUnknown}`,
    inTransit && `в пути ${amount(inTransit)}`,
    disputed && `требует сверки ${amount(disputed)}`,
    confirmed && `сверено ${amount(confirmed)}`,
  );
}
