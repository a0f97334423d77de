/*
 * Lists the claims that commercial repairs have brought to one machine, each with its works and a
 * row that opens the claim among the incoming ones.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { dots } from "@/model/text/texts";
import { CLAIM_STATUS_LABELS } from "@/model/warranty/claimCodes";
import { Entries } from "@/ui/Entries";
import { OptionRow } from "@/ui/OptionRow";
import { Section } from "@/ui/Section";
import { CommercialWarrantyRows } from "./CommercialWarrantyRows";
import { equipmentCommercialClaims } from "./queries";

/** What services claim of a factory's machine after repairs that their customers paid for. */
export function EquipmentCommercialWarranty({ id: machineId }: { id: string }) {
  // While the query loads, and after a first read that failed, data is undefined and becomes an
  // empty list. The section then stays away, just as for a machine without claims.
  const { data: claims = [] } = useQuery(equipmentCommercialClaims(machineId));
  if (claims.length === 0) return null;
  return (
    <Section title="Гарантийные работы от сервисов">
      <Entries of={claims}>
        {({ id, number, status, work }) => (
          <>
            <OptionRow
              title={dots(number, CLAIM_STATUS_LABELS[status])}
              onPress={() => router.push(`/incoming-claims/${id}`)}
            />
            <CommercialWarrantyRows work={work} />
          </>
        )}
      </Entries>
    </Section>
  );
}
