/*
 * Shows what the supplier has decided about returned parts and how far he has got, with the papers
 * for it. An escalated settlement also gets its follow-up, under a path of its own below the
 * shipment's. One piece of state, the chosen step, switches between the buttons from
 * settlementSteps and the SettlementForm for that step. Without a settlement there is just the
 * heading and, for an editor, the button that records the first decision.
 */
import { Fragment, useState } from "react";
import { Text } from "react-native";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { ReturnDocument } from "../returns/ReturnDocument";
import { SettlementForm } from "./SettlementForm";
import { SupplierFollowUp } from "./SupplierFollowUp";
import {
  escalationLine,
  installmentLine,
  progressLines,
  type SettlementAction,
  settlementLines,
  settlementSteps,
} from "./settlementRules";

interface Props {
  /** The shipment's. */
  path: string;
  /**
   * Passed on whole, because the follow-up reads the version as well as the settlement.
   */
  shipment: SupplierReturnShipment;
  /**
   * Governs the settlement buttons alone. SupplierFollowUp isn't given it and goes by the role and
   * id of the signed-in user.
   */
  canEdit: boolean;
}

/** How the supplier makes good for parts that he got back. */
export function SupplierSettlement({ path, shipment, canEdit }: Props) {
  // Null while no form is open. Closing the form sets it back, and the buttons are then worked out
  // afresh from the settlement as it is by that time.
  const [step, setStep] = useState<SettlementAction | null>(null);
  const { text } = useTheme();
  const { settlement } = shipment;
  return (
    <>
      <Text role="heading" style={text.label}>
        Исполнение решения поставщика
      </Text>
      {settlement && (
        <>
          <Lines of={settlementLines(settlement)} />
          {settlement.escalation && (
            <>
              <Lines of={[{ text: escalationLine(settlement.escalation), tone: "warn" }]} />
              <SupplierFollowUp path={`${path}/follow-up`} shipment={shipment} />
            </>
          )}
          <Lines of={progressLines(settlement)} />
          {settlement.installments?.map((installment) => (
            <Fragment key={installment.id}>
              <Lines of={[installmentLine(settlement.outcome, installment)]} />
              <ReturnDocument
                kind="installment"
                path={path}
                of={installment}
                installmentId={installment.id}
              />
            </Fragment>
          ))}
          <ReturnDocument kind="fulfilment" path={path} of={settlement} />
        </>
      )}
      {step && <SettlementForm path={path} shipment={shipment} action={step} close={() => setStep(null)} />}
      {canEdit && !step && (
        <SideBySide buttons>
          {settlementSteps(settlement).map(({ action, title }) => (
            <PrimaryButton key={action} secondary title={title} onPress={() => setStep(action)} />
          ))}
        </SideBySide>
      )}
    </>
  );
}
