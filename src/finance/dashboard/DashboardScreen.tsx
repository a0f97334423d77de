/*
 * Draws the dashboard for a chosen period. The period is the only state kept here: it goes into
 * the metrics query and down to the blocks for parts and ratings, which run queries of their own.
 * Those two blocks sit inside the summary, which needs the metrics, so they ask for nothing until
 * the metrics have come. The rules turn the records into pairs of label and value, and Block lays
 * such pairs out as rows.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { type ReactNode, useState } from "react";
import { formatHours } from "@/model/text/numbers";
import { Choice } from "@/ui/Choice";
import { Group } from "@/ui/Group";
import { Kpi } from "@/ui/Kpi";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { DASHBOARD_PERIODS, type DashboardPeriod } from "./dashboardPeriod";
import {
  DASHBOARD_SUPPLIERS,
  type DashboardMetrics,
  dashboardMetrics,
  dashboardParts,
  dashboardRatings,
} from "./dashboardRecords";
import {
  dashboardTiles,
  exchangeFigures,
  type Figure,
  partsFigures,
  ratingFigures,
  statusFigures,
} from "./dashboardRules";
import { MaintenanceDue } from "./MaintenanceDue";
import { SuppliersList } from "./SuppliersList";

/** How the company has worked in the last days, and which of its machines are due for maintenance. */
export function DashboardScreen() {
  // The code is a string that also stands in the query keys, so each period is cached apart from
  // the others.
  const [period, choose] = useState<DashboardPeriod>("7");
  const metrics = useQuery(dashboardMetrics(period));
  const queries = useQueryClient();
  // Only while the list of suppliers is open.
  const suppliers = {
    // The key is a prefix that matches the suppliers of each period, and `active` narrows it to
    // queries a mounted component is using. A list that was read earlier and is now off the screen
    // causes no request.
    refetch: () => queries.refetchQueries({ queryKey: DASHBOARD_SUPPLIERS, type: "active" }),
  };
  return (
    <Screen refresh={[metrics, suppliers]}>
      <MaintenanceDue />
      <Choice<DashboardPeriod>
        filters
        spoken="Период"
        value={period}
        options={DASHBOARD_PERIODS.choices}
        onChange={choose}
      />
      <Loaded
        of={metrics}
        wait={<Spinner />}
        failed="Не удалось загрузить показатели. Потяните вниз, чтобы повторить"
      >
        {(known) => <Summary of={known} period={period} />}
      </Loaded>
    </Screen>
  );
}

/**
 * Absent data is handled block by block: no statuses leaves the section in place with a sentence
 * in it, while a null exchange or a warranty total of 0 removes the block with its title.
 */
function Summary({ of: metrics, period }: { of: DashboardMetrics; period: DashboardPeriod }) {
  const { avgReactionHours, avgCloseHours, exchange, warranty } = metrics;
  const statuses = statusFigures(metrics);
  return (
    <>
      <Tiles of={metrics} />
      <Block
        title="Сроки"
        of={[
          ["Реакция (до назначения)", formatHours(avgReactionHours)],
          ["До закрытия", formatHours(avgCloseHours)],
        ]}
      />
      {statuses.length > 0 ? (
        <Block title="По статусам" of={statuses} />
      ) : (
        <Section title="По статусам">
          <Lines of={[{ text: "Заявок за период нет", kind: "secondary" }]} />
        </Section>
      )}
      {exchange && <Block title="Биржа заявок" of={exchangeFigures(exchange)} />}
      <PartsBlock period={period} />
      <RatingsBlock period={period} />
      {warranty.total > 0 && (
        <Block
          title={`Рекламации · ${warranty.total}`}
          of={[
            ["Признано", String(warranty.accepted)],
            ["Отклонено", String(warranty.rejected)],
            ["Без решения", String(warranty.pending)],
          ]}
        />
      )}
      <Lines
        of={[
          { text: "Графики, инженеры и выгрузка в Excel — в «Показателях» веб-кабинета", kind: "caption" },
        ]}
      />
    </>
  );
}

/**
 * The label serves as the React key, so two tiles must not share one. The rules give four tiles,
 * which the slices split into two rows of two; a fifth would join the second row.
 */
function Tiles({ of: metrics }: { of: DashboardMetrics }) {
  const { colors } = useTheme();
  const tiles = dashboardTiles(metrics).map(({ accent, ...tile }) => (
    <Kpi key={tile.label} {...tile} accent={colors[accent]} />
  ));
  return (
    <Group gap="sm">
      <SideBySide>{tiles.slice(0, 2)}</SideBySide>
      <SideBySide>{tiles.slice(2)}</SideBySide>
    </Group>
  );
}

/**
 * The block stays away while its data is undefined, so a slow read doesn't hold up the rest of the
 * summary. With 0 quotes and 3 needs it does appear, but without the way to the suppliers.
 */
function PartsBlock({ period }: { period: DashboardPeriod }) {
  const { data: parts } = useQuery(dashboardParts(period));
  if (!parts || (parts.quotes === 0 && parts.needs === 0)) return null;
  return (
    <Block title="Запчасти" of={partsFigures(parts)}>
      {parts.quotes > 0 && <SuppliersList period={period} />}
    </Block>
  );
}

/**
 * The test is on closed requests, not on rated ones: 4 closed and 0 rated still shows the block,
 * with a dash for the average.
 */
function RatingsBlock({ period }: { period: DashboardPeriod }) {
  const { data: ratings } = useQuery(dashboardRatings(period));
  if (!ratings || ratings.closed === 0) return null;
  return <Block title="Оценки заказчиков" of={ratingFigures(ratings)} />;
}

interface BlockProps {
  title: string;
  of: readonly Figure[];
  children?: ReactNode;
}

/**
 * Takes finished texts only, so formatting and the choice of figures stay with the callers.
 * Children come below the rows, outside their group.
 */
function Block({ title, of: figures, children }: BlockProps) {
  return (
    <Section title={title}>
      <Group gap="sm">
        {figures.map(([label, value], index) => (
          // Two people may bear one name, and the order is what the rules give.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          <Row key={index} label={label} value={value} />
        ))}
      </Group>
      {children}
    </Section>
  );
}
