/*
 * Shows repair totals for a chosen period, broken down by kind of work and by contractor, with the
 * factories' access settings folded below. The typed days and the demo switch form one choice,
 * from which both the request and the warning about a wrong period are derived. Changing any of
 * them therefore leads to another query without a submit button.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { formatNumber } from "@/model/text/numbers";
import { DateField } from "@/ui/DateField";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { PlatformOwnerOnly } from "../PlatformOwnerOnly";
import { FactoryAccess } from "./FactoryAccess";
import { countsText, type RepairStats, repairStats, statsQuery } from "./platformRepairs";

/** What has been repaired on the platform, across all companies. */
export function PlatformRepairsScreen() {
  // The form and the query live in the child, so they start only if `PlatformOwnerOnly` renders
  // what it wraps. Moving the hooks up here would run them for everybody.
  return (
    <PlatformOwnerOnly>
      <PlatformRepairs />
    </PlatformOwnerOnly>
  );
}

function PlatformRepairs() {
  // Two empty days are a valid choice and mean a period without bounds.
  const form = useForm({ from: "", to: "" });
  // Demo organisations are left out at first. The button's title names the current state, and
  // pressing it flips that state.
  const [withDemo, include] = useState(false);
  const from = useRule(form, (typed) => typed.from);
  const to = useRule(form, (typed) => typed.to);
  // The same object goes to `repairStats` and to `statsQuery`, so the warning appears exactly when
  // the request is held back.
  const choice = { from, to, withDemo };
  const stats = useQuery(repairStats(choice));
  // Until data has come both lists are empty, which hides their sections; the totals have their
  // own loading and failure texts in `Loaded`.
  const { byType = [], byCompany = [] } = stats.data ?? {};
  return (
    <Screen>
      <Section title="Статистика ремонтов">
        <DateField of={form} name="from" label="Работы с" />
        <DateField of={form} name="to" label="Работы по" />
        <PrimaryButton
          secondary
          title={withDemo ? "С демо-организациями" : "Рабочие организации"}
          onPress={() => include(!withDemo)}
        />
        <Lines of={[!statsQuery(choice) && { text: "Укажите корректный период.", tone: "warn" }]} />
        <Loaded of={stats} wait="Загрузка…" failed={({ message }) => message} retry="Повторить">
          {(known) => <Totals of={known} />}
        </Loaded>
      </Section>
      {byType.length > 0 && (
        <Section title="По видам работ">
          {byType.map(({ type, ...counts }) => (
            <Row key={type} label={REQUEST_TYPE_LABELS[type]} value={countsText(counts)} />
          ))}
        </Section>
      )}
      {byCompany.length > 0 && (
        <Section title="По исполнителям">
          {byCompany.map(({ id, name, ...counts }) => (
            <Row key={id} label={name} value={countsText(counts)} />
          ))}
        </Section>
      )}
      <Fold title="Настроить доступ заводов" openTitle="Свернуть настройки заводов">
        <FactoryAccess />
      </Fold>
    </Screen>
  );
}

/**
 * Counts are written as they are, while engineers' hours go through the number format.
 */
function Totals({ of: stats }: { of: RepairStats }) {
  return (
    <>
      <Row label="Работ выполнено" value={String(stats.total)} />
      <Row label="Принято" value={String(stats.closed)} />
      <Row label="Ожидают приёмки" value={String(stats.awaitingAcceptance)} />
      <Row label="Через биржу" value={String(stats.exchange)} />
      <Row label="Из журнала до КАЛВОР" value={String(stats.imported)} />
      <Row label="Часов работы инженеров" value={formatNumber(stats.engineerHours)} />
    </>
  );
}
