/*
 * Shows one line that gives way to the list of suppliers when pressed. The split into two
 * components is what puts the request off: the query sits in the inner one, which is mounted only
 * after the press. Each supplier's row can open to show its quotes.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Details } from "@/fleet/Details";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { useOneOpen } from "@/ui/useOneOpen";
import type { DashboardPeriod } from "./dashboardPeriod";
import { dashboardSuppliers } from "./dashboardRecords";
import { SHOWN_SUPPLIERS, supplierLines, supplierQuoteLines } from "./supplierLines";

/** All who were asked for prices, with what became of each request: read once somebody wants to know. */
export function SuppliersList({ period }: { period: DashboardPeriod }) {
  // Nothing here sets it back to false, so the list stays open until this component unmounts.
  const [isOpen, setOpen] = useState(false);
  if (isOpen) return <Suppliers period={period} />;
  return <Lines belowText of={[{ text: "Все поставщики за период", press: () => setOpen(true) }]} />;
}

function Suppliers({ period }: { period: DashboardPeriod }) {
  // After a failed refetch react-query keeps the earlier rows beside the error, so the error is
  // looked at separately from the rows.
  const suppliers = useQuery(dashboardSuppliers(period));
  const among = useOneOpen();
  // With 18 suppliers this is 3 and the closing line appears. With 15 or fewer, or with no data
  // yet (0 - 15), it isn't above zero and the line stays away.
  const more = (suppliers.data?.length ?? 0) - SHOWN_SUPPLIERS;
  return (
    <>
      {suppliers.error && (
        <Lines of={[{ text: "Список не загрузился — потяните экран вниз", tone: "warn" }]} />
      )}
      <Loaded of={suppliers} wait={<Spinner />} empty="Предложений и приглашений в периоде нет.">
        {(rows) => (
          <Entries of={rows.slice(0, SHOWN_SUPPLIERS)}>
            {(row) => (
              <Details of={supplierLines(row)} id={row.id} among={among}>
                {() => <Lines of={supplierQuoteLines(row)} />}
              </Details>
            )}
          </Entries>
        )}
      </Loaded>
      {more > 0 && (
        <Lines
          of={[{ text: `Ещё ${more} — в «Показателях» кабинета и в «Закупки в Excel».`, kind: "caption" }]}
        />
      )}
    </>
  );
}
