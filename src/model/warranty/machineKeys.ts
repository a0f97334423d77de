import { normalizeBrand } from "../text/tags";

/** The form in which serial numbers are compared: upper case, without blanks and hyphens. */
export function warrantyVisitSerialKey(serial: string | null | undefined): string {
  return (serial ?? "").toUpperCase().replace(/[\s-]/g, "");
}

/** By this key a service's machine is known among those of its owner. */
export function warrantyVisitEquipmentKey(brand: string, serial: string | null | undefined): string | null {
  const key = [normalizeBrand(brand).toLowerCase(), warrantyVisitSerialKey(serial)];
  return key.every(Boolean) ? JSON.stringify(key) : null;
}

/** A saved key with today's name of its brand; nothing for what is no key. */
export function normalizeStoredWarrantyEquipmentKey(stored: string): string | null {
  try {
    const key: unknown = JSON.parse(stored);
    return isKey(key) ? warrantyVisitEquipmentKey(...key) : null;
  } catch {
    return null;
  }
}

const isKey = (key: unknown): key is [brand: string, serial: string] =>
  Array.isArray(key) && key.length === 2 && key.every((part) => typeof part === "string");
