/*
 * Shows an engineer's totals for this month or the previous one. The chosen offset and the current
 * time give the month, the month selects the query, and monthFigures turns the answer into rows.
 * Ratings adds a summary and the comments when the answer has them.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { engineerRatingsText } from "@/model/exchange/ratings";
import { monthLabel } from "@/model/time/months";
import { Choice } from "@/ui/Choice";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useMinute } from "@/ui/useMinute";
import { monthTotals } from "./workQueries";
import type { EngineerMonthTotals } from "./workRecords";
import { monthBack, monthFigures } from "./workRules";

const MONTHS = [
  { value: 0, label: "Этот месяц" },
  { value: 1, label: "Прошлый" },
];

export function MonthTotals() {
  // Keeps the distance and not the month itself. The month is worked out anew on each render, so
  // "this month" moves on when a screen stays open past the end of one.
  const [offset, setOffset] = useState(0);
  const month = monthBack(useMinute(), offset);
  // The first row of the answer is taken as the engineer's own. If there is none, the figures are
  // left out, while ratings can still appear.
  const totals = useQuery(monthTotals(month));
  return (
    <>
      <Choice<number> filters spoken="Месяц" value={offset} options={MONTHS} onChange={setOffset} />
      <Section title={monthLabel(month)}>
        <Loaded of={totals} wait={<Spinner />} failed="Не загрузилось. Проверьте связь.">
          {({ rows: [own], ranked, ratings }) => (
            <>
              {own && monthFigures(own, ranked).map((figure) => <Row key={figure.label} {...figure} />)}
              {ratings && <Ratings {...ratings} />}
            </>
          )}
        </Loaded>
      </Section>
    </>
  );
}

/**
 * The comments are split off so that engineerRatingsText gets the summary alone.
 */
function Ratings({ comments, ...summary }: NonNullable<EngineerMonthTotals["ratings"]>) {
  return (
    <Lines
      of={[
        engineerRatingsText(summary),
        ...comments.map(({ number, score, comment }) => ({
          text: `${number} · ${score} из 5 · «${comment}»`,
          kind: "secondary" as const,
        })),
      ]}
    />
  );
}
