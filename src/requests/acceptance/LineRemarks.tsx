/*
 * Shows the lines of an act as checkboxes and opens the remark fields under each ticked one. The
 * state belongs to the caller and comes in two parts: note texts in the form store, and the other
 * answers in ticked, both under the line's key. Changes to ticked go up as functions of its
 * current value, so a photo that arrives late does not undo what was ticked meanwhile.
 */
import { StyleSheet, Text, View } from "react-native";
import { PickedPhotos } from "@/media/PickedPhotos";
import { dots } from "@/model/text/texts";
import { Check } from "@/ui/Check";
import { Choice } from "@/ui/Choice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { SwitchRow } from "@/ui/SwitchRow";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { useAcceptanceReviews } from "./queries";
import { mayHavePhoto, type TickedLines, toggled, withNotes } from "./returnRules";
import { ACCEPTANCE_REVIEW_LIMIT, type AcceptanceLine, isVisitLine, VISIT_EVIDENCE_LABELS } from "./reviews";

interface Props {
  requestId: string;
  /** By the lines' keys. */
  notes: FormStore;
  /**
   * Presence of the key is what counts as ticked; an entry without any answers still opens its
   * fields.
   */
  ticked: TickedLines;
  /** Asked with the lines of that moment: a photo may take its time, and others are ticked meanwhile. */
  onTick(change: (ticked: TickedLines) => TickedLines): void;
}

/** The lines of the act, each of which can be remarked. */
export function LineRemarks({ requestId, ...form }: Props) {
  const { text } = useTheme();
  const reviews = useAcceptanceReviews(requestId, true);
  return (
    <View style={styles.lines}>
      <Text style={text.caption}>Замечания к акту</Text>
      <Loaded of={reviews} wait={<Spinner />} retryTells retry="Повторить загрузку строк">
        {({ lines }) => lines.map((line) => <LineBox key={line.key} line={line} {...form} />)}
      </Loaded>
    </View>
  );
}

function LineBox({ line, notes, ticked, onTick }: Omit<Props, "requestId"> & { line: AcceptanceLine }) {
  const { colors } = useTheme();
  const { key, label, value } = line;
  const isTicked = key in ticked;
  // Both parts change together: the note is emptied whether the line is being ticked or unticked,
  // so old text does not return with the next tick.
  const toggle = () => {
    notes.fill({ [key]: "" });
    onTick((now) => toggled(now, key));
  };
  return (
    <View style={[styles.box, { borderColor: isTicked ? colors.blaze : colors.iron }]}>
      <Check label={dots(label, value)} checked={isTicked} onPress={toggle} />
      {isTicked && <RemarkFields line={line} notes={notes} ticked={ticked} onTick={onTick} />}
    </View>
  );
}

/**
 * NOTE exists only for the choice on screen. It is stored as an undefined visitEvidence, and an
 * undefined one is shown as NOTE.
 */
const EVIDENCE = [
  { value: "NOTE", label: "Уточнение" },
  { value: "PHOTO", label: VISIT_EVIDENCE_LABELS.PHOTO },
  { value: "MEASUREMENT", label: VISIT_EVIDENCE_LABELS.MEASUREMENT },
] as const;

function RemarkFields({ line, notes, ticked, onTick }: Omit<Props, "requestId"> & { line: AcceptanceLine }) {
  const { key } = line;
  // The empty object covers a line without an entry, so each answer then reads as undefined.
  const { photo, visitEvidence, requiresRemeasurement } = ticked[key] ?? {};
  // Merges one answer into the line as it is at that moment. If the line holds a photo and a new
  // measurement is asked for, it ends up with both. A line that was unticked in the meantime is
  // left out, so a late photo cannot tick it again.
  const change = (part: TickedLines[string]) =>
    onTick((now) => (key in now ? { ...now, [key]: { ...now[key], ...part } } : now));
  // The rule needs the whole picture, so the typed notes are first joined with the ticked answers.
  // It follows the typing, and the photo field may come or go with it.
  const takesPhoto = useRule(notes, (typed) => mayHavePhoto(withNotes(ticked, typed), key));
  return (
    <>
      {isVisitLine(line) && (
        <Choice
          label="Что запросить по выезду"
          value={visitEvidence ?? "NOTE"}
          options={EVIDENCE}
          onChange={(asked) => change({ visitEvidence: asked === "NOTE" ? undefined : asked })}
        />
      )}
      {line.measurement !== undefined && (
        <SwitchRow
          label="Запросить повторный замер"
          value={!!requiresRemeasurement}
          onChange={(on) => change({ requiresRemeasurement: on })}
        />
      )}
      <FormField of={notes} name={key} label="Замечание" multiline maxLength={ACCEPTANCE_REVIEW_LIMIT.NOTE} />
      {takesPhoto && (
        <PickedPhotos
          photos={photo ? [photo] : []}
          onChange={([picked]) => change({ photo: picked })}
          limit={1}
          label="Фото к замечанию"
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  lines: { gap: spacing.sm },
  box: {
    gap: spacing.lg,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
