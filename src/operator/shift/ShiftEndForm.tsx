/*
 * Gathers the closing report of a shift and offers two ways to hand it in: signed by the foreman,
 * or without a signature when he is absent. Both turn the same typed values into a ShiftEnd
 * through shiftEndRules, add the meter photo, and go to the change that the parent supplies. The
 * rules return null for values that won't do, while endLacks and endReading supply the words for
 * the operator.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { PickedPhotos } from "@/media/PickedPhotos";
import { SignaturePad } from "@/media/SignaturePad";
import type { PickedPhoto } from "@/media/takePhoto";
import { type SignaturePath, signatureError } from "@/model/requests/signatures";
import { ErrorText } from "@/ui/ErrorText";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Suggestions } from "@/ui/Suggestions";
import { useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useMinute } from "@/ui/useMinute";
import type { CurrentShift } from "../currentShift";
import { shiftWorkKinds } from "../queries";
import { SHIFT_LIMITS } from "../shiftLimits";
import { endLacks, endReading, type ShiftEnd, shiftSummary, signedEnd, unsignedEnd } from "./shiftEndRules";

interface Props {
  shift: CurrentShift;
  /**
   * The parent does the sending; the form only builds the body. The photo travels beside the
   * ShiftEnd because the rules know nothing of it.
   */
  change: Change<ShiftEnd & { photo?: PickedPhoto }>;
}

/** The report of a shift, which the customer's foreman signs on the operator's phone. */
export function ShiftEndForm({ shift, change }: Props) {
  const { text } = useTheme();
  // One clock for the summary and for the check of the reading, so that the warning compares the
  // engine hours with the same length of shift that the heading shows.
  const now = useMinute();
  // The hours start blank on purpose of the rules: a blank reading is refused, and the starting
  // one appears merely as a placeholder, so it can't be handed in untouched.
  const form = useForm({ hours: "", workKind: "", volume: "", note: "", name: "", position: "" });
  // Empty until the query has data, or if it fails; the suggestions are then missing, but the work
  // can still be typed.
  const { data: workKinds = [] } = useQuery(shiftWorkKinds());
  // A list because the picker deals in lists; its limit of 1 means that only the first is ever
  // used.
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const [path, setPath] = useState<SignaturePath | null>(null);
  // Under a finger that signs, nothing may scroll.
  const [isSigning, setSigning] = useState(false);
  // Stays null while nothing is drawn, so the pad shows no error before the first touch. A mere
  // dot gives a path and with it the error text.
  const dot = path && signatureError(path);
  // Passes null through, so a refused end stays refused even with a photo. Without a photo the
  // field is undefined.
  const withPhoto = (end: ShiftEnd | null) => end && { ...end, photo: photos[0] };
  return (
    <FormScreen
      scrollEnabled={!isSigning}
      of={form}
      body={(typed) => withPhoto(signedEnd(typed, shift.hoursStart, path))}
      lacks={(typed) => endLacks(typed, shift.hoursStart, path)}
      change={change}
      save="Подписано — закончить смену"
      other={{
        title: "Прораба нет — закончить без подписи",
        // Takes no path: a signature already drawn, like the name and position typed for it, is
        // left out. The reading is checked against the shift's start just as in the signed way.
        body: (typed) => withPhoto(unsignedEnd(typed, shift.hoursStart)),
      }}
    >
      <Lines of={[{ text: shift.machine, kind: "heading" }, shiftSummary(shift, now)]} />
      <FormField
        of={form}
        name="hours"
        label="Моточасы на конец смены"
        keyboardType="number-pad"
        placeholder={`на начало смены — ${shift.hoursStart}`}
        error={({ hours }) => endReading(shift, hours, now).error}
        warning={({ hours }) => endReading(shift, hours, now).warning}
        style={styles.reading}
      />
      <Group gap="sm">
        <FormField
          of={form}
          name="workKind"
          label="Что делали"
          placeholder="Разработка котлована"
          maxLength={SHIFT_LIMITS.WORK_KIND_MAX}
        />
        <Suggestions options={workKinds.slice(0, 6)} onPick={(workKind) => form.fill({ workKind })} />
      </Group>
      <FormField
        of={form}
        name="volume"
        label="Объём (по желанию)"
        placeholder="420 м³ или 14 рейсов"
        maxLength={SHIFT_LIMITS.VOLUME_MAX}
      />
      <FormField
        of={form}
        name="note"
        label="Заметка (по желанию)"
        placeholder="Перегон на участок Б в 15:00"
        multiline
        maxLength={SHIFT_LIMITS.NOTE_MAX}
      />
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото счётчика" />
      <Group>
        <Text role="heading" style={text.heading}>
          Подпись прораба заказчика
        </Text>
        <Text style={text.secondary}>
          Передайте телефон прорабу: ФИО, должность и подпись пальцем. Связь не нужна.
        </Text>
      </Group>
      <FormField of={form} name="name" label="ФИО" placeholder="Лобанов Пётр Сергеевич" />
      <FormField of={form} name="position" label="Должность" placeholder="прораб" />
      <Group>
        <SignaturePad onChange={setPath} onActive={setSigning} />
        {dot && <ErrorText text={dot} />}
      </Group>
    </FormScreen>
  );
}

const styles = StyleSheet.create({ reading: { textAlign: "right" } });
