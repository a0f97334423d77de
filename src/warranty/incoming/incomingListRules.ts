/*
 * Names the lists of received claims and turns a claim into its row for one of them. Rows share
 * two head lines, after which incomingRow branches on the tab. Returns and examinations read the
 * shipment and fall back to the claim's status when it has nothing to tell, while the remaining
 * tabs show the status and the deadline for the answer. Each branch also has its own source for
 * isLate.
 */
import { type CodeOf, codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { CLAIM_STATUS_LABELS, type ClaimStatus, EXPERTISE_QUEUE_LABELS } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { Line } from "@/ui/Lines";
import { deadlineDay } from "../claimTexts";
import { shipmentReturnText } from "../unitRules";

const tabs = codes({
  OPEN: "В работе",
  DECIDED: "Решённые",
  ALL: "Все",
  RETURN: "Возвраты узлов",
  /** Of factories alone. */
  EXPERTISE: "Экспертизы",
});
export const INCOMING_TABS = tabs.choices;
export type IncomingTab = CodeOf<typeof tabs.codes>;

const expertises = codes({ ALL: "Все экспертизы", MINE: "Только мои" });
export const EXPERTISE_FILTERS = expertises.choices;
export type ExpertiseFilter = CodeOf<typeof expertises.codes>;

/**
 * Holds the tabs with wording of their own; OPEN, DECIDED and ALL get the common text in
 * nothingOn.
 */
const NOTHING: Partial<Record<IncomingTab, string>> = {
  EXPERTISE: "Открытых экспертиз нет.",
  RETURN: "Открытых возвратов нет.",
};
export const nothingOn = (tab: IncomingTab): string => NOTHING[tab] ?? "Рекламаций пока нет.";

/** Where a claim stands, in the words of who got it. */
export const incomingStatus = (status: ClaimStatus): string =>
  status === "INFO_REQUESTED" ? "Ждём данные владельца" : CLAIM_STATUS_LABELS[status];

/** A claim in the list. The lists of returns and of examinations tell of its unit, the others of the answer. */
export function incomingRow(claim: ManufacturerClaim, tab: IncomingTab): { lines: Line[]; isLate: boolean } {
  const { number, owner, fields, status, shipment, expertiseState, deadlineAt, overdue } = claim;
  const { manufacturer, model } = fields.equipment;
  const head: Line[] = [{ text: dots(number, owner.companyName), kind: "mono" }, `${manufacturer} ${model}`];
  if (tab === "RETURN") {
    // Without progress the row is not late, even if the claim's own answer is overdue.
    const progress = shipment?.returnProgress;
    return {
      lines: [...head, progress ? shipmentReturnText(progress) : incomingStatus(status)],
      isLate: !!progress?.overdue,
    };
  }
  if (tab === "EXPERTISE") {
    // The state gives the label and the record gives the person and the day, and either may be
    // absent without hiding the other. SOON colours the caption as a warning but does not make the
    // row late; OVERDUE does both.
    const expertise = shipment?.inspection?.expertise;
    const isLate = expertiseState === "OVERDUE";
    return {
      lines: [
        ...head,
        expertiseState ? EXPERTISE_QUEUE_LABELS[expertiseState] : incomingStatus(status),
        expertise && {
          text: `${expertise.assigneeName} · до ${formatDate(expertise.dueOn)}`,
          kind: "caption",
          tone: isLate ? "crit" : expertiseState === "SOON" ? "warn" : "smoke",
        },
      ],
      isLate,
    };
  }
  return {
    lines: [
      ...head,
      incomingStatus(status),
      deadlineAt && {
        text: `Ответ до ${deadlineDay(deadlineAt)}`,
        kind: "caption",
        tone: overdue ? "crit" : "smoke",
      },
    ],
    isLate: overdue,
  };
}
