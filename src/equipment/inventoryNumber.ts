interface Numbered {
  inventoryNumber?: string | null;
  /** The number is another one that stands in for a missing inventory number. */
  inventoryNumberIsFallback?: boolean;
}

/** The machine's own inventory number, empty when it has none. */
export function ownInventoryNumber(machine: Numbered): string {
  return machine.inventoryNumberIsFallback ? "" : (machine.inventoryNumber?.trim() ?? "");
}
