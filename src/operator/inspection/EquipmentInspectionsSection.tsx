import { useQuery } from "@tanstack/react-query";
import { Entry } from "@/ui/Entry";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { inspectionHead, inspections } from "./inspectionQueries";
import { remarks } from "./inspectionRules";

/** What operators found on a machine before their last shifts. */
export function EquipmentInspectionsSection({ equipmentId }: { equipmentId: string }) {
  return (
    <Loaded of={useQuery(inspections(equipmentId))} title="Осмотры перед сменой" empty="Осмотров ещё не было">
      {(list) =>
        list.slice(0, 5).map((inspection) => (
          <Entry key={inspection.id}>
            <Lines
              of={[
                { text: inspectionHead(inspection), kind: "caption" },
                inspection.issues === 0 && { text: "Всё в порядке", tone: "safe" },
                ...remarks(inspection.items).map((text) => ({ text, tone: "warn" }) as const),
              ]}
            />
          </Entry>
        ))
      }
    </Loaded>
  );
}
