/*
 * Shows one control step of the report and writes what is entered straight into the step's own
 * texts. The kind of the step decides between measurement and photo fields, and a tolerance adds
 * the reading before the repair, numeric input and a warning. Rules over the same texts decide
 * when the warning and the field for a reason appear.
 */
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import { missingControlMaterial, type RequestControlStep } from "@/model/requests/controlSteps";
import type { RequestPhoto } from "@/model/requests/requestDetail";
import { measurementNumber, outsideTolerance, toleranceText } from "@/model/requests/tolerances";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { controlTexts, type ReportStore } from "./reportFields";
import { isUnreadable } from "./reportReadiness";

interface Props {
  form: ReportStore;
  step: RequestControlStep;
  /** The photos of the works that the server has. */
  photos: readonly RequestPhoto[];
}

/**
 * Only used where the step has a tolerance, since without one the measurement is free text with
 * its units.
 */
const unreadable = (measurement: string) => (isUnreadable(measurement) ? "Введите число" : undefined);

/** A step of the work whose measurement or photo has to be shown, or the reason why there is none. */
export function ControlStepBlock({ form, step, photos }: Props) {
  const { colors, text } = useTheme();
  // The fields, both rules and the photo choice below share this one store, so a change in any of
  // them reaches the others.
  const result = controlTexts(form, step);
  const { kind, tolerance } = step;
  const isOutside = useRule(result, ({ measurement }) => {
    const value = measurementNumber(measurement);
    // Compared with null, not by truthiness, so a reading of 0 is checked too. A text that gives
    // no number is not called out of tolerance; the field shows its own error for that. The result
    // only colours and words the caption.
    return !!tolerance && value !== null && outsideTolerance(value, tolerance);
  });
  // Worked out from the current texts, so the field for the reason can come and go while the user
  // types or picks a photo. Hiding it clears nothing here: a reason already typed stays in the
  // store.
  const isMissing = useRule(result, (typed) => missingControlMaterial(step, typed));
  return (
    <View style={styles.block}>
      <Text style={text.label}>{step.step}</Text>
      {tolerance && (
        <FormField
          of={result}
          name="measurementBefore"
          label={`Замер до ремонта, ${tolerance.unit}`}
          keyboardType="numeric"
          maxLength={200}
          error={({ measurementBefore }) => unreadable(measurementBefore)}
        />
      )}
      <Group>
        {kind !== "PHOTO" && (
          <FormField
            of={result}
            name="measurement"
            label={tolerance ? `Замер после ремонта, ${tolerance.unit}` : "Замер и единицы"}
            accessibilityLabel={`Замер · ${step.step}`}
            keyboardType={tolerance ? "numeric" : "default"}
            maxLength={200}
            error={({ measurement }) => (tolerance ? unreadable(measurement) : undefined)}
          />
        )}
        {tolerance && (
          <Text style={[text.caption, isOutside && { color: colors.warn }]}>
            {`${isOutside ? "Вне допуска · " : ""}Допуск ${toleranceText(tolerance)}`}
          </Text>
        )}
      </Group>
      {kind !== "MEASUREMENT" && <PhotoChoice of={result} photos={photos} />}
      {isMissing && (
        <FormField of={result} name="reason" label="Причина отсутствия материала" multiline maxLength={700} />
      )}
    </View>
  );
}

function PhotoChoice({ of: form, photos }: { of: FormStore<"photoId">; photos: readonly RequestPhoto[] }) {
  const { colors, text } = useTheme();
  // One id at most, with an empty text for no choice. If the chosen photo is not among those
  // given, no frame is marked, though the id stays in the store.
  const chosen = useRule(form, ({ photoId }) => photoId);
  return (
    <Group gap="sm">
      <Text style={text.caption}>Выберите фото работ</Text>
      <ScrollView horizontal contentContainerStyle={styles.photos}>
        {photos.map(({ id, url }, index) => (
          <Tap
            key={id}
            aria-label={`Фото работ ${index + 1}`}
            role="checkbox"
            aria-checked={id === chosen}
            onPress={() => {
              // The choice goes through no FormField, so the tap is noted here by hand, before the
              // store changes.
              noteKeystroke();
              // A second tap on the chosen photo takes the choice back; a tap on another replaces
              // it.
              form.fill({ photoId: id === chosen ? "" : id });
            }}
            style={[styles.frame, { borderColor: id === chosen ? colors.blaze : "transparent" }]}
          >
            <AuthImage url={url} style={styles.photo} />
          </Tap>
        ))}
      </ScrollView>
    </Group>
  );
}

/**
 * The frame has its border of 3 even when not chosen, only transparent, so choosing a photo
 * doesn't shift the row.
 */
const styles = StyleSheet.create({
  block: { gap: spacing.lg, paddingTop: spacing.sm },
  photos: { flexDirection: "row", gap: spacing.sm },
  frame: { padding: 2, borderWidth: 3, borderRadius: radius.md },
  photo: { width: 60, height: 60, borderRadius: radius.sm },
});
