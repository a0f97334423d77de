/*
 * Shows the planned time of a request, or the visit's time when there is a warranty visit. The
 * text is taken from the form, checked by readPlannedAt, and written back in shape together with
 * the mark that something was typed.
 */
import { shapeDateInput, zoneHint } from "@/model/time/dateInput";
import { Field } from "@/ui/Field";
import type { FormStore } from "@/ui/formStore";
import { useRule } from "@/ui/useRule";
import type { WarrantyVisit } from "@/warranty/warrantyVisit";
import { type AssignTexts, plannedText, readPlannedAt, visitState } from "./assignRules";

interface Props {
  of: FormStore<keyof AssignTexts>;
  /** What was planned before; it shows until something is typed. */
  prefilled: string;
  timeZone: string;
  visit: WarrantyVisit | null;
}

/**
 * A visit that awaits consent or has an outside crew makes the field read-only.
 */
export function PlannedTime({ of: form, prefilled, timeZone, visit }: Props) {
  const text = useRule(form, (typed) => plannedText(typed, prefilled));
  // An empty text reads as null, so clearing the field is no error.
  const unreadable = readPlannedAt(text, timeZone) === undefined;
  return (
    <Field
      label={(visit ? "Время выезда" : "Плановый срок") + zoneHint(timeZone)}
      placeholder="31.12.2027 10:00"
      hint="Без времени — до 18:00 этого дня"
      error={unreadable ? "Формат: 31.12.2027 или 31.12.2027 10:00" : undefined}
      keyboardType="number-pad"
      maxLength={17}
      readOnly={visit !== null && visitState(visit) !== "AGREED"}
      value={text}
      onChangeText={(typed) =>
        form.fill({ planned: shapeDateInput("moment", typed, text), plannedTyped: "yes" })
      }
    />
  );
}
