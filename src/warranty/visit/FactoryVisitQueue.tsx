/*
 * Lists the visits that the factory has to answer, each with its deadline, and leads from a row to
 * the visit part of its claim. The answer itself is not given here.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { OptionRow } from "@/ui/OptionRow";
import { Section } from "@/ui/Section";
import { factoryVisitQueue } from "../warrantyVisit";
import { VisitDeadline } from "./VisitDeadline";

/** The visits that wait for the factory's word. */
export function FactoryVisitQueue() {
  // Without data the list counts as empty, so the section shows up only once there are visits in
  // it.
  const { data: visits = [] } = useQuery(factoryVisitQueue());
  if (visits.length === 0) return null;
  return (
    <Section title="Гарантийные выезды ждут решения" awaits>
      <Entries of={visits} by={(visit) => visit.requestId}>
        {(visit) => (
          <>
            <OptionRow
              title={dots(visit.requestNumber, visit.machine)}
              onPress={() => router.push(`/incoming-claims/${visit.claimId}?part=visit`)}
            />
            <VisitDeadline visit={visit} />
          </>
        )}
      </Entries>
    </Section>
  );
}
