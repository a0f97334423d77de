/*
 * Turns parts of a warranty case into short lines of Russian text and tells whether a stored
 * response matches the one that was sent. The line builders only read their arguments, so the same
 * case gives the same lines. An optional line is written as a condition, which leaves an empty
 * value in the array when there is nothing to say.
 */
import { hasKept } from "@/core/taken";
import { formatIsoDate } from "@/model/time/days";
import type { WarrantyResponseInput } from "@/model/warranty/repeatBodies";
import { WARRANTY_RESPONSE_LABELS } from "@/model/warranty/repeatCodes";
import type { RepeatWarrantyCase, WarrantyCase, WarrantyDeadline } from "@/model/warranty/repeatRecords";
import { warrantyDeadlineLabel } from "@/model/warranty/repeatRules";
import type { Line } from "@/ui/Lines";

/** What the service has answered so far, and whose step is next. */
export function responseLines(
  { response, conclusion }: Pick<WarrantyCase, "response" | "conclusion">,
  deadline: WarrantyDeadline | null,
  isWithService = true,
): Line[] {
  const state = response ? WARRANTY_RESPONSE_LABELS[response.status] : "Сервису нужно принять обращение";
  return [
    isWithService && state,
    deadline &&
      conclusion?.status !== "ACCEPTED" && {
        text: warrantyDeadlineLabel(deadline),
        ...(deadline.overdue && { tone: "crit" as const }),
      },
    response?.dueOn && `Срок ответа · ${formatIsoDate(response.dueOn)}`,
    response?.note,
  ];
}

/** The case shows the service's answer. */
export function showsResponse({ response }: WarrantyCase, body: WarrantyResponseInput): boolean {
  // The case stores a status, not an action, so the action is taken out and translated before
  // comparing: TAKE becomes IN_PROGRESS, and anything else counts as WAITING_MATERIALS.
  const { action, ...sent } = body;
  return hasKept(response, { ...sent, status: action === "TAKE" ? "IN_PROGRESS" : "WAITING_MATERIALS" });
}

const until = (day: string | null) => (day ? formatIsoDate(day) : "срок не указан");

export const termLines = ({
  laborUntil,
  partsUntil,
}: NonNullable<RepeatWarrantyCase["original"]>): Line[] => [
  `Гарантия на работы · ${until(laborUntil)}`,
  `Гарантия на детали · ${until(partsUntil)}`,
];

/**
 * Either kind of work may be empty and drops its line; the reason is printed regardless.
 */
export const decisionLines = ({
  coveredWork,
  paidWork,
  reason,
}: NonNullable<RepeatWarrantyCase["decision"]>) => [
  coveredWork && `По гарантии · ${coveredWork}`,
  paidWork && `По отдельной смете · ${paidWork}`,
  `Основание · ${reason}`,
];
