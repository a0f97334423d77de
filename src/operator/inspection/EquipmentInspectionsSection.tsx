/*
 * Shows the first five inspections of one machine from a list that comes newest first. An
 * inspection with zero issues gets a single line in the safe tone. For the others, remarks turns
 * the failed answers into warning lines, and the answers that are in order go unmentioned.
 */
import { useQuery } from "@tanstack/react-query";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { inspectionHead, inspections } from "./inspectionQueries";
import { remarks } from "./inspectionRules";

/** What operators found on a machine before their last shifts. */
export function EquipmentInspectionsSection({ equipmentId }: { equipmentId: string }) {
  return (
    <Loaded of={useQuery(inspections(equipmentId))} title="Осмотры перед сменой" empty="Осмотров ещё не было">
      {(list) => (
        <Entries of={list.slice(0, 5)}>
          {(inspection) => (
            <Lines
              of={[
                { text: inspectionHead(inspection), kind: "caption" },
                inspection.issues === 0 && { text: "Всё в порядке", tone: "safe" },
                ...remarks(inspection.items).map((text) => ({ text, tone: "warn" }) as const),
              ]}
            />
          )}
        </Entries>
      )}
    </Loaded>
  );
}
