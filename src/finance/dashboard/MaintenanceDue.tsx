/*
 * Lists the machines due for maintenance, from a query that doesn't depend on the dashboard's
 * period. Each entry links to the machine's open request if there is one. Otherwise a user who may
 * create requests gets a button that opens the form for a new one, with the machine's id passed as
 * the `maintenance` parameter. As the two exclude each other, a machine with an open request
 * offers no second one here.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useSession } from "@/core/session";
import { maintenanceText } from "@/equipment/maintenance";
import { abilitiesOf } from "@/model/account/rights";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { maintenanceDue } from "./dashboardRecords";

/** The machines whose maintenance is due, each with its request or the way to one. */
export function MaintenanceDue() {
  const { createRequests } = abilitiesOf(useSession().user);
  // The empty default makes a read still under way look like an empty answer, so the section
  // appears only once there are machines to show.
  const { data: machines = [] } = useQuery(maintenanceDue());
  if (machines.length === 0) return null;
  return (
    <Section title={`Пора на ТО · ${machines.length}`}>
      <Entries of={machines}>
        {({ id, inventoryNumber, manufacturer, model, maintenance, openMaintenance: open }) => (
          <>
            <Lines
              of={[
                dots(inventoryNumber, `${manufacturer} ${model}`),
                {
                  text: maintenanceText(maintenance),
                  kind: "secondary",
                  tone: maintenance.state === "OVERDUE" ? "crit" : "warn",
                },
                open && { text: `Заявка на ТО: ${open.number}`, to: requestPath(open.id) },
              ]}
            />
            {!open && createRequests && (
              <PrimaryButton
                secondary
                title="Создать заявку на ТО"
                onPress={() => router.push({ pathname: "/request/new", params: { maintenance: id } })}
              />
            )}
          </>
        )}
      </Entries>
    </Section>
  );
}
