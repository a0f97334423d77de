import type { QuarantineQueue, StockLot } from "@/model/parts/stockLots";
import { Card } from "@/ui/Card";
import { Lines } from "@/ui/Lines";
import { SupplierReturn } from "../returns/SupplierReturn";
import { LotIssue } from "./LotIssue";
import { lotLines, placeLines, taskLines } from "./lotRules";
import { QuarantineDecisions } from "./QuarantineDecisions";
import { QuarantinePlan } from "./QuarantinePlan";

export interface LotProps {
  lot: StockLot;
  canEdit: boolean;
  /** Given in the quarantine queue, where somebody is made responsible for each lot. */
  owners?: QuarantineQueue["owners"];
}

/** One lot: where its parts are, and what becomes of those that should not be used. */
export function Lot({ lot, canEdit, owners }: LotProps) {
  const { quarantine, quarantineTask: task, supplierReturns } = lot;
  return (
    <Card>
      <Lines of={lotLines(lot)} />
      {supplierReturns?.map((shipment) => (
        <SupplierReturn key={shipment.operationId} lot={lot} shipment={shipment} canEdit={canEdit} />
      ))}
      {owners && task && (
        <>
          <Lines of={taskLines(task, owners)} />
          {canEdit && <QuarantinePlan lot={lot} task={task} owners={owners} />}
        </>
      )}
      <Lines of={placeLines(lot)} />
      {canEdit && (quarantine === undefined ? <LotIssue lot={lot} /> : <QuarantineDecisions lot={lot} />)}
    </Card>
  );
}
