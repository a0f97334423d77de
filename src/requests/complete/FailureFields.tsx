/*
 * Draws the failure questions of a repair report in two variants, a boxed one for warranty claims
 * and an optional one for other repairs. Each turns the report store into a smaller store, through
 * claimTexts or failureTexts, and binds its fields to that, so no typed text is held in component
 * state. Both share one list of causes, which reads and writes failureCause in whichever store it
 * is handed. The optional variant also loads units already known for the machine, offers them as
 * suggestions, and shows the causes only after a unit is named.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { FAILURE_CAUSE_LABELS, FAILURE_CAUSES } from "@/model/requests/failures";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { Suggestions } from "@/ui/Suggestions";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { failedUnits } from "../queries";
import { claimTexts, failureTexts, type ReportStore } from "./reportFields";
import { suggestedUnits } from "./typedReport";

/** What failed under warranty and why, which the maker will ask about. */
export function ClaimFields({ form }: { form: ReportStore }) {
  const { colors, text } = useTheme();
  const claim = claimTexts(form);
  return (
    <View style={[styles.box, { borderColor: colors.warn }]}>
      <Text role="heading" style={text.heading}>
        Рекламация
      </Text>
      <Text style={text.caption}>Гарантийный случай: что отказало и почему. Диспетчер сможет поправить.</Text>
      <FormField of={claim} name="failedUnit" label="Отказавший узел" placeholder="Гидронасос основной" />
      <Group gap="sm">
        <Text style={text.caption}>Причина отказа</Text>
        <Causes of={claim} />
      </Group>
      <FormField
        of={claim}
        name="failedPartNumber"
        label="Номер детали"
        placeholder="Каталожный — с детали или из каталога"
        autoCapitalize="characters"
      />
      <FormField
        of={claim}
        name="failedPartSerial"
        label="Серийный номер снятой детали"
        placeholder="Если есть на детали"
        autoCapitalize="characters"
      />
      <FormField
        of={claim}
        name="failedPartBatch"
        label="Партия детали"
        placeholder="Если есть на детали"
        autoCapitalize="characters"
      />
    </View>
  );
}

/** What failed in any other repair: worth knowing, not asked for. */
export function FailureFields({ form, equipmentId }: { form: ReportStore; equipmentId: string }) {
  const { text } = useTheme();
  const failure = failureTexts(form);
  // Until the query has data the list is empty, so the field works without suggestions.
  const { data: known = [] } = useQuery(failedUnits(equipmentId));
  // Blanks count as no unit. buildCompletePayload trims in the same way and drops the cause when
  // no unit is left, so a cause still in the store after the unit is erased is not sent.
  const hasUnit = useRule(failure, ({ failedUnit }) => failedUnit.trim() !== "");
  // Joined into one string because strings compare by value, while a new array differs on every
  // run. The empty string is handled separately below, since splitting it would give one blank
  // suggestion.
  const suggested = useRule(failure, ({ failedUnit }) => suggestedUnits(known, failedUnit).join("\n"));
  return (
    <>
      <Group gap="sm">
        <FormField
          of={failure}
          name="failedUnit"
          label="Что отказало — необязательно"
          placeholder="Гидронасос, стартер, ремень генератора"
          hint="По этому руководитель видит, что ломается чаще всего"
        />
        <Suggestions
          options={suggested ? suggested.split("\n") : []}
          onPick={(failedUnit) => failure.fill({ failedUnit })}
        />
      </Group>
      {hasUnit && (
        <Group gap="sm">
          <Text style={text.caption}>Почему — необязательно</Text>
          <Causes of={failure} clearable />
        </Group>
      )}
    </>
  );
}

/**
 * Pressing the chosen cause again writes an empty string only when clearable is set. A warranty
 * claim doesn't set it, so there a cause can be swapped for another but not emptied;
 * buildCompletePayload includes a claim only when its cause is filled.
 */
function Causes({ of: form, clearable }: { of: FormStore<"failureCause">; clearable?: boolean }) {
  const chosen = useRule(form, ({ failureCause }) => failureCause);
  return (
    <Group gap="sm">
      {FAILURE_CAUSES.map((cause) => (
        <OptionRow
          key={cause}
          title={FAILURE_CAUSE_LABELS[cause]}
          selected={cause === chosen}
          onPress={() => form.fill({ failureCause: clearable && cause === chosen ? "" : cause })}
        />
      ))}
    </Group>
  );
}

const styles = StyleSheet.create({
  box: { gap: spacing.lg, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
});
