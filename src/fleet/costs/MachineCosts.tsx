/*
 * Draws one machine's costs as a link to its card: the rounded total stands beside its name, and
 * the lines of machineLines follow.
 */
import { router } from "expo-router";
import { roundedAmount } from "@/equipment/plan/planRules";
import { dots } from "@/model/text/texts";
import { Lines } from "@/ui/Lines";
import { RecordRow } from "@/ui/RecordRow";
import type { MachineCostRow } from "./costRecords";
import { machineLines } from "./costTexts";

/** What one machine cost; it opens the machine's card. */
export function MachineCosts({ row }: { row: MachineCostRow }) {
  const { id, inventoryNumber, manufacturer, model } = row.equipment;
  const name = dots(inventoryNumber, `${manufacturer} ${model}`);
  // The total is net of compensation, so it can be below zero.
  return (
    <RecordRow role="link" onPress={() => router.push(`/equipment/${id}`)}>
      <Lines of={[{ text: name, value: roundedAmount(row.total) }, ...machineLines(row)]} />
    </RecordRow>
  );
}
