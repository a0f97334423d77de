/*
 * Draws the materials part of the visit form: a note, photos to hand over, a checklist and parts
 * from the request's reserve. Words and quantities are written straight to the form store under
 * computed names, while photo ids, carried items and the kinds of new items go through choose. A
 * new checklist item is thus split in two: its key and kind in chosen, its label in the form under
 * checkName(key). The same key must be used for both halves.
 */
import { Fragment } from "react";
import { StyleSheet, Text, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import {
  carryCheckKey,
  emptyVisitCheck,
  FOLLOW_UP_PHOTO_LIMIT,
  VISIT_CHECK_CHOICES,
} from "@/model/requests/followUpRules";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { ErrorText } from "@/ui/ErrorText";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import {
  type Chosen,
  checkName,
  hasWrongQuantity,
  type Planned,
  partLabel,
  partName,
  partRows,
  photoChoices,
  placesLeft,
} from "./planRules";

interface Props {
  form: FormStore;
  chosen: Chosen;
  /**
   * Takes the whole choice and not a patch, so callers spread the current one first; otherwise
   * picking a photo would drop the checklist.
   */
  choose(chosen: Chosen): void;
  planned: Planned;
}

/** What the engineer is handed for a visit: words, photos, a checklist and parts. */
export function PreparationFields(props: Props) {
  const { text } = useTheme();
  return (
    <>
      <Text role="heading" style={[text.label, styles.heading]}>
        Материалы и запчасти для выезда
      </Text>
      <FormField of={props.form} name="note" label="Что проверить на месте" multiline maxLength={500} />
      <PhotoFields {...props} />
      <ChecklistFields {...props} />
      <PartFields {...props} />
    </>
  );
}

/**
 * Returns a new list and leaves the given one as it was, which state needs to notice the change.
 * With a and b listed, toggling a leaves b; toggling a again gives b, a, so a returning item goes
 * to the end.
 */
const toggled = (list: readonly string[], item: string) =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];

/**
 * At the limit only the photos not yet chosen are disabled. Chosen ones can still be taken out,
 * which makes room again.
 */
function PhotoFields({ chosen, choose, planned }: Props) {
  const { photoIds } = chosen;
  return photoChoices(planned).map(({ id, url, name }) => {
    const isChosen = photoIds.includes(id);
    return (
      <View key={id} style={styles.photoRow}>
        <AuthImage url={url} style={styles.thumb} />
        <View style={styles.photoButton}>
          <PrimaryButton
            secondary
            title={`${isChosen ? "Убрать" : "Выбрать"} · ${name}`}
            disabled={!isChosen && photoIds.length >= FOLLOW_UP_PHOTO_LIMIT}
            onPress={() => choose({ ...chosen, photoIds: toggled(photoIds, id) })}
          />
        </View>
      </View>
    );
  });
}

function ChecklistFields({ form, chosen, choose, planned: { board, visit } }: Props) {
  const { text } = useTheme();
  const { checks, carried } = chosen;
  const { openChecks = [] } = board;
  // New items and carried ones draw on the same places, so one flag closes both the add button and
  // the buttons that carry an item over. The test is <= 0, so a checklist already above the limit
  // counts as full too.
  const isFull = placesLeft(chosen, visit) <= 0;
  const addCheck = () => {
    // One above the highest key in use; the -1 makes the first key 0 and keeps Math.max from
    // giving -Infinity for an empty list. Keys 0 and 2 give 3, so an item never shares a key with
    // another on the list.
    const key = Math.max(-1, ...checks.map((check) => check.key)) + 1;
    const { label, kind } = emptyVisitCheck();
    const name = checkName(key);
    // Removing an item leaves its text in the form. If keys 0, 1 and 2 lose the last one, the next
    // item gets key 2 again, so its text must be reset here or the removed label would come back.
    form.fill({ [name]: label });
    choose({ ...chosen, checks: [...checks, { key, kind }] });
  };
  return (
    <>
      <Group>
        <Text role="heading" style={[text.label, styles.heading]}>
          Чек-лист выезда
        </Text>
        <Lines of={(visit?.handover?.carriedChecks ?? []).map(({ label }) => `Перенесено · ${label}`)} />
      </Group>
      {openChecks.length > 0 && (
        <Text role="heading" style={[text.label, styles.heading]}>
          Открытые пункты прошлых выездов
        </Text>
      )}
      {openChecks.map((check) => {
        // The key made from the item is what goes into chosen.carried, so it serves both as the
        // mark of a carried item and as the React key.
        const key = carryCheckKey(check);
        const isCarried = carried.includes(key);
        return (
          <PrimaryButton
            key={key}
            secondary
            title={dots(isCarried ? "Убрать" : "Перенести", check.label, check.reason)}
            disabled={!isCarried && isFull}
            onPress={() => choose({ ...chosen, carried: toggled(carried, key) })}
          />
        );
      })}
      {checks.map(({ key, kind }, index) => (
        <Fragment key={key}>
          <FormField of={form} name={checkName(key)} label={`Пункт ${index + 1}`} maxLength={160} />
          <Choice
            label="Что приложить"
            value={kind}
            options={VISIT_CHECK_CHOICES}
            onChange={(next) =>
              choose({
                ...chosen,
                checks: checks.map((check) => (check.key === key ? { key, kind: next } : check)),
              })
            }
          />
          <PrimaryButton
            secondary
            title="Убрать пункт"
            onPress={() => choose({ ...chosen, checks: checks.filter((check) => check.key !== key) })}
          />
        </Fragment>
      ))}
      <PrimaryButton secondary title="Добавить пункт проверки" disabled={isFull} onPress={addCheck} />
    </>
  );
}

function PartFields({ form, planned }: Props) {
  const { text } = useTheme();
  const rows = partRows(planned);
  // Stands before the early return because hooks must run in the same order on each render, even
  // when there are no rows. One message covers all the rows together.
  const isWrong = useRule(form, (typed) => hasWrongQuantity(rows, typed));
  if (rows.length === 0) return null;
  return (
    <>
      <Text role="heading" style={[text.label, styles.heading]}>
        Запчасти из резерва заявки
      </Text>
      {rows.map((row) => (
        <FormField
          key={partName(row)}
          of={form}
          name={partName(row)}
          label={partLabel(row)}
          keyboardType="decimal-pad"
        />
      ))}
      {isWrong && <ErrorText text="Количество превышает доступный резерв или введено неверно" />}
    </>
  );
}

const styles = StyleSheet.create({
  heading: { paddingTop: spacing.sm },
  photoRow: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  thumb: { width: 72, height: 54, borderRadius: radius.sm },
  photoButton: { flex: 1 },
});
