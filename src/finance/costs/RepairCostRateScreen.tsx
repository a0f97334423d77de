/*
 * Lets a service centre's administrator see and change the internal hourly rate. The screen checks
 * the session first, then reads the stored rate and hands it to a form. The form holds the rate as
 * text, which rateText writes and rateBody reads back, and sends it with PUT. After a save the
 * answer refills the field, and a note confirms it until the text is changed again.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { keeps } from "@/core/taken";
import type { RepairRate } from "@/model/finance/repairCosts";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { repairCostRate } from "./costRecords";
import { rateBody, rateText } from "./costRules";

/** What an hour of an engineer costs the service. */
export function RepairCostRateScreen() {
  const { user } = useSession();
  // With no user the first comparison already fails, so the role is read only from a user that
  // exists.
  const mayChange = user?.companyMode === "SERVICE_CENTER" && user.role === "ADMIN";
  // The query stands before the early return because hooks must run in the same order on every
  // render; enabled keeps it from reading for others.
  const rate = useQuery({ ...repairCostRate(), enabled: mayChange });
  if (!mayChange) {
    return (
      <Screen>
        <Lines of={["Настройка доступна администратору сервиса"]} />
      </Screen>
    );
  }
  return (
    <Screen>
      <Lines of={["Используется для учёта себестоимости труда. Ставку можно уточнить в ремонте."]} />
      <Loaded of={rate} wait="Загрузка…" retry="Повторить загрузку">
        {(stored) => <RateForm stored={stored} />}
      </Loaded>
    </Screen>
  );
}

/**
 * Typed text equal to the stored rate gives no body, and neither does text that rateBody refuses.
 */
function RateForm({ stored }: { stored: RepairRate }) {
  const { text, tone } = useTheme();
  const current = rateText(stored.hourlyRate);
  const form = useForm({ hourlyRate: current });
  const save = useChange({
    send: (body: RepairRate) => api<RepairRate>(at("company", "repair-cost-rate"), { method: "PUT", body }),
    taken: (body) => keeps(repairCostRate(), body),
    refresh: [["requests"], ["repair-margin"]],
    refused: "here",
    // The typed text may spell the same amount differently. Refilling with rateText makes it
    // comparable with the stored rate, without which the saved note could stay hidden.
    done: (saved) => form.fill({ hourlyRate: rateText(saved.hourlyRate) }),
  });
  // Texts are compared, not amounts, so another spelling of the same rate counts as a change.
  const isTouched = useRule(form, ({ hourlyRate }) => hourlyRate !== current);
  return (
    <>
      <Form
        of={form}
        body={(typed) => (typed.hourlyRate === current ? undefined : rateBody(typed))}
        change={save}
        save="Сохранить ставку"
      >
        <FormField
          of={form}
          name="hourlyRate"
          label="Внутренняя ставка за час, ₽"
          keyboardType="decimal-pad"
          error={(typed) => (rateBody(typed) ? undefined : "Проверьте сумму ставки")}
        />
      </Form>
      {save.ok && !isTouched && <Text style={[text.body, tone.safe]}>Ставка сохранена</Text>}
    </>
  );
}
