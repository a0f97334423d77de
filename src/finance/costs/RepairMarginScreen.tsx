/*
 * Reports what the repairs closed in a chosen month have earned, in total, by group and one by
 * one. The outer screen checks the role, Margin holds the month and the grouping and reads the
 * report, and Report holds the chosen group. Choosing a group filters the repairs already loaded
 * and sends no new request. Each repair opens its request at the costs.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { useSession } from "@/core/session";
import { formatRub } from "@/model/money/roubles";
import { requestPath } from "@/model/requests/requestLinks";
import { todayIso } from "@/model/staff/credentials";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { MonthPicker } from "../MonthPicker";
import { canReadRepairCosts } from "../repairCosts";
import { type MarginRepair, type RepairMarginReport, repairMargin } from "./costRecords";
import { type MarginGrouping, marginLines, shownRepairs } from "./costRules";

/** What the repairs closed in a month have earned. */
export function RepairMarginScreen() {
  // The check stands in a component of its own, so that Margin and its query are mounted only for
  // those who may read costs.
  const { user } = useSession();
  if (!user || !canReadRepairCosts(user.role, user.companyMode)) {
    return (
      <Screen>
        <Lines of={["Раздел доступен руководителю и администратору сервисного центра"]} />
      </Screen>
    );
  }
  return <Margin />;
}

/**
 * Keeps the grouping above Report, which is keyed by month: a new month mounts Report afresh and
 * drops the chosen group, while the grouping stays.
 */
function Margin() {
  // The first seven characters of an ISO date are its month: "2027-03-04" gives "2027-03". The
  // function form runs only on the first render.
  const [month, show] = useState(() => todayIso().slice(0, 7));
  const [grouping, groupBy] = useState<MarginGrouping>("clients");
  // The month is part of the query key, so the reports of different months are cached apart.
  const report = useQuery(repairMargin(month));
  return (
    <Screen refresh={[report]}>
      <MonthPicker shown={month} show={show} />
      <Loaded of={report} wait="Загрузка…" retry="Повторить загрузку">
        {(known) => <Report key={month} report={known} grouping={grouping} groupBy={groupBy} />}
      </Loaded>
    </Screen>
  );
}

/**
 * The constant assertion keeps the values as literals; as plain strings they would not fit
 * MarginGrouping.
 */
const GROUPINGS = [
  { value: "clients", label: "По клиентам" },
  { value: "workTypes", label: "По видам работ" },
] as const;

/**
 * The grouping belongs to the parent, so Report can only ask for another through groupBy.
 */
interface ReportProps {
  report: RepairMarginReport;
  grouping: MarginGrouping;
  groupBy(grouping: MarginGrouping): void;
}

/**
 * The totals describe the whole month whatever group is chosen; only the two lists of repairs
 * follow the choice. Pressing the chosen group again shows all repairs, as the separate button
 * does.
 */
function Report({ report, grouping, groupBy }: ReportProps) {
  const { total, truncated } = report;
  // Holds the key of a group, not its label; null stands for all repairs.
  const [group, choose] = useState<string | null>(null);
  // A repair without a margin is listed apart, so that unfinished figures don't mix with settled
  // ones.
  const { completed, preliminary } = shownRepairs(report, grouping, group);
  return (
    <>
      <Section title="Итого за месяц">
        <Lines
          of={[
            dots("Выручка без НДС", formatRub(total.revenue)),
            dots("Прямые затраты", formatRub(total.costs)),
            { text: dots("Маржа", formatRub(total.margin)), kind: "heading" },
            {
              text: dots(`В расчёте ${total.completed}`, `предварительных ${total.preliminary}`),
              kind: "caption",
            },
            truncated && { text: "Показаны последние 500 закрытых ремонтов.", kind: "caption" },
          ]}
        />
      </Section>
      <Choice<MarginGrouping>
        filters
        spoken="Как сгруппировать"
        value={grouping}
        options={GROUPINGS}
        onChange={(next) => {
          // A key has meaning only within its grouping. If a client's key were kept after
          // switching to work types, it would normally match no repair and leave both lists empty,
          // so the choice is dropped together with the switch.
          groupBy(next);
          choose(null);
        }}
      />
      <Group gap="sm">
        {group !== null && <PrimaryButton secondary title="Все ремонты" onPress={() => choose(null)} />}
        {report[grouping].map(({ key, label, margin }) => (
          <PrimaryButton
            key={key}
            secondary={key !== group}
            title={dots(label, formatRub(margin))}
            onPress={() => choose(key === group ? null : key)}
          />
        ))}
      </Group>
      {completed.length + preliminary.length === 0 && (
        <Lines of={[{ text: "Закрытых ремонтов за этот месяц нет", kind: "secondary" }]} />
      )}
      <Repairs title="Ремонты в расчёте" of={completed} />
      <Repairs title="Предварительные расчёты" of={preliminary} />
    </>
  );
}

/**
 * Draws one of the two lists, with a button and the figures for each repair.
 */
function Repairs({ title, of: repairs }: { title: string; of: readonly MarginRepair[] }) {
  // An empty list leaves out its heading too; when both are empty, Report shows one line instead.
  if (repairs.length === 0) return null;
  return (
    <Section title={title}>
      <Entries of={repairs}>
        {(repair) => (
          <>
            <PrimaryButton
              secondary
              title={dots(repair.number, repair.title)}
              onPress={() => router.push(requestPath(repair.id, { approval: "COSTS" }))}
            />
            <Lines of={marginLines(repair)} />
          </>
        )}
      </Entries>
    </Section>
  );
}
