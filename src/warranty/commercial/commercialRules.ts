/*
 * Turns the snapshot, the decisions and the act reconciliation of a commercial claim into Russian
 * display text. The functions are pure and share no state: callers hand in the records and get
 * back strings or a list of lines. Falsy entries in such a list stand for lines that don't apply.
 */
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate, formatDateTime } from "@/model/time/dates";
import type { CommercialActReview, CommercialWarrantySnapshot } from "@/model/warranty/commercialBodies";
import type { CommercialActReconciliation } from "@/model/warranty/commercialRecords";
import {
  COMMERCIAL_ACT_LABELS,
  COMMERCIAL_ROW_DECISION_LABELS,
  COMMERCIAL_WARRANTY_RECONCILIATION_LABELS,
  type CommercialRowDecision,
} from "@/model/warranty/commercialWarranty";
import type { Line } from "@/ui/Lines";

export const workTitle = ({ requestNumber, completedAt }: CommercialWarrantySnapshot): string =>
  `Гарантийные работы по заявке ${requestNumber} · ${formatDate(completedAt)}`;

/** The rows of a claim, each with what the factory says to it. */
export const workLines = (
  { actNumber, rows }: CommercialWarrantySnapshot,
  decisions: readonly CommercialRowDecision[],
): Line[] => [
  !!actNumber && `Коммерческий акт · ${actNumber}`,
  ...rows.flatMap(({ id, title, quantity, unit, act }): Line[] => {
    // Only null drops the amount. A quantity of 0 is still shown, because the check is not for
    // truthiness.
    const amount = quantity === null ? "" : ` · ${formatNumber(quantity)} ${unit ?? ""}`;
    // Matched by row id, not by position, so the decisions may come in any order and may cover
    // only some rows. An undecided row gives undefined here and keeps just its title line.
    const decision = decisions.find(({ rowId }) => rowId === id);
    return [
      `${title}${amount} · ${COMMERCIAL_ACT_LABELS[act]}`,
      decision && {
        text: `${COMMERCIAL_ROW_DECISION_LABELS[decision.status]} · ${decision.note}`,
        kind: "caption",
      },
    ];
  }),
];

/**
 * Used only when the act's number itself differs. With null before and "A-7" now, the lines read
 * "не оформлен" and then "A-7".
 */
const act = (number: string | null) => number ?? "не оформлен";

/** What has become of the act since the claim was sent, or since the last comparison. */
export const reconciliationLines = (
  { actChanged, before, current, rows }: CommercialActReconciliation,
  wasReviewed: boolean,
): Line[] => [
  ...(actChanged && before === current ? [`Обновилась редакция акта ${current ?? ""}`] : []),
  ...(actChanged && before !== current
    ? [
        `${wasReviewed ? "Акт при последней сверке" : "Акт при отправке"} · ${act(before)}`,
        `Текущий акт · ${act(current)}`,
      ]
    : []),
  "Проверьте, какие позиции учтены к оплате по коммерческому акту.",
  ...rows.map(({ title, change }) => `${title} · ${COMMERCIAL_WARRANTY_RECONCILIATION_LABELS[change]}`),
];

/**
 * Person and time go in as one part, parted by a comma, and the note as a part of its own.
 */
export const reviewLine = ({ by, at, note }: CommercialActReview): string =>
  dots("Последняя сверка", `${by}, ${formatDateTime(at)}`, note);
