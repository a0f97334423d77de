import { useQuery } from "@tanstack/react-query";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { taskHistoryLines } from "./historyTexts";
import { type HistoryTarget, taskHistory } from "./stepQueries";

/** Who was to do what about the events of a request or a machine, and what became of it. */
export function FleetTaskHistory({ target }: { target: HistoryTarget }) {
  const history = useQuery(taskHistory(target));
  return (
    <Loaded
      of={history}
      title="История следующих шагов"
      failed="Не удалось загрузить историю шагов."
      empty={null}
    >
      {(entries) => <Entries of={entries}>{(entry) => <Lines of={taskHistoryLines(entry)} />}</Entries>}
    </Loaded>
  );
}
