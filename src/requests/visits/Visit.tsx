import type { ReactNode } from "react";
import { View } from "react-native";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { requestPath } from "@/model/requests/requestLinks";
import { StockCustody } from "@/stock/custody/StockCustody";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useMinute } from "@/ui/useMinute";
import { VisitMaterials } from "./VisitMaterials";
import { VisitReply } from "./VisitReply";
import { VisitReport } from "./VisitReport";
import { replyLine, visitLines } from "./visitRules";

interface Props {
  visit: FollowUpVisit;
  /** Of the request whose visits are listed; none in the engineer's own list. */
  listOf: string | undefined;
  /** What the list lets the user do with the visit. */
  move?(): void;
  prepare?(): void;
  cancel?(): void;
  /** Stands at the end. */
  children?: ReactNode;
}

/** One follow-up visit: to the dispatcher how it stands, to its engineer what to take along and to report. */
export function Visit({ visit, listOf, move, prepare, cancel, children }: Props) {
  const reply = replyLine(visit);
  return (
    <>
      <Lines of={visitLines(visit, useMinute(), listOf ? undefined : requestPath(visit.requestId))} />
      <VisitMaterials visit={visit} />
      {visit.hasVisitStock && <StockCustody id={visit.requestId} visitId={visit.id} />}
      {prepare && <PrimaryButton secondary title="Подготовить выезд" onPress={prepare} />}
      {move && <PrimaryButton secondary title="Перенести повторный выезд" onPress={move} />}
      {cancel && <PrimaryButton secondary title="Отменить повторный выезд" onPress={cancel} />}
      {reply && (
        <View>
          <Lines of={[reply]} />
        </View>
      )}
      {visit.replyRevision !== undefined && <VisitReply visit={visit} listOf={listOf} />}
      {/* What was typed stays until the saved report has come back. */}
      {visit.canReport && <VisitReport key={visit.report} visit={visit} />}
      {children}
    </>
  );
}

/** What a visit has brought, for those who judge the works. */
export const ReportedVisit = ({ visit }: Pick<Props, "visit">) => (
  <Lines of={visitLines({ ...visit, changes: [] }, useMinute())} />
);
