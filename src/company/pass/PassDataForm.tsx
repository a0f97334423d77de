/*
 * Lets a user fill in or change the data for his passes. passForm spreads the stored data into
 * flat text fields, the rows below edit them through one form store, and passBody builds the
 * request from them on saving. The summary that the server answers goes into the query cache, and
 * then the form closes. A caller with data on the server has to hand them over in full, since null
 * opens an empty form.
 */
import { useQueryClient } from "@tanstack/react-query";
import { type KeyboardTypeOptions, StyleSheet, Text } from "react-native";
import { api } from "@/core/api";
import { OfflineError } from "@/core/errors";
import { putAnswer } from "@/core/putAnswer";
import { tell } from "@/device/dialogs";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Refusal } from "@/ui/Refusal";
import { SwitchRow } from "@/ui/SwitchRow";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { passPath, passSummary } from "./passQueries";
import type { PassData, PassSummary } from "./passRecords";
import { type PassBody, type PassTyped, passBody, passForm } from "./passRules";

/**
 * close serves both ways out: it is the cancel action and also runs after a successful save.
 */
interface Props {
  userId: string;
  data: PassData | null;
  close(): void;
}

interface FieldRow {
  /**
   * One string does three jobs: the key in the form store, the React key, and an entry in the list
   * of fields given to useChange.
   */
  name: keyof PassTyped;
  label: string;
  placeholder?: string;
  keyboardType?: KeyboardTypeOptions;
  isDate?: boolean;
}

const NUMBERS = { keyboardType: "number-pad" } as const;

const PASSPORT_FIELDS: FieldRow[] = [
  { name: "birthDate", label: "Дата рождения", placeholder: "12.03.1985", isDate: true },
  { name: "passport.series", label: "Серия паспорта", placeholder: "28 10", ...NUMBERS },
  { name: "passport.number", label: "Номер", placeholder: "123456", ...NUMBERS },
  { name: "passport.issuedBy", label: "Кем выдан", placeholder: "УМВД России по Тверской области" },
  { name: "passport.issuedAt", label: "Дата выдачи", placeholder: "12.05.2010", isDate: true },
  { name: "passport.divisionCode", label: "Код подразделения", placeholder: "690-001", ...NUMBERS },
];
const VEHICLE_FIELDS: FieldRow[] = [
  { name: "vehicle.make", label: "Марка", placeholder: "Lada" },
  { name: "vehicle.model", label: "Модель", placeholder: "Largus" },
  { name: "vehicle.color", label: "Цвет", placeholder: "белый" },
  { name: "vehicle.plate", label: "Госномер", placeholder: "А123АА 69" },
];
const CONSENT =
  "Согласен на обработку моих паспортных данных и передачу их охране объектов для оформления пропусков";

/** The summary that comes back is all that tells of the change. */
function assertSummary(answer: unknown): void {
  // Object() turns null or undefined into an empty object, so reading filled cannot throw by
  // itself. An answer such as a plain text page has no boolean filled and is treated like a lost
  // connection, not as a saved change.
  if (typeof Object(answer).filled !== "boolean") throw new OfflineError();
}

export function PassDataForm({ userId, data, close }: Props) {
  const { text } = useTheme();
  const queries = useQueryClient();
  // The consent switch starts off even when data exist, because passForm leaves consent empty. It
  // has to be given again with each save.
  const form = useForm(passForm(data));
  const save = useChange({
    send: async (body: PassBody) => {
      const summary = await api<PassSummary>(passPath(userId), { method: "PUT", body, judge: assertSummary });
      // Stored under the key that the pass screen reads, so the new masked passport and car can
      // show there without waiting for another request.
      putAnswer(queries, passSummary(userId).queryKey, summary);
    },
    // The summary shows too little to tell one version of the data from another.
    taken: "repeatable",
    refresh: [passSummary(userId).queryKey],
    fields: [...PASSPORT_FIELDS, ...VEHICLE_FIELDS, { name: "consent" }].map(({ name }) => name),
    refused: ["Не сохранено", "Проверьте связь"],
    done: () => {
      tell("Сохранено", "Данные для пропуска сохранены");
      close();
    },
  });
  // The two tables of rows are drawn by the same component; only the heading for the car stands
  // between them.
  return (
    <FormScreen of={form} body={passBody} change={save} save="Сохранить" cancel={close}>
      <Fields of={form} rows={PASSPORT_FIELDS} />
      <Text style={[text.label, styles.part]}>Автомобиль — если ездите на объекты на своей машине</Text>
      <Fields of={form} rows={VEHICLE_FIELDS} />
      <Consent of={form} />
    </FormScreen>
  );
}

/**
 * isDate is taken out here so that it only chooses the component and is not passed on as a prop.
 * The remaining label, placeholder and keyboard type go through as they are. Capitals are switched
 * on for the plate alone.
 */
function Fields({ of: form, rows }: { of: FormStore<keyof PassTyped>; rows: readonly FieldRow[] }) {
  return rows.map(({ name, isDate, ...field }) =>
    isDate ? (
      <DateField key={name} of={form} name={name} {...field} />
    ) : (
      <FormField
        key={name}
        of={form}
        name={name}
        {...field}
        autoCapitalize={name === "vehicle.plate" ? "characters" : undefined}
      />
    ),
  );
}

/**
 * The store holds text, so the switch is kept as "yes" or an empty string, and passBody makes a
 * boolean of it. The refusal is placed by hand, since a switch row is not a form field with its
 * own name.
 */
function Consent({ of: form }: { of: FormStore<"consent"> }) {
  return (
    <Group>
      <SwitchRow
        label={CONSENT}
        value={useRule(form, ({ consent }) => !!consent)}
        onChange={(on) => form.fill({ consent: on ? "yes" : "" })}
      />
      <Refusal of="consent" />
    </Group>
  );
}

const styles = StyleSheet.create({ part: { paddingTop: spacing.sm } });
