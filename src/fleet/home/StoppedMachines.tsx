/*
 * Lists the stopped machines under a title made from the same list. Each entry starts with the
 * machine's own lines, then shows its received parts, then its orders of parts, each with its own
 * link.
 */
import { requestPath, requestScreenPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { LinkLines } from "@/ui/LinkLines";
import { Section } from "@/ui/Section";
import type { FleetStoppedMachine } from "./fleetRecords";
import { partsOrderLines, stoppedLines, stoppedTitle } from "./fleetTexts";

/** What stands or is under repair, and what the repairs wait for. */
export function StoppedMachines({ machines }: { machines: readonly FleetStoppedMachine[] }) {
  return (
    <Section title={stoppedTitle(machines)}>
      <Entries of={machines}>{(machine) => <Machine {...machine} />}</Entries>
    </Section>
  );
}

function Machine(machine: FleetStoppedMachine) {
  // The lists of parts may be absent from a record; the defaults let both be mapped without a
  // check.
  const { id, repair, partsReady = [], partsOrders = [] } = machine;
  // With a repair under way the main lines lead to its request, otherwise to the machine. Received
  // parts lead to the request's edit screen only where `canPlan` is set, else to the request
  // itself.
  return (
    <>
      <LinkLines
        of={stoppedLines(machine)}
        to={repair ? requestPath(repair.requestId) : `/equipment/${id}`}
      />
      {partsReady.map(({ requestId, number, canPlan }) => (
        <Lines
          key={requestId}
          of={[
            { text: dots("Запчасти получены", number), kind: "secondary", tone: "safe" },
            canPlan
              ? { text: "Запланировать работы", to: requestScreenPath(requestId, "edit") }
              : { text: "Открыть заявку", to: requestPath(requestId) },
          ]}
        />
      ))}
      {partsOrders.map((order) => (
        <LinkLines key={order.quoteId} of={partsOrderLines(order)} to={`/part-quotes/${order.quoteId}`} />
      ))}
    </>
  );
}
