/*
 * Words a service's conclusion and its history, checks a draft for what it lacks, and recognises
 * in a freshly read case the step that was just sent. Drafts are compared and checked with outer
 * spaces trimmed, so a stored text is expected to be trimmed already.
 */
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { WarrantyConclusionInput } from "@/model/warranty/repeatBodies";
import { WARRANTY_CONCLUSION_LABELS } from "@/model/warranty/repeatCodes";
import type {
  RepeatDecision,
  WarrantyCase,
  WarrantyConclusion,
  WarrantyConclusionEntry,
} from "@/model/warranty/repeatRecords";
import { warrantyConclusionChanges } from "@/model/warranty/repeatRules";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

export function conclusionLines(
  item: WarrantyConclusion,
  history: readonly WarrantyConclusionEntry[],
): Line[] {
  const { status, coveredWork, paidWork, reason, question } = item;
  // The history is read as oldest first, so its last entry gives the version number. With an empty
  // history the label stands without one.
  const last = history.at(-1);
  return [
    { text: "Заключение сервиса", kind: "heading" },
    dots(WARRANTY_CONCLUSION_LABELS[status], last && `версия ${last.version}`),
    coveredWork && `По гарантии · ${coveredWork}`,
    paidWork && `Платные работы · ${paidWork}`,
    `Обоснование · ${reason}`,
    question && `Вопрос заказчика · ${question}`,
  ];
}

/** What was said, by whom and when, and what a new version says otherwise. */
export function historyLines(entry: WarrantyConclusionEntry, previous?: WarrantyConclusionEntry): Line[] {
  const { version, status, updatedAt, coveredWork, paidWork, reason, question } = entry;
  // Only a sent entry spells out works and reason, with a dash for an empty side. An accepted or
  // questioned entry shows its status, its changes and the question, if there is one.
  const isSent = status === "SENT";
  const changes = warrantyConclusionChanges(entry, previous);
  return [
    `Версия ${version} · ${isSent ? "Отправлена" : WARRANTY_CONCLUSION_LABELS[status]}`,
    { text: formatDateTime(updatedAt), kind: "caption" },
    changes.length > 0 && `Изменилось · ${changes.join(", ")}`,
    isSent && `По гарантии · ${coveredWork || "—"}`,
    isSent && `Платные работы · ${paidWork || "—"}`,
    isSent && `Обоснование · ${reason}`,
    question && `Вопрос заказчика · ${question}`,
  ];
}

/** The same works on the same grounds. */
export const isSameDecision = (now: RepeatDecision | null | undefined, sent: RepeatDecision): boolean =>
  !!now &&
  now.coveredWork === sent.coveredWork.trim() &&
  now.paidWork === sent.paidWork.trim() &&
  now.reason === sent.reason.trim();

/** The case shows the step. */
export function showsConclusion({ conclusion }: WarrantyCase, body: WarrantyConclusionInput): boolean {
  // The status alone would not do for SEND: a conclusion sent earlier with other works or another
  // reason has the same status.
  if (body.action === "SEND") return conclusion?.status === "SENT" && isSameDecision(conclusion, body);
  if (body.action === "ACCEPT") return conclusion?.status === "ACCEPTED";
  // Whatever is neither SEND nor ACCEPT is treated as a question, and its trimmed text must match
  // too.
  return conclusion?.status === "QUESTION" && conclusion.question === body.question.trim();
}

/** What a conclusion still needs. */
export const conclusionLacks = ({ coveredWork, paidWork, reason }: RepeatDecision) => [
  !coveredWork.trim() && !paidWork.trim() && "работы",
  tooShort(reason, 3, "обоснование решения"),
];
