/*
 * Shows whether the company takes new work and lets it change that. A query supplies the setting;
 * once it is loaded, the folded form turns it into texts, reads them back on saving and sends what
 * changed as a PATCH. The server's answer then fills the form again. Dates are shown and read in
 * the time zone that comes with the setting, not in one picked here.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatDateTimeInput, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Fold } from "@/ui/Fold";
import { Form } from "@/ui/Form";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { SwitchRow } from "@/ui/SwitchRow";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { exchangeAvailability } from "../queries";
import { isSameMoment, readMoment } from "../typedMoments";
import type { ExchangeAvailability } from "./availability";

/** Whether customers can count on the company now. */
export function ExchangeAvailabilitySettings() {
  const { text } = useTheme();
  // The pause caption stands outside the fold, so a paused company is told so without opening the
  // settings.
  const setting = useQuery(exchangeAvailability());
  return (
    <Section title="Доступность на бирже">
      {setting.data?.paused && <Text style={text.caption}>Новые отклики на паузе</Text>}
      <Fold title="Настроить доступность" openTitle="Свернуть настройки">
        <Loaded of={setting} retry="Повторить загрузку">
          {(current) => <AvailabilityForm current={current} />}
        </Loaded>
      </Fold>
    </Section>
  );
}

/**
 * The form keeps the switch as text beside the typed date: this word for on, an empty string for
 * off. Filling the form, reading it and drawing the switch have to agree on it.
 */
const PAUSED = "yes";
const textsOf = ({ paused, availableFrom, timeZone }: ExchangeAvailability) => ({
  paused: paused ? PAUSED : "",
  availableFrom: formatDateTimeInput(availableFrom, timeZone),
});

/**
 * The time zone is needed to show and read the date but is no part of what can be sent.
 */
type Setting = Omit<ExchangeAvailability, "timeZone">;
const sentIn = ({ paused, availableFrom }: ExchangeAvailability): Setting => ({ paused, availableFrom });

function AvailabilityForm({ current }: { current: ExchangeAvailability }) {
  const { timeZone } = current;
  const form = useForm(textsOf(current));
  // Undefined means that the text can't be read as a moment. The field's error and the body below
  // both go by it, so what is marked as wrong isn't sent.
  const read = (typed: string) => readMoment(typed, timeZone, current.availableFrom);
  const edits = useEdits({ record: exchangeAvailability(), shown: sentIn(current), bodyIn: sentIn });
  const save = useChange({
    send: (changes: Partial<Setting>, { user }) =>
      edits.send(changes, (body) =>
        api<ExchangeAvailability>(at("exchange", "availability"), { method: "PATCH", body, user }),
      ),
    // A field that wasn't changed is absent from the body and counts as matching. After sending {
    // paused: true } only `paused` is compared, whatever the date. Dates are compared as moments,
    // since one moment can be written in several ways.
    taken: ({ paused, availableFrom }) =>
      holds(
        exchangeAvailability(),
        (now) =>
          (paused === undefined || now.paused === paused) &&
          (availableFrom === undefined || isSameMoment(now.availableFrom, availableFrom)),
      ),
    refused: ["Не удалось сохранить", "Проверьте связь"],
    // Filled from the answer and not from what was typed, so the form shows what the server holds
    // now.
    done: (answer) => {
      form.fill(textsOf(answer));
      void tell("Доступность сохранена");
    },
  });
  return (
    <Form
      of={form}
      body={({ paused, availableFrom }) => {
        // An unreadable date holds back the whole body, even if only the switch was moved.
        const from = read(availableFrom);
        return from === undefined ? null : edits.changed({ paused: paused === PAUSED, availableFrom: from });
      }}
      change={save}
      save="Сохранить доступность"
    >
      <SwitchRow
        label="Приостановить новые отклики"
        value={useRule(form, ({ paused }) => paused === PAUSED)}
        onChange={(paused) => form.fill({ paused: paused ? PAUSED : "" })}
      />
      <DateField
        withTime
        of={form}
        name="availableFrom"
        label={`Ближайший выезд${zoneHint(timeZone)}`}
        error={({ availableFrom }) =>
          read(availableFrom) === undefined ? "Укажите дату и время в формате ДД.ММ.ГГГГ ЧЧ:ММ" : undefined
        }
      />
    </Form>
  );
}
