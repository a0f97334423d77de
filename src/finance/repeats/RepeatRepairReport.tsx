/*
 * Shows the report on repeated repairs for a chosen period, with counts by machine and unit and an
 * entry for each row. The period is held at the top and passed down twice: to the query that reads
 * the report, and to each row's task form, which must look its row up in that same report. Each
 * entry joins the facts of the repeat, links to both repairs and the steps of its task.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { requestPath } from "@/model/requests/requestLinks";
import { Chips } from "@/ui/Chips";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { RepeatTask } from "./RepeatTask";
import { type RepeatPeriod, type RepeatReport, type RepeatReportRow, repeatReport } from "./repeatRecords";
import { rowLines } from "./repeatTaskRules";

/**
 * Strings, as they serve at once as chip values, as part of the query key and as the days
 * parameter.
 */
const PERIODS: readonly RepeatPeriod[] = ["30", "90", "180"];

/** Repairs of the company that did not hold, and what is done about each. */
export function RepeatRepairReport() {
  // The choice lives above Repeats, so the chips stay in place while another period loads.
  const [period, choose] = useState<RepeatPeriod>("90");
  return (
    <Fold title="Отчёт по повторным ремонтам" openTitle="Свернуть отчёт по повторным ремонтам">
      <Section title="Повторные ремонты">
        <Chips
          label="Период"
          value={period}
          options={PERIODS.map((value) => ({ value, label: `${value} дней` }))}
          onChange={(value) => choose(value)}
        />
        <Lines of={[{ text: "Период считается по дате закрытия исходного ремонта.", kind: "caption" }]} />
        <Repeats period={period} />
      </Section>
    </Fold>
  );
}

function Repeats({ period }: { period: RepeatPeriod }) {
  // The period is part of the query key, so each one is cached as a report of its own and going
  // back to a chip finds what was read before.
  const report = useQuery(repeatReport(period));
  // A report that says nothing of canManageTasks counts as false, which hides the managing steps.
  // The total may exceed the rows sent; with 120 repeats and 50 rows the caption tells that 50 are
  // shown.
  return (
    <Loaded of={report} wait="Загружаем отчёт…" failed={({ message }) => message} retry="Повторить">
      {({ total, machines, units, rows, canManageTasks = false }) => (
        <>
          <Lines of={[`Повторных ремонтов · ${total}`]} />
          <Counts title="По машинам" of={machines} />
          <Counts title="По узлам" of={units} />
          <Entries of={rows}>
            {(row) => (
              <>
                <Repeat row={row} />
                <RepeatTask row={row} canManage={canManageTasks} period={period} />
              </>
            )}
          </Entries>
          {total > rows.length && (
            <Lines
              of={[{ text: `Показано ${rows.length} последних повторов из ${total}.`, kind: "caption" }]}
            />
          )}
        </>
      )}
    </Loaded>
  );
}

/**
 * Nothing is drawn for an empty list, so that no heading stands alone.
 */
function Counts({ title, of: counts }: { title: string; of: RepeatReport["machines"] }) {
  if (counts.length === 0) return null;
  return (
    <Lines
      of={[{ text: title, kind: "heading" }, ...counts.map(({ label, count }) => `${label} · ${count}`)]}
    />
  );
}

/**
 * The row's own id is that of the repeat and previousId that of the repair before it; swapping
 * them would send each button to the other request.
 */
function Repeat({ row }: { row: RepeatReportRow }) {
  const { id, number, previousId, previousNumber } = row;
  return (
    <>
      <Lines of={rowLines(row)} />
      <Group gap="sm">
        <PrimaryButton
          secondary
          title={`Исходный ремонт ${previousNumber}`}
          onPress={() => router.push(requestPath(previousId))}
        />
        <PrimaryButton secondary title={`Повтор ${number}`} onPress={() => router.push(requestPath(id))} />
      </Group>
    </>
  );
}
