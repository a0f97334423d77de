/*
 * Draws one claim as a row that opens the request it belongs to. `claimState` and `claimLines`
 * supply the words and tones, and the row adds a foot only for an overdue compensation, a
 * withdrawn claim or a shipment. Preparing an appeal and sharing the PDF start from that foot,
 * without a visit to the request.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import { requestPath } from "@/model/requests/requestLinks";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { hasOverdueCompensation } from "@/model/warranty/claimRules";
import { ChangeButton } from "@/ui/ChangeButton";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RecordRow } from "@/ui/RecordRow";
import { useTheme } from "@/ui/theme";
import { shareClaimFile } from "../claim/claimFiles";
import { claimFulfilmentDraft } from "../claimTexts";
import { claimLines, claimState } from "./claimListRules";

interface Props {
  claim: ManufacturerClaim;
  /** In the list of units that come back. */
  ofReturns: boolean;
}

/**
 * `ofReturns` has to match the list around the row: a claim whose answer is overdue but whose unit
 * is in time gets the "crit" frame in the other lists and the "iron" one among the returns.
 */
export function ClaimRow({ claim, ofReturns }: Props) {
  const { text } = useTheme();
  const { id, number, requestId, status, shipment } = claim;
  const isWithdrawn = status === "WITHDRAWN";
  // `isLate` is for the frame alone. What remains, text and tone, is spread into the value beside
  // the number.
  const { isLate, ...state } = claimState(claim, ofReturns);
  // Has no part in the frame, so a row can be "iron" and still offer to prepare an appeal.
  const isOwed = hasOverdueCompensation(claim);
  return (
    <RecordRow
      role="link"
      aria-label={`Рекламация ${number}`}
      frame={isLate ? "crit" : "iron"}
      onPress={() => router.push(requestPath(requestId, { approval: "CLAIM" }))}
      foot={
        (isOwed || shipment || isWithdrawn) && (
          <>
            {isOwed && (
              <PrimaryButton
                secondary
                title="Подготовить обращение"
                onPress={() =>
                  shareText(claimFulfilmentDraft(claim)).catch(() => tell("Не удалось открыть отправку"))
                }
              />
            )}
            {isWithdrawn && (
              <ChangeButton
                secondary
                title="Поделиться PDF"
                taken="onPhone"
                send={() => shareClaimFile(id, number, "pdf")}
              />
            )}
            {shipment && (
              <Text style={text.caption}>
                {`деталь ${shipment.receivedAt ? "получена производителем" : "в пути"}`}
              </Text>
            )}
          </>
        )
      }
    >
      <Lines
        of={[
          { text: number, kind: "mono", value: { ...state, kind: "caption" } },
          ...claimLines(claim, ofReturns),
        ]}
      />
    </RecordRow>
  );
}
