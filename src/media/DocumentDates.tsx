/*
 * Draws the two date fields of a paper over the caller's form, each checking its own text.
 */
import { readDay } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import type { FormStore } from "@/ui/formStore";

/**
 * The literal names let each field index the typed texts.
 */
const FIELDS = [
  { name: "issuedAt", label: "Выдан", sample: "15.06.2026" },
  { name: "validUntil", label: "Действует до (пусто — бессрочный)", sample: "15.06.2027" },
] as const;

/** From when and until when a paper holds. */
export function DocumentDates({ of: form }: { of: FormStore<"issuedAt" | "validUntil"> }) {
  // Only undefined counts as unreadable; any other result of readDay passes without an error.
  return FIELDS.map(({ name, label, sample }) => (
    <DateField
      key={name}
      of={form}
      name={name}
      label={label}
      placeholder={sample}
      error={(typed) => (readDay(typed[name]) === undefined ? `Формат: ${sample}` : undefined)}
    />
  ));
}
