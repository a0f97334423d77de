/*
 * Shows the state of the bank reconciliation, starts a run now or for one day, and leafs through a
 * calendar of past days. The chosen month drives one query, which feeds both the status lines at
 * the top and the days in the fold. Both kinds of run share the `reconcile` change, so either one
 * makes all the run buttons busy, and its success or failure is told in one place.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { formatMonth } from "@/model/time/months";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { type Change, useChange } from "@/ui/useChange";
import { useMinute } from "@/ui/useMinute";
import { paymentsToday } from "../workingDays";
import { BANK_SYNC, type BankSyncDay, bankSync } from "./bankRecords";
import { hasRun, shiftBankSyncMonth, syncDayLines, syncLines } from "./bankRules";

/** A day to reconcile; none is a run now. */
interface Run {
  date?: string;
}

const WAIT = "Проверяем подключение…";

/** How the platform's bank account is reconciled with its invoices, day by day. */
export function BankSync() {
  // The first seven characters keep the year and month, as 2026-10 out of 2026-10-04. In this form
  // months compare correctly as text, which `month < current` below relies on.
  const current = paymentsToday(useMinute()).slice(0, 7);
  // `current` is only the starting value. When a new month begins, the one on the screen stays,
  // and the button to the next month appears.
  const [month, show] = useState(current);
  // The buttons that turn the months stay under the finger while another one is read.
  const state = useQuery({ ...bankSync(month), placeholderData: keepPreviousData });
  // The record of the shown month is compared before and after the request, and hasRun decides
  // whether the run has shown up in it. A run without a date passes undefined there.
  const reconcile = useChange({
    send: (body: Run) => api<unknown>(at("platform", "payments", "bank-sync"), { method: "POST", body }),
    taken: ({ date }) =>
      taken(bankSync(month), (now, before): unknown => (hasRun(now, before, date) ? now : undefined)),
    refresh: [BANK_SYNC],
    refused: "here",
  });
  // While another month loads, `state` still holds the previous one. The status lines and buttons
  // go on using it, but the calendar shows the waiting text, because the old days would stand
  // under the new month's heading. At the current month an empty View takes the place of the
  // missing button, so the other one keeps its half of the row.
  return (
    <Section title="Автосверка со Сбером">
      <Loaded of={state} wait={WAIT} retry="Повторить загрузку">
        {(known) => (
          <>
            <Lines of={syncLines(known)} />
            {known.configured && (
              <PrimaryButton
                secondary
                title="Запустить сверку сейчас"
                busy={reconcile.busy}
                onPress={() => reconcile.run({})}
              />
            )}
          </>
        )}
      </Loaded>
      <Lines of={[reconcile.ok && { text: "Запрос на сверку принят", kind: "caption" }]} />
      <Failure of={[reconcile]} />
      <Fold title="Календарь банковской сверки" openTitle="Скрыть календарь сверки">
        <Lines of={[{ text: formatMonth(month), kind: "heading" }]} />
        <SideBySide>
          <PrimaryButton
            secondary
            title="Предыдущий месяц"
            onPress={() => show(shiftBankSyncMonth(month, -1))}
          />
          {month < current ? (
            <PrimaryButton
              secondary
              title="Следующий месяц"
              onPress={() => show(shiftBankSyncMonth(month, 1))}
            />
          ) : (
            <View />
          )}
        </SideBySide>
        {state.isPlaceholderData ? (
          <Lines of={[{ text: WAIT, kind: "caption" }]} />
        ) : (
          state.data && <Days days={state.data.days} reconcile={reconcile} />
        )}
      </Fold>
    </Section>
  );
}

/**
 * `canRetry` is decided for each day by the server's record. The button sends that day's date,
 * where the one at the top of the section sends an empty body.
 */
function Days({ days, reconcile }: { days: readonly BankSyncDay[]; reconcile: Change<Run> }) {
  if (days.length === 0) {
    return <Lines of={[{ text: "За этот месяц пока нет данных сверки.", kind: "caption" }]} />;
  }
  return (
    <Entries of={days} by={(day) => day.date}>
      {(day) => (
        <>
          <Lines of={syncDayLines(day)} />
          {day.canRetry && (
            <PrimaryButton
              secondary
              title="Повторить за день"
              busy={reconcile.busy}
              onPress={() => reconcile.run({ date: day.date })}
            />
          )}
        </>
      )}
    </Entries>
  );
}
