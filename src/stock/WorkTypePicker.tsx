/*
 * Lets the user pick a standard work for one machine from a list already on the phone. Each key
 * press filters that list again during render, with no pause and no request, and the chosen work
 * goes back to the caller whole.
 */
import { useState } from "react";
import { useSession } from "@/core/session";
import type { WorkType } from "@/model/templates/templates";
import { withComma } from "@/model/text/decimals";
import { Finder } from "./Finder";
import { useOfflineWorkTypes } from "./offlineCatalogs";
import { searchWorks, usualHours } from "./searchRules";

interface Props {
  /** Maker and model. */
  machine: string;
  onPick(work: WorkType): void;
  onClose(): void;
}

/** Finds one of the company's standard works that fits a machine. */
export function WorkTypePicker({ machine, onPick, onClose }: Props) {
  const [typed, setTyped] = useState("");
  const { data: works, isLoading, isError } = useOfflineWorkTypes(useSession().user?.id);
  // Before the list arrives the search runs over an empty one. The empty text waits for works
  // itself, so it does not show during loading.
  const found = searchWorks(works ?? [], typed, machine);
  // Tells a search without matches from a directory that has no works at all.
  const nothing = works?.length
    ? "Не нашли — впишите вручную"
    : "Справочник работ пуст — его ведёт диспетчер";
  return (
    <Finder
      placeholder="Работа — например, замена рукава"
      accessibilityLabel="Поиск типовой работы"
      value={typed}
      onChangeText={setTyped}
      busy={isLoading}
      failed={isError && !works && "Справочник работ не загрузился — впишите часы вручную"}
      nothing={!!works && found.length === 0 && nothing}
      found={found.map((work) => {
        // Null leaves out the note, and the row shows just the standard hours.
        const usual = usualHours(work);
        return {
          id: work.id,
          title: work.name,
          note: usual === null ? null : `обычно ${withComma(usual)} ч`,
          aside: `${withComma(work.hours)} ч`,
          pick: () => onPick(work),
        };
      })}
      closeTitle="Закрыть"
      close={onClose}
    />
  );
}
