/*
 * Edits the three company-wide rates: the price of a labour hour, the markup on parts and the VAT
 * rate. The settings are read first and turned into texts, because the form holds nothing but
 * strings. On each check `tariffBody` parses the texts back, and `edits` sets the result beside
 * the stored settings before a PATCH goes to the company. A saved change refreshes the company
 * queries, tells the user and leaves the screen.
 */
import { companySettings } from "@/company/queries";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { keeps } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { CompanySettings } from "@/model/company/companyBodies";
import { AdminOnly } from "@/ui/AdminOnly";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { RecordScreen } from "@/ui/RecordScreen";
import { Refusal } from "@/ui/Refusal";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useFresh } from "@/ui/useFresh";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { type Tariffs, tariffBody, tariffError, tariffTexts, vatOptions } from "./tariffRules";

/** The prices that the platform puts into a request's cost. */
export function TariffsScreen() {
  // The settings are read by the inner component, so the query starts only once `AdminOnly` draws
  // its children.
  return (
    <AdminOnly permission="company:write" title="Тарифы для актов">
      <TariffsScreenContent />
    </AdminOnly>
  );
}

function TariffsScreenContent() {
  // The form takes its first texts from these settings, so it is drawn inside `RecordScreen`,
  // which hands them over.
  const company = useFresh(companySettings());
  return <RecordScreen of={company}>{(settings) => <TariffsForm company={settings} />}</RecordScreen>;
}

/**
 * Stored settings take the same way through texts as typed ones, so both sides are compared in one
 * shape: a rate that is absent becomes an empty text and then null, just as a cleared field does.
 */
const sentIn = (company: CompanySettings) => tariffBody(tariffTexts(company));

function TariffsForm({ company }: { company: CompanySettings }) {
  const leave = useLeave();
  const form = useForm(tariffTexts(company));
  const edits = useEdits({ record: companySettings(), shown: sentIn(company), bodyIn: sentIn });
  const save = useChange({
    send: (changes: Partial<Tariffs>, { user }) =>
      edits.send(changes, (body) => api<CompanySettings>(at("company"), { method: "PATCH", body, user })),
    taken: (changes) => keeps(companySettings(), changes),
    refresh: [["company"]],
    fields: ["laborRate", "partsMarkupPercent", "vatRate"],
    refused: ["Не сохранено", "Повторите"],
    // The dialog is not awaited, so `leave` runs at once and does not depend on the user closing
    // the message.
    done: () => {
      void tell("Сохранено", "Тарифы подставятся в стоимость следующих заявок");
      leave();
    },
  });
  // Held as text, like the option values it is compared with; a stored null is the empty text. The
  // options below are built from the stored rate and not from this one, so a company with 20 % can
  // tap another rate and still go back before saving.
  const vatRate = useRule(form, (typed) => typed.vatRate);
  return (
    <FormScreen of={form} body={(typed) => edits.changed(tariffBody(typed))} change={save} save="Сохранить">
      <Lines
        of={[
          "Подставляются при расчёте стоимости. В закрытой заявке сохраняется значение на момент закрытия.",
        ]}
      />
      <FormField
        of={form}
        name="laborRate"
        label="Стоимость нормо-часа, ₽"
        placeholder="Не тарифицируется"
        keyboardType="decimal-pad"
        error={(typed) => tariffError(typed.laborRate, 2500)}
      />
      <FormField
        of={form}
        name="partsMarkupPercent"
        label="Наценка на запчасти со склада, %"
        placeholder="Без наценки"
        keyboardType="decimal-pad"
        error={(typed) => tariffError(typed.partsMarkupPercent, 15)}
      />
      <Group gap="sm" role="radiogroup" aria-label="Ставка НДС">
        <Lines of={[{ text: "Ставка НДС", kind: "caption" }]} />
        {vatOptions(company.vatRate).map(({ value, label }) => (
          <OptionRow
            key={value}
            title={label}
            selected={value === vatRate}
            onPress={() => form.fill({ vatRate: value })}
          />
        ))}
        <Refusal of="vatRate" />
      </Group>
    </FormScreen>
  );
}
