/*
 * Draws one machine as a pressable row, with brand and model on top and the lines from
 * machineLines below, and passes the machine's id to open when pressed.
 */
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { Lines } from "@/ui/Lines";
import { RecordRow } from "@/ui/RecordRow";
import { machineLines } from "./listRules";

interface Props {
  machine: Equipment;
  isFleet: boolean;
  now: Date;
  open(id: string): void;
}

export function EquipmentRow({ machine, isFleet, now, open }: Props) {
  const { id, inventoryNumber, manufacturer, model } = machine;
  return (
    <RecordRow aria-label={`Машина ${inventoryNumber}`} onPress={() => open(id)}>
      <Lines of={[`${manufacturer} ${model}`, ...machineLines(machine, isFleet, now)]} />
    </RecordRow>
  );
}
