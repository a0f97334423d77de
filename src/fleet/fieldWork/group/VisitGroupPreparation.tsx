import { useQuery } from "@tanstack/react-query";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { groupPreparation } from "./groupQueries";
import { MachinePreparation } from "./MachinePreparation";

/** What has to be at hand for each machine of a group visit. `id`: of one of its requests. */
export function VisitGroupPreparation({ id }: { id: string }) {
  return (
    <Section title="Подготовка общего выезда">
      <Fold title="Открыть подготовку выезда" openTitle="Свернуть подготовку">
        <Machines id={id} />
      </Fold>
    </Section>
  );
}

function Machines({ id }: { id: string }) {
  const preparation = useQuery(groupPreparation(id));
  return (
    <Loaded
      of={preparation}
      wait="Загрузка…"
      failed={({ message }) => message}
      // It is read again by itself, and old data are no reason to press.
      retry={preparation.data ? undefined : "Повторить"}
    >
      {({ rows }) => (
        <Entries of={rows} by={(row) => row.requestId}>
          {(row) => <MachinePreparation row={row} list={groupPreparation(id)} />}
        </Entries>
      )}
    </Loaded>
  );
}
