import { formatDate } from "@/model/time/dates";
import type { CommercialWarrantySnapshot } from "@/model/warranty/commercialBodies";
import {
  COMMERCIAL_ACT_LABELS,
  COMMERCIAL_ROW_DECISION_LABELS,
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
    const amount = quantity === null ? "" : ` · ${quantity} ${unit ?? ""}`;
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
