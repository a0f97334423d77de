/*
 * Shows the repairs of one machine after which a fault came back. A single query feeds the
 * section: each repair gives its lines and photos, and beneath it, indented, come the operators'
 * reports with photos of their own. The wording comes from repeatTexts, and a photo strip is drawn
 * only where there are photos.
 */
import { useQuery } from "@tanstack/react-query";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { PhotoStrip } from "@/media/PhotoStrip";
import { Entries } from "@/ui/Entries";
import { Indented } from "@/ui/Indented";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import type { FleetRepeatRepair } from "./repeatRecords";
import { repeatRepairLines, repeatReportLines } from "./repeatTexts";

/**
 * The machine id is part of the key, so two machines don't share one cached answer.
 */
const repeatRepairs = (machineId: string) =>
  read<FleetRepeatRepair[]>(
    ["fleet", "repeat-repairs", machineId],
    at("fleet", "equipment", machineId, "repeat-repairs"),
  );

/** Whether a machine broke again after it was repaired. */
export function FleetRepeatRepairs({ id }: { id: string }) {
  const repairs = useQuery(repeatRepairs(id));
  // A machine that never did has no such section, also while nobody can be asked again.
  if (repairs.data?.length === 0) return null;
  // Also reached while there is no data yet, so a first load and its failure are shown; only an
  // empty list hides the section.
  return (
    <Loaded
      of={repairs}
      title="История повторных поломок"
      wait="Загрузка…"
      failed={({ message }) => message}
      retry="Повторить"
    >
      {(all) => (
        <Entries of={all}>
          {(repair) => (
            <>
              <Lines of={repeatRepairLines(repair)} />
              {repair.photos.length > 0 && <PhotoStrip photos={repair.photos} label="Фото ремонта" />}
              {repair.repeats.map((report) => (
                <Indented key={report.id}>
                  <Lines of={repeatReportLines(report)} />
                  {report.photos.length > 0 && <PhotoStrip photos={report.photos} label="Фото машиниста" />}
                </Indented>
              ))}
            </>
          )}
        </Entries>
      )}
    </Loaded>
  );
}
