/*
 * Changes one day of an engineer, either with a single press that switches it between working day
 * and day off, or through an editor of its hours and note. Both ways go through the same `save`,
 * so they share its busy state and its errors. The parent decides whether the editor is open, and
 * a finished change calls `close`.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, holds } from "@/core/taken";
import { numberError } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { ENGINEER_DAY_NOTE_MAX } from "../dayLoad";
import type { EngineerDay, EngineerDayEntry } from "../engineerDays";
import { dayEntry, dayTyped } from "./dayRules";
import { ownDays } from "./loadQueries";

interface Props {
  /**
   * The stored day; it supplies the editor's first values and the fields that the day-off button
   * leaves as they are.
   */
  day: EngineerDay;
  /** With which the days on screen were asked for. */
  from: string | null;
  usual: string;
  isOpen: boolean;
  toggle(): void;
  close(): void;
}

/** Makes a day free, or opens the editor of its hours. */
export function DayActions({ day, from, usual, isOpen, toggle, close }: Props) {
  // The day-off button sends a whole entry, so the stored `extraHours` and `note` go along
  // unchanged. Only the capacity differs: 0 makes a day off, and null brings back the usual hours.
  const { date, dayOff, extraHours, note } = day;
  // A day off has no capacity field in the editor, so it is not listed among the shown ones.
  const shown = dayOff ? ["extraHours", "note"] : ["extraHours", "note", "capacityHours"];
  const save = useChange({
    send: (entry: EngineerDayEntry, { user = "" }) =>
      api<unknown>(at("engineer-days", user, date), { method: "PUT", body: entry }),
    // The change counts as taken when the days asked for with this `from` include the date with
    // the sent values. `from` must therefore be the one the screen used, or a different period
    // would be searched.
    taken: (entry) =>
      holds(ownDays(from), ({ days }) => days.some((now) => now.date === date && hasKept(now, entry))),
    refresh: [["engineer-days"]],
    fields: isOpen ? shown : [],
    refused: ["Не сохранено", "Нет связи — попробуйте ещё раз"],
    done: close,
  });
  return (
    <>
      <SideBySide>
        <PrimaryButton
          secondary
          title={dayOff ? "Рабочий день" : "Выходной"}
          busy={save.busy}
          onPress={() => save.run({ extraHours, note, capacityHours: dayOff ? null : 0 })}
        />
        <PrimaryButton
          secondary
          title={isOpen ? "Свернуть" : "Часы и вне КАЛВОР"}
          disabled={save.busy}
          onPress={toggle}
        />
      </SideBySide>
      {isOpen && <DayEditor day={day} usual={usual} save={save} />}
    </>
  );
}

/**
 * `dayEntry` returns null for hours it can't read, so there is no body to send. It is told of the
 * day off because the capacity must then stay 0 without a field for it.
 */
function DayEditor({ day, usual, save }: Pick<Props, "day" | "usual"> & { save: Change<EngineerDayEntry> }) {
  const form = useForm(dayTyped(day));
  return (
    <Form of={form} body={(typed) => dayEntry(typed, day.dayOff)} change={save} save="Сохранить">
      <FormField
        of={form}
        name="extraHours"
        label="Занят вне заявок КАЛВОР, ч"
        keyboardType="decimal-pad"
        error={({ extraHours }) => numberError(extraHours)}
      />
      <FormField
        of={form}
        name="note"
        label="Комментарий"
        placeholder="Заказчик не в КАЛВОР"
        maxLength={ENGINEER_DAY_NOTE_MAX}
      />
      {!day.dayOff && (
        <FormField
          of={form}
          name="capacityHours"
          label="Рабочих часов в этот день"
          placeholder={`обычно ${usual}`}
          keyboardType="decimal-pad"
          error={({ capacityHours }) => numberError(capacityHours)}
        />
      )}
    </Form>
  );
}
