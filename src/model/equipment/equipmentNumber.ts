export const EQUIPMENT_NUMBER_REQUIRED = "Укажите инвентарный номер, госномер или заводской номер";

interface EquipmentNumbers {
  inventoryNumber?: string | null;
  plateNumber?: string | null;
  serialNumber?: string | null;
}

/** The number that identifies a machine: its inventory number, else its plate, else its serial number. */
export function equipmentNumber(machine: EquipmentNumbers): string | null {
  const numbers = [machine.inventoryNumber, machine.plateNumber, machine.serialNumber];
  return numbers.map((number) => number?.trim()).find(Boolean) ?? null;
}
