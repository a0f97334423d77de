/*
 * Shows one shift as a row that can be pressed, with the operator's contact line in its foot. Only
 * the id goes to the shift's screen, which loads the shift by itself.
 */
import { router } from "expo-router";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { Lines } from "@/ui/Lines";
import { RecordRow } from "@/ui/RecordRow";
import { callLine, cardLines, machineTitle } from "./reportLines";

/** A shift of the week; a tap opens it whole. */
export function ShiftCard({ shift }: { shift: ShiftReport }) {
  return (
    <RecordRow
      onPress={() => router.push({ pathname: "/shift/[id]", params: { id: shift.id } })}
      foot={<Lines of={[callLine(shift)]} />}
    >
      <Lines of={[{ text: machineTitle(shift), kind: "heading" }, ...cardLines(shift)]} />
    </RecordRow>
  );
}
