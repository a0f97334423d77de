/*
 * Shows what a fleet's repairs and maintenance cost in a chosen period. The period is the only
 * state here, and it feeds two queries, one for costs and one for failures. The totals and the
 * machine rows come from the first, the section below them from the second. The period choice sits
 * in the list's header outside the loading part, so it can be changed while the costs are still on
 * their way.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Choice } from "@/ui/Choice";
import { Lines } from "@/ui/Lines";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { fleetCosts, fleetFailures } from "./costQueries";
import { COST_MONTHS, type CostMonths } from "./costRecords";
import { costlyMachines, failureLines, totalLines } from "./costTexts";
import { MachineCosts } from "./MachineCosts";

/** What the machines cost, and what breaks most. */
export function FleetCostsScreen() {
  const [months, setMonths] = useState<CostMonths>("12");
  const costs = useQuery(fleetCosts(months));
  // Only the data are taken: while there are none, or the total is 0, the section below the list
  // is left out.
  const { data: failures } = useQuery(fleetFailures(months));
  return (
    <List
      data={costs.data ? costlyMachines(costs.data) : []}
      keyExtractor={({ equipment }) => equipment.id}
      renderItem={({ item }) => <MachineCosts row={item} />}
      ListHeaderComponent={
        <>
          <Choice<CostMonths>
            filters
            spoken="Период"
            value={months}
            options={COST_MONTHS}
            onChange={setMonths}
          />
          <Loaded
            of={costs}
            wait={<Spinner />}
            missing="Нет связи — затраты загрузятся, когда появится сеть."
          >
            {(report) => <Lines of={totalLines(report)} />}
          </Loaded>
        </>
      }
      ListFooterComponent={
        failures?.total ? (
          <Section title="Что ломается">
            <Lines of={failureLines(failures)} />
          </Section>
        ) : undefined
      }
    />
  );
}
