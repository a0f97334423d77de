/*
 * Edits the company's requisites and time zone and sends only what was changed. The stored
 * settings become form values through requisitesForm; requisitesBody turns what is typed back into
 * a body, and edits reduces that to the differences for a PATCH. The legal form chosen on screen
 * decides which registration numbers are asked for. After saving, the session gets the time zone,
 * cached queries are refreshed, and the user is told what acts still lack.
 */
import { useQueryClient } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { keeps } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { CompanySettings } from "@/model/company/companyBodies";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import type { FormStore } from "@/ui/formStore";
import { SwitchRow } from "@/ui/SwitchRow";
import { spacing, useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { companySettings } from "../queries";
import {
  legalForms,
  NAME_MIN,
  type RequisitesBody,
  requisiteNames,
  requisitesBody,
  requisitesForm,
} from "./requisitesRules";
import { TimeZoneField } from "./TimeZoneField";

/**
 * Handed to useChange as the fields that the server may refuse. The names have to match those of
 * the form fields below.
 */
const FIELDS = [
  "name",
  "legalForm",
  "inn",
  "kpp",
  "ogrn",
  "address",
  "actualAddress",
  "phone",
  "bankName",
  "bik",
  "corrAccount",
  "bankAccount",
];
/** A company is registered, and has its bank, as a whole. */
const TOGETHER = [
  ["legalForm", "inn", "kpp", "ogrn"],
  ["bankName", "bik", "corrAccount", "bankAccount"],
] as const;
/**
 * Takes the stored company through the same two conversions as the typed values. An untouched form
 * then yields the same body as the record, and differences made by the conversion alone do not
 * look like edits.
 */
const sentIn = (company: CompanySettings) => requisitesBody(requisitesForm(company));
const DIGITS = { keyboardType: "number-pad" } as const;

export function RequisitesForm({ company }: { company: CompanySettings }) {
  const { text, tone } = useTheme();
  const queries = useQueryClient();
  const { changeTimeZone } = useSession();
  const leave = useLeave();
  const form = useForm(requisitesForm(company));
  // Follows the choice as it is made, before any saving. LEGAL asks for inn, kpp and ogrn;
  // SELF_EMPLOYED for inn alone; any other form for inn and ogrn, the latter labelled ОГРНИП.
  // Labels and digit counts in the placeholders change with it.
  const legalForm = useRule(form, (typed) => typed.legalForm);
  // shown is the body as this screen displays it, and bodyIn makes the same kind of body from a
  // settings record. Both go through sentIn, so the two can be compared field by field.
  const edits = useEdits({
    record: companySettings(),
    shown: sentIn(company),
    bodyIn: sentIn,
    together: TOGETHER,
  });
  const save = useChange({
    // Goes through edits.send instead of calling the API directly, so the body that is patched is
    // the one edits hands to the callback. The user comes from the context of the change.
    send: (changes: Partial<RequisitesBody>, { user }) =>
      edits.send(changes, (body) => api<CompanySettings>(at("company"), { method: "PATCH", body, user })),
    taken: (changes) => keeps(companySettings(), changes),
    refresh: [["company"]],
    fields: FIELDS,
    refused: ["Не сохранено", "Повторите"],
    // Works from the saved answer, because company still holds the values from before the save.
    // The message about missing requisites would otherwise name fields that have just been filled
    // in.
    done: (saved) => {
      changeTimeZone(saved.timeZone);
      // Called without a filter, so it marks the queries outside ["company"] stale as well. It is
      // not awaited, and the empty catch keeps a failed refetch from surfacing as an unhandled
      // rejection after the save has succeeded.
      queries.invalidateQueries().catch(() => {});
      tell(
        "Сохранено",
        saved.missingRequisites.length === 0
          ? "Реквизиты заполнены — акты будут полными"
          : `Для актов ещё не хватает: ${requisiteNames(saved.missingRequisites)}`,
      );
      // Comes last, after the time zone and the message have been dealt with, and runs only when
      // the save went through.
      leave();
    },
  });
  // Read from the stored company and not from the typed values, so the warning stays while the
  // user types and changes only with a new record.
  const lacks = company.missingRequisites;
  // body returns the differences, not the whole form. The name is the one field checked for length
  // here before sending.
  return (
    <FormScreen
      of={form}
      body={(typed) => edits.changed(requisitesBody(typed))}
      lacks={({ name }) => [tooShort(name, NAME_MIN, "название")]}
      change={save}
      save="Сохранить"
    >
      {lacks.length > 0 ? (
        <Text
          style={[text.secondary, tone.warn]}
        >{`В акте будет «не заполнено»: ${requisiteNames(lacks)}`}</Text>
      ) : (
        <Text style={text.secondary}>Попадают в шапку каждого акта</Text>
      )}
      <FormField of={form} name="name" label="Название" />
      <FormChoice of={form} name="legalForm" label="Форма" options={legalForms(company.mode)} />
      <FormField
        of={form}
        name="inn"
        label="ИНН"
        placeholder={legalForm === "LEGAL" ? "10 цифр" : "12 цифр"}
        {...DIGITS}
      />
      {legalForm === "LEGAL" && (
        <FormField of={form} name="kpp" label="КПП" placeholder="9 цифр" {...DIGITS} />
      )}
      {legalForm !== "SELF_EMPLOYED" && (
        <FormField
          of={form}
          name="ogrn"
          label={legalForm === "LEGAL" ? "ОГРН" : "ОГРНИП"}
          placeholder={legalForm === "LEGAL" ? "13 цифр" : "15 цифр"}
          {...DIGITS}
        />
      )}
      <FormField
        of={form}
        name="address"
        label="Юридический адрес — в шапке акта"
        placeholder="170000, Тверь, ул. Заводская, 1"
      />
      <ActualAddress of={form} />
      <FormField of={form} name="phone" label="Телефон" keyboardType="phone-pad" />
      <Text style={[text.caption, styles.note]}>
        Банк — по желанию: строкой в шапке акта, для счёта на оплату обязателен
      </Text>
      <FormField of={form} name="bankName" label="Банк" placeholder="Банк «Заречный»" />
      <FormField of={form} name="bik" label="БИК" placeholder="9 цифр" {...DIGITS} />
      <FormField of={form} name="corrAccount" label="Корр. счёт" placeholder="30101…, 20 цифр" {...DIGITS} />
      <FormField
        of={form}
        name="bankAccount"
        label="Расчётный счёт"
        placeholder="20 цифр — сверим с БИК"
        {...DIGITS}
      />
      <Text style={[text.caption, styles.note]}>Часовой пояс — в нём сроки и дата в акте</Text>
      <TimeZoneField of={form} />
    </FormScreen>
  );
}

/**
 * sameAddress exists beside the address as a form value of its own, "yes" or empty. Switching it
 * on only hides the field: fill is given sameAddress alone, and what was typed as the actual
 * address is not part of that call.
 */
function ActualAddress({ of: form }: { of: FormStore<"actualAddress" | "sameAddress"> }) {
  const isSame = useRule(form, ({ sameAddress }) => !!sameAddress);
  return (
    <>
      <View>
        <SwitchRow
          label="Фактический адрес совпадает с юридическим"
          value={isSame}
          onChange={(on) => form.fill({ sameAddress: on ? "yes" : "" })}
        />
      </View>
      {!isSame && (
        <FormField
          of={form}
          name="actualAddress"
          label="Фактический адрес — где работаете"
          placeholder="Тверь, Промышленный проезд, 4, бокс 2"
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  note: { paddingTop: spacing.sm },
});
